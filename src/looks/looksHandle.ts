/** What tests and developers hold the looks by: `__brimLooks`, on pages opened with `?debug`. */
import { installCatalogue } from '#core/catalogue/currentCatalogue';
import type { BackgroundFx } from '#core/catalogue/lookTypes';
import type { Vec3 } from '#core/maths/vec3';
import type { AiLevel, AiStyle } from '#core/opponent/aiProfile';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import { quickOpponentFx } from '#paint/opponentStyling';
import { imageRequests } from '#paint/pictureFetch';
import type { LooksTargets } from '#view/sceneLooks';
import type { BackgroundLook } from './BackgroundLook';
import type { BallLook } from './BallLook';
import type { PaddleLook } from './PaddleLook';
import { type ForcedPictureFx, forcePictureFx } from './pictureFx/pictureFxSpecs';
import type { SceneLooks } from './SceneLooks';
import type { Looks } from './Wardrobe';

/**
 * Derived from what the function returns, so a new method here reaches the type by itself.
 */
export type LooksHandle = ReturnType<typeof makeLooksHandle>;

/**
 * The parts that the handle drives directly, past `SceneLooks`, to set off a single contact or
 * force the weather.
 */
interface Insides {
  readonly background: BackgroundLook;
  readonly ball: BallLook;
  readonly paddles: readonly [PaddleLook, PaddleLook];
  readonly rackets: LooksTargets['rackets'];
}

export function makeLooksHandle(looks: SceneLooks, { background, ball, paddles, rackets }: Insides) {
  return {
    shown: () => looks.describe(),
    setLooks: (side: Side, worn: Looks) => looks.setLooks(side, worn),
    setOwnLooks: (room: Looks) => looks.setOwnLooks(room),
    setTableLook: (table: string) => looks.setOwnLooks({ table }),
    previewLook: (id: string | null) => looks.previewLook(id),
    previewLooks: (ids: readonly string[]) => looks.previewLooks(ids),
    setRubber: looks.setRubber.bind(looks),
    setOpponentAura: (side: Side, colour: number | null) => looks.setOpponentAura(side, colour),
    // Without a level the effect is set to null, and a style given alone is ignored.
    opponentFx: (side: Side, level?: AiLevel, style?: AiStyle) =>
      looks.setOpponentFx(side, level ? quickOpponentFx(level, style) : null),
    netTouch: (x = 0) => looks.netTouch(x),
    // Only the place on the table is asked for; the height is the table top's, and the vertical
    // speed is fixed at 2.
    tableBounce: (x: number, z: number) => looks.trailBounce({ x, y: basePhysicsConfig.table.height, z }, 2),
    // A hit passes on the whole velocity, a bounce only its vertical part.
    trailContact: (isHit: boolean, pos: Vec3, vel: Vec3) =>
      isHit ? looks.trailHit(pos, vel, 10, false, 0) : looks.trailBounce(pos, vel.y),
    ballContact: (isHit: boolean, vel: Vec3 | null = null) => ball.contact(isHit ? 'hit' : 'bounce', vel, 1),
    paddleHit(side: Side) {
      const { position } = rackets[side];
      // Sends the ball toward the other end: a racket at positive z hits with -8, any other with
      // 8.
      paddles[side].hit(position, { x: 0, y: 2, z: position.z > 0 ? -8 : 8 });
    },
    weather: () => background.describeWeather(),
    /** In place of the background's own; null ends it. */
    backgroundFx(fx: BackgroundFx | null, accent?: number) {
      // Null passes through `&&` unchanged and so lifts the override; otherwise effect and accent
      // are set together.
      background.forcedWeather = fx && { fx, accent };
    },
    imageRequests,
    installCatalogue(catalogue: unknown) {
      // Calls the imported function, not this method, as a method's name is not in scope in its
      // own body. The catalogue must be in place before the looks are told of the change.
      installCatalogue(catalogue);
      looks.catalogChanged();
    },
    pictureFx(fx: ForcedPictureFx) {
      // Forced first, so that the looks rebuilt by the next call already find it.
      forcePictureFx(fx);
      looks.catalogChanged(); // all of them anew
    },
  };
}
