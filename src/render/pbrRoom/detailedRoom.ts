/**
 * The hall with wood, brick and the light of its lamps, in place of the plain room.
 *
 * It brings no meshes: prepared out of sight, pictures and shaders included, it exchanges the materials of the arena's
 * own meshes in one go. Until that is committed it can be taken back.
 */
import {
  type BufferGeometry,
  type Camera,
  Fog,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  PlaneGeometry,
  PMREMGenerator,
  Scene,
  Texture,
  type WebGLRenderer,
} from 'three';
import { clientConfig } from '#clientConfig';
import { type LitRoomApi, makeLitFrameMaterial, type TableFrames } from '#render/TableFrames';
import { makeTableTopMaterial, setTableTopEnvironment } from '#render/tableTopMaterial';
import { ContactShadow } from './contactShadow';
import { disposeRoomAssets, loadRoomPicture, type RoomAssets } from './roomAssets';
import { makeRoomMaterial } from './roomShader';

export { disposeRoomAssets, loadRoomAssets, type RoomAssets } from './roomAssets';

type Dressed = Mesh<BufferGeometry, Material | Material[]>;

/** What the detailed room dresses. */
export interface RoomTargets {
  floor: Mesh;
  walls: readonly Mesh[]; // at ±z
  underShadow: Mesh<BufferGeometry, MeshBasicMaterial>;
  netPosts: readonly Mesh[];
  tableTop: Mesh<BufferGeometry, Material[]>; // the whole slab
  tableFrame: Mesh; // the classic one
  frames: TableFrames;
  renderer: WebGLRenderer;
  scene: Scene;
  camera: Camera;
  table: { width: number; length: number };
}

/** Applied, it ends in one of two ways: reverted, and gone for good, or committed, and the plain room is gone. */
export interface PreparedRoom {
  apply(): void;
  revert(): void;
  commit(): void;
  rebuild(): void; // after the drawing context was lost and came back
}

/** What the exchange took the place of. */
interface PlainRoomState {
  environment: Texture | null;
  environmentIntensity: number;
  fogColour: number | null;
  materials: ReadonlyMap<Dressed, Material | Material[]>;
  shadow: { map: Texture | null; opacity: number };
}

const { room } = clientConfig.visuals;
const wallSize = { width: 30, height: 16 }; // m
const topFace = 2; // of the slab's six

export async function prepareRoom(assets: RoomAssets, targets: RoomTargets): Promise<PreparedRoom> {
  const prepared = new DetailedRoom(assets, targets);
  try {
    await prepared.warmUp();
  } catch (problem) {
    prepared.dispose();
    throw problem;
  }
  return prepared;
}

class DetailedRoom implements PreparedRoom {
  private readonly light; // of the hall all around, filtered for every roughness
  private readonly floor: MeshStandardMaterial;
  private readonly wall: MeshStandardMaterial;
  private readonly tableSide: MeshStandardMaterial;
  private readonly frameMetal: MeshStandardMaterial;
  private readonly postMetal: MeshStandardMaterial; // of its own: a look may paint the net's posts
  private readonly spares: readonly Material[]; // never shown; they keep the shaders of the lit frames and table top
  private readonly contact: ContactShadow;
  private readonly frameApi: LitRoomApi;
  private plain: PlainRoomState | null = null; // between the exchange and its end

  constructor(
    private readonly assets: RoomAssets,
    private readonly targets: RoomTargets,
  ) {
    const { renderer, walls, frames, table, tableTop } = targets;
    const anisotropy = Math.min(8, renderer.capabilities.getMaxAnisotropy());
    const wallDistance = Math.abs(walls[0]?.position.z ?? 9);
    this.frameApi = {
      anisotropy,
      material: (params) => makeRoomMaterial(params, wallDistance),
      loadMap: (url) => loadRoomPicture(url, true),
      feet: (feet) => this.contact.show(feet),
    };
    const { material } = this.frameApi;

    this.light = this.filterLight();
    layOut(assets, anisotropy);
    // Floor and walls name the light themselves: only then do intensities of their own count.
    const envMap = this.light.texture;
    this.floor = material({
      map: assets.floorMap,
      normalMap: assets.floorNormal,
      color: room.floorTint,
      roughness: room.floorRoughness,
      envMap,
      envMapIntensity: room.floorEnv,
    });
    this.floor.normalScale.setScalar(room.floorNormal);
    this.wall = material({
      map: assets.wallMap,
      normalMap: assets.wallNormal,
      color: room.wallTint,
      roughness: 0.92,
      envMap,
      envMapIntensity: room.wallEnv,
    });
    this.tableSide = material({ color: 0xe8e8e8, roughness: 0.35 });
    const metal = { color: 0x33363c, roughness: 0.34, metalness: 0.65 };
    this.frameMetal = material(metal);
    this.postMetal = material(metal);

    const top = tableTop.material[topFace];
    const picture = top instanceof MeshBasicMaterial ? top.map : null;
    const litTop = makeTableTopMaterial(picture ?? assets.floorMap, { ...table, top: 0 });
    setTableTopEnvironment(litTop, envMap);
    this.spares = [makeLitFrameMaterial(this.frameApi), litTop];
    this.contact = new ContactShadow(table, frames.feet);
  }

