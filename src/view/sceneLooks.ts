/**
 * The border between the arena and whoever dresses it.
 *
 * The arena hands its objects over as `LooksTargets` and calls the rest once per frame or per event. What
 * stands in `classic` belongs to the arena and is never disposed by the looks.
 */

import type {
  BufferGeometry,
  Color,
  Material,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  Scene,
  Sprite,
  Texture,
  WebGLRenderer,
} from 'three';
import type { BallShading, LookSet } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import type { Vec3 } from '#core/maths/vec3';
import type { Side } from '#core/physics/physicsConfig';
import type { OpponentFx, TourPaddleSpec } from '#core/tour/tourTypes';
import type { ArenaFrame } from './arenaFrame';

export interface LooksTargets {
  scene: Scene;
  camera: PerspectiveCamera;
  renderer: WebGLRenderer;
  ball: Mesh<BufferGeometry, MeshBasicMaterial>;
  ballLook(shading: 'classic' | BallShading, rotateDegPerS: number): void;
  ballAxis(axis: Readonly<Vec3>): void;
  ballSize: number; // drawn diameter, m
  rackets: readonly [Sprite, Sprite];
  bladeSize: number; // diameter, m
  trailGhosts: readonly Sprite[];
  tableTop: MeshBasicMaterial;
  apron: Material & { color: Color };
  netCords: MeshBasicMaterial;
  netTape: MeshBasicMaterial;
  netPosts: readonly Mesh<BufferGeometry, Material>[];
  floor: Mesh<BufferGeometry, Material>;
  walls: readonly Mesh<BufferGeometry, Material>[];
  classic: {
    ball: Texture;
    ghost: Texture;
    rackets: readonly [Texture, Texture];
    table: Texture;
    apron: number; // colour
    backdrop: Texture | Color;
    net: Texture;
  };
}

/** The looks manager, as the arena knows it. */
export interface SceneLooksPort {
  spinHints: boolean;
  trailMs: number;
  readonly ghostScale: number;
  readonly tableOverlay: boolean; // something covers the table top: no contact shadows there
  setViewSide(side: Side): void;
  setLooks(side: Side, looks: Readonly<Partial<LookSet>>): void;
  setOwnLooks(looks: Readonly<Partial<Pick<LookSet, 'table' | 'net' | 'background'>>>): void;
  setRubber(side: Side, rubber: RubberKind): void;
  setTourPaddle(side: Side, spec: TourPaddleSpec | null): void;
  setOpponentFx(side: Side, fx: OpponentFx | null): void;
  setOpponentAura(side: Side, colour: number | null): void;
  catalogChanged(): void;
  previewLook(id: string | null): void;
  previewLooks(ids: readonly string[]): void;
  describe(): unknown;
  setArcade(on: boolean, ballDiameter: number): void;
  setTornado(side: Side | null): void;
  setCityActive(on: boolean): void;
  setFov(degrees: number): void;
  setLowCost(on: boolean): void;
  demoFrame(frame: ArenaFrame): ArenaFrame;
  update(frame: ArenaFrame, dtS: number, hitFxActive: boolean): void;
  trailHit(pos: Readonly<Vec3>, vel: Readonly<Vec3>, speed: number, strong: boolean, side: Side): void;
  trailBounce(pos: Readonly<Vec3>, outVy: number): void;
  netTouch(x: number): void;
  ballSquash(): { dir: Readonly<Vec3>; k: number } | null;
  ballScale(): number;
}

export type LooksMaker = (targets: LooksTargets) => SceneLooksPort;
