/** What tests and developers hold the arena by, on pages opened with `?debug`: `__brimScene` and its neighbours. */
import { Vector3, type WebGLRenderer } from 'three';
import type { Vec3 } from '#core/maths/vec3';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { pendingTextureJobs, textureDetail, textureJobStats } from '#paint/textureUpgrade';
import type { ArenaFrame } from '#view/arenaFrame';
import type { SpinKind } from '#view/spinKinds';
import type { Arena } from './Arena';
import type { ArenaScene } from './ArenaScene';
import type { ViewPoint } from './CameraRig';
import type { RoomUpgrade } from './RoomUpgrade';
import { readPixels } from './readPixels';
import { measureTableLight } from './tableLight';
import { makeTourHandle } from './tourHandle';

/** What takes the place of the real frame and the real camera. */
export interface Staging {
  frame: (ArenaFrame & { hideBall?: boolean }) | null; // hideBall: in the picture only
  view: ViewPoint | null;
}

interface ArenaInsides {
  arena: Arena;
  renderer: WebGLRenderer;
  stage: ArenaScene;
  staging: Staging;
  upgrade: RoomUpgrade;
  draw(): void;
}

type Point = Readonly<Vec3> | readonly [x: number, y: number, z: number];

/**
 * Takes both forms of a point. The object form is copied, so a caller who changes it later doesn't
 * move the staged view.
 */
function toVec(point: Point): Vec3 {
  return 'x' in point ? { ...point } : { x: point[0], y: point[1], z: point[2] };
}

/**
 * Puts the handles on window. They are closures over the live objects, so each call reads the
 * state of that moment rather than of the installation.
 */
export function installDebugHandles(insides: ArenaInsides): void {
  const { arena, renderer, stage, staging, upgrade, draw } = insides;
  const { scene, table, fx } = stage;
  const camera = stage.rig.view;
  const ball = stage.ball.mesh;
  // Turns one of the ball's own axes by its present rotation, which tells where that side of the
  // ball points now.
  const ballAxis = (x: number, y: number, z: number) =>
    new Vector3(x, y, z).applyQuaternion(ball.quaternion).toArray();

  const __brimScene = {
    state: () => upgrade.state,
    reason: () => upgrade.reason,
    appliedAt: () => upgrade.appliedAt,
    guard: () => upgrade.guard,
    renderScale: () => arena.renderScale(),
    info: () => arena.graphicsDiagnostics().counters,
    // Tells the frame that stands there, not the one asked for: after setFrame the old id stays
    // until the new shaders are compiled.
    frame: () => ({ id: table.frames.id, textured: table.frames.textured }),
    setFrame: (id: string) => arena.setTableFrame(id),
    showcase(element: HTMLElement | null, look?: string) {
      if (look) arena.previewLook(look);
      arena.setShowcaseStage(element);
    },
    // Called without a point, or with null, it gives the view back to the real camera. Otherwise
    // it looks at the middle of the table top unless told where.
    camera(from?: Point | null, at: Point = [0, basePhysicsConfig.table.height, 0]) {
      staging.view = from ? { from: toVec(from), at: toVec(at) } : null;
    },
    cameraState: () => arena.cameraState,
    textureJobs: pendingTextureJobs,
    // Both results are spread into one object; for a key that they share, textureDetail wins.
    textureStats: () => ({ ...textureJobStats(), ...textureDetail() }),
    /** Milliseconds a picture takes, until the last pixel stands. */
    bench(times = 60) {
      const startedAt = performance.now();
      for (let i = 0; i < times; i++) {
        renderer.render(scene, camera);
        // Reading a pixel back makes the processor wait for the drawing to finish. Without it, the
        // loop would mostly time the handing over of commands.
        readPixels(renderer, 0, 0, 1, 1);
      }
      return (performance.now() - startedAt) / times;
    },
    stage(frame: Staging['frame'] = null) {
      staging.frame = frame;
    },
    spinBurst: (kind: SpinKind, direction = 1, amount = 300) => arena.spinBurst(kind, direction, amount),
    spinHints: () => arena.spinHints,
    ball: () => ({ logo: ballAxis(0, 0, 1), top: ballAxis(0, 1, 0), quaternion: ball.quaternion.toArray() }),
    tableStats: () => measureTableLight(renderer, scene, camera, table),
    tableUniforms: () => table.topMaterial.userData.tableUniforms,
    tableEnvYaw(degrees: number) {
      table.topMaterial.userData.envYaw = degrees;
    },
    /** The colours of the next picture at points of the canvas, in CSS pixels. */
    probe(points: readonly (readonly [x: number, y: number])[]) {
      // Draws right before reading, in the same task, because a WebGL canvas may lose its drawing
      // buffer once the page has been composited.
      draw();
      const { width, height, clientWidth, clientHeight } = renderer.domElement;
      return points.map(([x, y]) => {
        const column = Math.round((x * width) / clientWidth);
        // Canvas points count from the top, WebGL rows from the bottom, hence the flip. On a
        // canvas of 800 by 600 CSS pixels with a buffer of 1600 by 1200, the point (100, 50) is
        // column 200 and row 1200 - 1 - 100 = 1099.
        const row = height - 1 - Math.round((y * height) / clientHeight);
        // Keeps red, green and blue and drops alpha, as a plain array.
        return [...readPixels(renderer, column, row, 1, 1).subarray(0, 3)];
      });
    },
    loseContext: () => renderer.forceContextLoss(),
    restoreContext: () => renderer.forceContextRestore(),
    contextLost: () => arena.contextLost,
  };
  const ballPosition = () => (ball.visible ? ball.position : null);
  // Has to be read before the assign below replaces it. If nothing is there yet, spreading
  // undefined adds nothing; on equal keys the tour handle wins.
  const cityAmbience: object | undefined = Reflect.get(window, '__brimTour'); // the sound's half
  Object.assign(window, {
    __brimScene,
    __brimFx: fx.debugApi(ballPosition, () => stage.viewSide),
    __brimTour: { ...cityAmbience, ...makeTourHandle(arena, stage) },
  });
}
