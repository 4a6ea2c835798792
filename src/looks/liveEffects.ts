/** All of a look that moves by itself. It loads once the game has drawn its first pictures: the menu can do without. */
import type { BackgroundFx } from '#core/catalogue/lookTypes';
import type { Side } from '#core/physics/physicsConfig';
import type { LooksTargets } from '#view/sceneLooks';
import { BackgroundEffect } from './backgrounds/BackgroundEffect';
import { PaddleFx } from './pictureFx/PaddleFx';
import type { paddlePictureFx, tablePictureFx } from './pictureFx/pictureFxSpecs';
import { TableFx } from './pictureFx/TableFx';
import { BallTrails } from './trails/BallTrails';

type Spec<Select extends (id: string) => unknown> = NonNullable<ReturnType<Select>>;

export const liveEffects = {
  trails: (targets: LooksTargets) => new BallTrails(targets),
  paddle: (spec: Spec<typeof paddlePictureFx>, targets: LooksTargets, side: Side) =>
    new PaddleFx(spec, targets, targets.rackets[side]),
  table: (spec: Spec<typeof tablePictureFx>, targets: LooksTargets) => new TableFx(spec, targets),
  background: (fx: BackgroundFx, accent: number | undefined, { scene }: LooksTargets) =>
    new BackgroundEffect(scene, fx, accent),
};

export type LiveEffects = typeof liveEffects;
