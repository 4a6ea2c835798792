import { normalize, vec } from '#core/maths/vec3';
import { derivedConstants, sideSign } from '#core/physics/physicsConfig';
import { composeSpin } from '#core/strokes/shotShapes';
import { type ChosenShot, floatSpin, type OpponentMind, placementTuning } from './opponentMind';
import type { Motion } from './swing';

/** The serve an opponent strikes from a toss of this height, 0 to 1. Its speed is left to the serve solver. */
export function chooseServe(mind: OpponentMind, tossHeight: number): ChosenShot {
  const { profile, rng } = mind;
  const { serve } = mind.cfg;
  const { halfLength, halfWidth } = derivedConstants(mind.cfg);
  const sign = sideSign(mind.side);

  const short = rng.next() < (profile.serveShort ?? placementTuning.serveShort);
  let aimX = rng.range(-1, 1) * (halfWidth - 0.2) * profile.aimWidth;
  if (profile.placement === 'safe') aimX *= placementTuning.safeServe;
  let depth = short ? rng.range(0.35, 0.6) : rng.range(0.9, halfLength - 0.2);

  let topspin = (rng.next() < 0.5 ? -1 : 1) * profile.spin * 0.8;
  let sidespin = rng.gauss() * profile.spin * 0.4;
  let cork = 0;
  const ghostDraw = rng.next();
  const corkDraw = rng.next();
  const corkSign = rng.next() < 0.5 ? -1 : 1;
  const floatDraw = rng.next();
  const strength = rng.range(0.85, 1);
  let motion: Motion = topspin < 0 ? 'chop' : 'drive';

  const ghost = short && ghostDraw < profile.ghostServe;
  if (ghost) {
    topspin = -serve.maxBackspin * strength;
    sidespin *= 0.3;
    depth = Math.min(depth, serve.ghostDepth - 0.1);
    aimX *= 0.6;
    motion = 'chop';
  } else if (corkDraw < profile.corkServe) {
    cork = corkSign * Math.min(serve.maxCorkscrew, profile.cork * strength);
    sidespin *= 0.3;
    topspin *= 0.5;
  } else if (topspin < 0 && floatDraw < profile.float) {
    topspin = floatSpin(topspin);
    sidespin = floatSpin(sidespin);
    motion = 'float';
  }

  const highToss = tossHeight * 0.95;
  if (highToss > 0 && !ghost) {
    const gain = 1 + serve.highTossSpin * highToss;
    topspin *= gain;
    sidespin *= gain;
    cork *= gain;
  }

  const spin = composeSpin(normalize(vec(aimX, 0, sign)), topspin, sidespin, cork);
  return { intent: { target: vec(aimX, 0, sign * depth), speed: 0, spin }, motion };
}
