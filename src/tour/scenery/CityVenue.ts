/**
 * What stands in a city: the wall with its picture, the floor, the mat under the table and the props.
 *
 * Made for one visit. Its pictures are painted and fetched beside the running game and appear on quiet frames.
 */
import {
  AdditiveBlending,
  type BufferGeometry,
  Color,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Texture,
} from 'three';
import { clientConfig } from '#clientConfig';
import type { CityScene } from '#core/tour/tourTypes';
import { TourBackdrop } from '#paint/backdrop/TourBackdrop';
import { venueFloorMesh } from '#paint/backdrop/venueGeometry';
import { canvasTexture, flatCanvas, glowCanvas, makeCanvas, spriteCanvasTexture } from '#paint/canvas';
import { cssColour, white } from '#paint/colours';
import { afterFirstFrames } from '#paint/frameGate';
import { queueTextureJob } from '#paint/textureUpgrade';
import type { CityTints } from '#paint/tourColours';
import { DEFAULT_BACKDROP_BANDS } from '#view/surround';
import { backdropBands } from './backdropBands';
import { backdropAddress, fetchCityPicture, forgetCityPicture } from './backdrops';
import { matRecipe, matSize, paintCourtMat } from './courtMat';
import { paintPropAtlas } from './propAtlas';
import { buildPropGeometry } from './propGeometry';
import { cityPropLayout } from './propLayout';

const { mat } = clientConfig.visuals.tour;

export class CityVenue {
  readonly root = new Group();
  readonly wall: TourBackdrop;
  readonly floor: Mesh;

  private readonly withdraw: () => void; // the loading, before it has begun
  private readonly own: { dispose(): void }[] = [];

  constructor(
    private readonly scene: CityScene,
    private readonly cityId: string,
    private readonly lowCost: boolean,
    tints: CityTints,
    floorMaterial: Material | Material[], // the room's
  ) {
    this.root.name = 'tour-scenery';
    this.wall = new TourBackdrop({
      name: 'tour-backdrop',
      standIn: tints.standIn,
      color: tints.backdrop,
      fade: tints.fade,
      bands: { ...DEFAULT_BACKDROP_BANDS, ...backdropBands[scene.backdrop] },
    });
    this.floor = venueFloorMesh(floorMaterial, 'tour-venue-floor');
    this.root.add(this.wall.mesh, this.floor);
    this.layMat(tints.brightness);
    this.placeProps();
    this.withdraw = afterFirstFrames(() => {
      const address = backdropAddress(scene.backdrop);
      void this.wall.load(address ? [address] : [], fetchCityPicture, forgetCityPicture);
    });
  }

  private layMat(brightness: number): void {
    const { scene, cityId, lowCost } = this;
    const recipe = matRecipe(cityId, scene);
    const picture = canvasTexture(() => flatCanvas(4, 4, cssColour(recipe.base)));
    queueTextureJob({ tex: picture, work: paintCourtMat(recipe, lowCost ? 80 : 160, cityId) });
    const material = new MeshBasicMaterial({
      map: picture,
      color: new Color(brightness, brightness, brightness),
      depthWrite: false, // the shadows on the floor lie hardly higher
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -1,
    });
    const mesh = this.add(
      'tour-court-mat',
      new PlaneGeometry(matSize.width, matSize.length),
      material,
      picture,
    );
    mesh.rotation.x = -Math.PI / 2;
    mesh.position.set(0, 0.001, (mat.far + mat.near) / 2);
    mesh.renderOrder = 1; // over the floor, whichever of the two is nearer
  }

  private placeProps(): void {
    const { scene, cityId, lowCost } = this;
    const items = cityPropLayout(scene, cityId, lowCost);
    const { solid, glow } = buildPropGeometry(items, scene, cityId, !lowCost);
    if (solid) {
      const atlas = spriteCanvasTexture(() => makeCanvas(4, 4).canvas); // nothing shows until it is painted
      atlas.anisotropy = 4;
      queueTextureJob({ tex: atlas, work: paintPropAtlas(scene, cityId, lowCost ? 512 : 1024) });
      const material = new MeshBasicMaterial({
        map: atlas,
        vertexColors: true,
        alphaTest: 0.5,
        alphaToCoverage: true, // smooths outlines where the picture is smoothed
        side: DoubleSide,
      });
      this.add('tour-props', solid, material, atlas);
    }
    if (glow) {
      const halo = spriteCanvasTexture(paintHalo);
      const material = new MeshBasicMaterial({
        map: halo,
        vertexColors: true,
        transparent: true,
        depthWrite: false,
        blending: AdditiveBlending,
        side: DoubleSide,
        fog: false,
      });
      this.add('tour-glows', glow, material, halo).renderOrder = -1;
    }
  }

  private add(name: string, geometry: BufferGeometry, material: Material, picture: Texture): Mesh {
    const mesh = new Mesh(geometry, material);
    mesh.name = name;
    this.root.add(mesh);
    this.own.push(geometry, material, picture);
    return mesh;
  }

  dispose(): void {
    this.withdraw();
    this.wall.dispose();
    this.floor.geometry.dispose();
    for (const each of this.own) each.dispose();
    this.root.removeFromParent();
  }
}

function paintHalo(): HTMLCanvasElement {
  return glowCanvas(64, [
    [0, white(1)],
    [0.35, white(0.45)],
    [1, white(0)],
  ]);
}