  private filterLight(target?: ReturnType<PMREMGenerator['fromEquirectangular']>) {
    const generator = new PMREMGenerator(this.targets.renderer);
    const filtered = generator.fromEquirectangular(this.assets.env, target);
    generator.dispose();
    this.assets.env.dispose(); // on the GPU only
    return filtered;
  }

  /** Uploads every picture and compiles every shader, so that the exchange costs nothing. */
  async warmUp(): Promise<void> {
    const { renderer, scene, camera } = this.targets;
    const { floorMap, floorNormal, wallMap, wallNormal } = this.assets;
    for (const texture of [floorMap, floorNormal, wallMap, wallNormal, this.contact.texture])
      renderer.initTexture(texture);

    const stage = new Scene();
    stage.environment = this.light.texture;
    stage.environmentIntensity = room.envIntensity;
    stage.fog = scene.fog;
    const plane = new PlaneGeometry(1, 1);
    for (const material of this.materials) stage.add(new Mesh(plane, material));
    if (renderer.extensions.has('KHR_parallel_shader_compile')) await renderer.compileAsync(stage, camera);
    else renderer.compile(stage, camera);
    plane.dispose();
  }

  private get materials(): Material[] {
    return [this.floor, this.wall, this.tableSide, this.frameMetal, this.postMetal, ...this.spares];
  }

  apply(): void {
    const { scene, underShadow, frames } = this.targets;
    const { fog } = scene;
    const dress = this.dress();
    this.plain = {
      environment: scene.environment,
      environmentIntensity: scene.environmentIntensity,
      fogColour: fog instanceof Fog ? fog.color.getHex() : null,
      materials: new Map([...dress.keys()].map((mesh) => [mesh, mesh.material])),
      shadow: { map: underShadow.material.map, opacity: underShadow.material.opacity },
    };
    scene.environment = this.light.texture;
    scene.environmentIntensity = room.envIntensity;
    if (fog instanceof Fog) fog.color.set(room.fogColor);
    for (const [mesh, material] of dress) mesh.material = material;
    underShadow.material.map = this.contact.texture;
    underShadow.material.opacity = room.contactShadow;
    frames.setRoom(this.frameApi);
    this.contact.show(frames.feet);
    this.lightTableTop(this.light.texture);
  }

  private dress(): Map<Dressed, Material | Material[]> {
    const { floor, walls, tableTop, tableFrame, netPosts } = this.targets;
    return new Map<Dressed, Material | Material[]>([
      [floor, this.floor],
      ...walls.map((mesh) => [mesh, this.wall] as const),
      [tableTop, tableTop.material.map((own, face) => (face === topFace ? own : this.tableSide))],
      [tableFrame, this.frameMetal],
      ...netPosts.map((mesh) => [mesh, this.postMetal] as const),
    ]);
  }

  private lightTableTop(environment: Texture | null): void {
    const top = this.targets.tableTop.material[topFace];
    if (top instanceof MeshBasicMaterial) setTableTopEnvironment(top, environment);
  }

  revert(): void {
    const { scene, underShadow, frames } = this.targets;
    if (this.plain) {
      const { environment, environmentIntensity, fogColour, materials, shadow } = this.plain;
      scene.environment = environment;
      scene.environmentIntensity = environmentIntensity;
      if (fogColour !== null && scene.fog instanceof Fog) scene.fog.color.set(fogColour);
      for (const [mesh, material] of materials) mesh.material = material;
      Object.assign(underShadow.material, shadow);
      this.plain = null;
    }
    frames.setRoom(null);
    this.lightTableTop(null);
    this.dispose();
    disposeRoomAssets(this.assets);
  }

  /** Lets go of the plain room's materials and pictures. */
  commit(): void {
    if (!this.plain) return;
    const { materials, shadow } = this.plain;
    this.plain = null;
    const shown = new Set([...materials.keys()].flatMap((mesh) => mesh.material));
    const shownMaps = new Set([...shown].map(mapOf));
    for (const material of new Set([...materials.values()].flat())) {
      if (shown.has(material)) continue;
      const map = mapOf(material);
      if (!shownMaps.has(map)) map?.dispose();
      material.dispose();
    }
    shadow.map?.dispose();
    this.targets.frames.allowTextures();
  }

  /** The filtered light was drawn, not loaded: a new context begins without it. */
  rebuild(): void {
    this.filterLight(this.light);
  }

  /** All but the assets, which came from outside. */
  dispose(): void {
    for (const material of this.materials) material.dispose();
    this.contact.texture.dispose();
    this.light.dispose();
  }
}

function mapOf(material: Material): Texture | null {
  return 'map' in material && material.map instanceof Texture ? material.map : null;
}

/** The boards run as in the plain room. */
function layOut(assets: RoomAssets, anisotropy: number): void {
  for (const texture of [assets.floorMap, assets.floorNormal]) {
    texture.center.set(0.5, 0.5);
    texture.rotation = Math.PI / 2;
    texture.repeat.setScalar(room.floorRepeat);
    texture.anisotropy = anisotropy;
  }
  for (const texture of [assets.wallMap, assets.wallNormal]) {
    texture.repeat.set(wallSize.width / room.wallTileM, wallSize.height / room.wallTileM);
    texture.anisotropy = anisotropy;
  }
}
