/**
 * Compiles shaders and uploads pictures ahead of time, in small bites, so that neither a menu nor a first rally waits
 * for one.
 */
import {
  type Camera,
  Material,
  Object3D,
  type Scene,
  ShaderMaterial,
  Texture,
  type WebGLRenderer,
} from 'three';

interface WarmUpStage {
  renderer: WebGLRenderer;
  scene: Scene; // its fog and environment shape the shaders
  camera: Camera;
  isLost(): boolean; // the context
}

const biteMs = 40;

function isDrawable(object: Object3D): boolean {
  return 'material' in object;
}

/** What shows now, apart from the objects named. */
export function visibleDrawables(scene: Scene, except: readonly Object3D[]): Object3D[] {
  const found: Object3D[] = [];
  scene.traverseVisible((object) => {
    if (isDrawable(object) && !except.includes(object)) found.push(object);
  });
  return found;
}

/** Also what is hidden. */
export function drawablesIn(scene: Scene): Object3D[] {
  const found: Object3D[] = [];
  scene.traverse((object) => isDrawable(object) && found.push(object));
  return found;
}

/** Where materials with shaders of their own keep their pictures. */
const uniformsOf = (material: Material): unknown[] =>
  material instanceof ShaderMaterial ? Object.values(material.uniforms).map(({ value }) => value) : [];

function picturesOf(object: Object3D): Texture[] {
  const material: unknown = 'material' in object && object.material;
  return [material]
    .flat()
    .flatMap((each) => (each instanceof Material ? [...Object.values(each), ...uniformsOf(each)] : []))
    .filter((value) => value instanceof Texture);
}

/** A root whose only descendants are the given objects, which stay where they are in the scene. */
class Batch extends Object3D {
  constructor(private readonly objects: readonly Object3D[]) {
    super();
  }
  override traverse(visit: (object: Object3D) => void): void {
    this.objects.forEach(visit);
  }
  override traverseVisible(visit: (object: Object3D) => void): void {
    this.objects.forEach(visit);
  }
}

/** Ends when all is ready or the time is spent. What fails here fails again, and is reported, when drawn. */
export async function warmUpObjects(
  { renderer, scene, camera, isLost }: WarmUpStage,
  objects: readonly Object3D[],
  budgetMs: number,
): Promise<void> {
  if (isLost() || objects.length === 0) return;
  const parallel = renderer.extensions.has('KHR_parallel_shader_compile');
  const deadline = performance.now() + budgetMs;
  const batchSize = parallel ? 8 : 1;
  const pending: Promise<unknown>[] = [];
  let pausedAt = performance.now();
  const breathe = async (): Promise<void> => {
    if (performance.now() - pausedAt < biteMs) return;
    await pause(0);
    pausedAt = performance.now();
  };
  try {
    for (let i = 0; i < objects.length && performance.now() < deadline; i += batchSize) {
      if (isLost()) return;
      const batch = new Batch(objects.slice(i, i + batchSize));
      if (parallel) pending.push(renderer.compileAsync(batch, camera, scene).catch(() => {}));
      else renderer.compile(batch, camera, scene);
      await breathe();
    }
    for (const object of objects) {
      if (isLost() || performance.now() >= deadline) return;
      for (const picture of picturesOf(object)) renderer.initTexture(picture);
      await breathe();
    }
  } catch {
    return;
  }
  if (parallel) await Promise.race([Promise.all(pending), pause(deadline - performance.now())]);
  else await oneFrame();
}

function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, Math.max(0, ms)));
}

function oneFrame(): Promise<void> {
  return Promise.race([new Promise<void>((resolve) => requestAnimationFrame(() => resolve())), pause(100)]);
}
