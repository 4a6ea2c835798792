/**
 * The wall behind the table, with a picture of the place on it.
 *
 * The picture is fitted to the camera's view, so it rarely covers the wall: beyond its edges it goes on, fading to a
 * plain colour. Right behind the table it is dimmer and greyer, so that the ball stands out.
 */
import {
  Color,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  MirroredRepeatWrapping,
  type Texture,
  type WebGLProgramParametersWithUniforms,
} from 'three';
import { clientConfig } from '#clientConfig';
import type { PictureBands } from '#core/catalogue/lookTypes';
import { canvasTexture, linearGradient, makeCanvas } from '#paint/canvas';
import { cssColour, type LinearColour } from '#paint/colours';
import { PictureSlot } from '#paint/PictureSlot';
import { decodePicture } from '#paint/pictureFetch';
import { type BackdropPainting, backdropSizing, surroundSpan, type TourTuning } from '#view/surround';
import { surroundGeometry } from './venueGeometry';

interface BackdropOptions {
  name: string; // of the mesh
  standIn: { top: number; bottom: number }; // 24-bit colours, until a picture has come
  color: LinearColour; // multiplies the picture
  fade: LinearColour; // beyond the picture
  bands: Readonly<PictureBands>;
}

const tuning = clientConfig.visuals.tour;

export class TourBackdrop {
  readonly mesh: Mesh;
  readonly tex: Texture;
  readonly bands: Readonly<PictureBands>;
  state: 'stand-in' | 'loading' | 'loaded' | 'failed' = 'stand-in';
  file: string | null = null; // asked for last

  private readonly material: MeshBasicMaterial;
  private readonly slot: PictureSlot;
  private placed: BackdropPainting;

  constructor({ name, standIn, color, fade, bands }: BackdropOptions) {
    this.bands = bands;
    this.tex = standInTexture(standIn.top, standIn.bottom);
    this.slot = new PictureSlot(this.tex);
    this.material = new MeshBasicMaterial({
      map: this.tex,
      color: new Color(...color),
      fog: false,
      depthTest: false,
      depthWrite: false,
      side: DoubleSide,
    });
    this.material.onBeforeCompile = (shader) => fadeAndCalm(shader, new Color(...fade));
    this.material.customProgramCacheKey = () => 'tour-backdrop';
    this.mesh = new Mesh(surroundGeometry(), this.material);
    this.mesh.position.z = tuning.surround.centerZ;
    this.mesh.renderOrder = -10;
    this.mesh.name = name;
    this.placed = this.layout(clientConfig.camera.fov);
  }

  /** Fits the picture to a vertical field of view, in degrees. */
  layout(fovDeg: number, cfg: TourTuning = tuning): BackdropPainting {
    const { arc, farZ } = surroundSpan();
    this.placed = backdropSizing({
      fovDeg,
      planeZ: farZ,
      planeW: arc,
      planeH: tuning.surround.height,
      landWidth: tuning.landFill * Math.PI * tuning.surround.radius,
      bands: this.bands,
      cfg,
    });
    this.tex.repeat.set(...this.placed.repeat);
    this.tex.offset.set(...this.placed.offset);
    return this.placed;
  }

  painting(): BackdropPainting {
    return this.placed;
  }

  /** Shows the pictures one after the other, each as soon as it has come; those that can't be had are passed over. */
  async load(
    files: readonly string[],
    fetchPicture: (url: string) => Promise<Blob>,
    onFail?: (url: string) => void,
  ): Promise<void> {
    if (this.slot.disposed) return;
    if (files.length === 0 && this.state === 'stand-in') this.state = 'failed';
    let shows = this.state === 'loaded';
    for (const url of files) {
      this.state = 'loading';
      this.file = url;
      try {
        const shown = await this.slot.load(async () => decodePicture(await fetchPicture(url), 'flipY'));
        if (!shown) return;
        shows = true;
      } catch {
        onFail?.(url);
      }
      this.state = shows ? 'loaded' : 'failed';
    }
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.material.dispose();
    this.tex.dispose();
  }
}

function standInTexture(top: number, bottom: number): Texture {
  const paint = () => {
    const { canvas, context } = makeCanvas(4, 64);
    context.fillStyle = linearGradient(
      context,
      [0, 0, 0, 64],
      [
        [0.5, cssColour(top)],
        [0.62, cssColour(bottom)],
      ],
    );
    context.fillRect(0, 0, 4, 64);
    return canvas;
  };
  const texture = canvasTexture(paint, [1, 1]);
  texture.wrapT = MirroredRepeatWrapping; // where a high wall goes on above the picture, there is more sky
  texture.anisotropy = 4;
  return texture;
}

const glsl = (value: number): string => value.toFixed(4);

function fadeAndCalm(shader: WebGLProgramParametersWithUniforms, fade: Color): void {
  const { fadeX, fadeY, fadeFloor, surround, calmZone, calmSoftM, calmDesat, calmDim } = tuning;
  const within = (limit: number, value: string) =>
    `(1.0 - smoothstep(${glsl(limit)}, ${glsl(limit + calmSoftM)}, ${value}))`;
  shader.uniforms.uFade = { value: fade };
  shader.vertexShader = shader.vertexShader
    .replace('void main() {', 'varying vec3 vOnWall;\nvoid main() {')
    .replace('#include <begin_vertex>', '#include <begin_vertex>\nvOnWall = position;');
  shader.fragmentShader = shader.fragmentShader
    .replace('void main() {', 'varying vec3 vOnWall;\nuniform vec3 uFade;\nvoid main() {')
    .replace(
      '#include <map_fragment>',
      `#include <map_fragment>
{
  vec2 over = max(vec2(0.0), max(-vMapUv, vMapUv - 1.0));
  float kept = max(${glsl(fadeFloor)}, 1.0 - ${glsl(fadeX)} * over.x - ${glsl(fadeY)} * over.y);
  vec3 c = mix(uFade, diffuseColor.rgb, kept);
  float along = ${glsl(surround.radius)} * abs(atan(vOnWall.x, -vOnWall.z));
  float calm = ${within(calmZone.halfWidth, 'along')} * ${within(calmZone.top, 'vOnWall.y')};
  float grey = dot(c, vec3(0.2126, 0.7152, 0.0722));
  diffuseColor.rgb = mix(c, mix(c, vec3(grey), ${glsl(calmDesat)}) * ${glsl(calmDim)}, calm);
}`,
    );
}
