/** Points of light in one draw call. Their sizes are metres, but far ones stay some pixels wide. */
import {
  AdditiveBlending,
  BufferGeometry,
  Color,
  DynamicDrawUsage,
  Float32BufferAttribute,
  Points,
  ShaderMaterial,
  type Texture,
} from 'three';
import type { Vec3 } from '#core/maths/vec3';
import type { LooksTargets } from '#view/sceneLooks';

/**
 * An opacity of 0 also sets the size to 0, so an unused slot costs no fragments. A size in metres
 * becomes pixels through uScale divided by the depth, with the depth held to at least 0.05 to keep
 * points at the eye from growing without bound. With uScale 360, a point of 0.05 m at 2 m is 9
 * pixels wide.
 */
const vertexShader = /* glsl */ `
attribute vec2 light; // size, opacity
uniform float uScale;
uniform float uMinPx;
varying float vOpacity;

void main() {
  vec4 view = modelViewMatrix * vec4(position, 1.0);
  gl_Position = projectionMatrix * view;
  gl_PointSize = light.y > 0.0 ? max(uMinPx, light.x * uScale / max(0.05, -view.z)) : 0.0;
  vOpacity = light.y;
}
`;

/**
 * The opacity goes into alpha alone, which additive blending uses to scale the light added.
 */
const fragmentShader = /* glsl */ `
uniform sampler2D uPicture;
uniform vec3 uColour;
varying float vOpacity;

void main() {
  if (vOpacity <= 0.0) discard; // some devices draw points of size 0
  vec4 texel = texture2D(uPicture, gl_PointCoord);
  gl_FragColor = vec4(uColour * texel.rgb, texel.a * vOpacity);
  #include <colorspace_fragment>
}
`;

/**
 * A batch with a fixed number of slots: set fills them on the CPU, and flush hands them to the
 * GPU.
 */
export class GlintPoints {
  readonly points: Points<BufferGeometry, ShaderMaterial>;
  private readonly places: Float32BufferAttribute;
  private readonly lights: Float32BufferAttribute;

  /**
   * The buffers start as zeros, so slots not yet set have opacity 0 and draw nothing. The picture
   * stays with the caller.
   */
  constructor(count: number, picture: Texture, colour: number, minPx: number) {
    this.places = new Float32BufferAttribute(3 * count, 3).setUsage(DynamicDrawUsage);
    this.lights = new Float32BufferAttribute(2 * count, 2).setUsage(DynamicDrawUsage);
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', this.places);
    geometry.setAttribute('light', this.lights);
    const uniforms = {
      uPicture: { value: picture },
      uColour: { value: new Color(colour) },
      uScale: { value: 1 }, // pixels that a metre measures at a distance of one metre
      uMinPx: { value: minPx },
    };
    const blending = AdditiveBlending;
    this.points = new Points(
      geometry,
      new ShaderMaterial({
        vertexShader,
        fragmentShader,
        uniforms,
        blending,
        transparent: true,
        depthWrite: false,
      }),
    );
    // The points move without a new bounding sphere, so culling by a stale one could drop the
    // whole batch while it is in view.
    this.points.frustumCulled = false;
  }

  /**
   * The index must be from 0 to count - 1.
   */
  set(i: number, { x, y, z }: Readonly<Vec3>, size: number, opacity: number): void {
    this.places.setXYZ(i, x, y, z);
    this.lights.setXY(i, size, opacity);
  }

  /** After the last `set` of a frame. */
  flush({ camera, renderer }: Pick<LooksTargets, 'camera' | 'renderer'>): void {
    this.places.needsUpdate = true;
    this.lights.needsUpdate = true;
    const { uScale } = this.points.material.uniforms;
    // Element 5 is 1 / tan(fov / 2) for a symmetric perspective camera. At 720 pixels and 90
    // degrees this gives 0.5 * 720 * 1 = 360 pixels. It is worked out on each flush, so a resize
    // or a zoom is followed.
    uScale.value = 0.5 * renderer.domElement.height * camera.projectionMatrix.elements[5];
  }

  dispose(): void {
    this.points.geometry.dispose();
    this.points.material.dispose();
  }
}
