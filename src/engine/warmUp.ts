/**
 * The first strokes of a fresh worker take many times the usual, until the browser has compiled the code that solves
 * them. So a few are solved that nobody sees, while the player still takes aim.
 */
import { vec } from '#core/maths/vec3';
import { setActiveFlightProfile } from '#core/physics/activeProfile';
import { onlineProfile } from '#core/physics/artifact';
import { hybridRacketConfig, matchPhysicsConfig, type RacketPose } from '#core/physics/physicsConfig';
import { humanHitClassic } from '#core/strokes/humanStroke';
import { serveFromToss } from '#core/strokes/serveFromToss';

const swing: RacketPose = { pos: vec(0.1, 0.95, 1.5), vel: vec(0.5, 0.5, -4), normal: vec(0, 0.12, -0.99) };
const times = 2; // each halves what the first real serve takes; more would hold up the match
const tossed = { pos: vec(0.1, 0.95, 1.5), vel: vec(0, -2.2, 0), spin: vec() };
const incoming = { pos: vec(0.1, 0.95, 1.5), vel: vec(0.2, 0.5, 4.5), spin: vec(-100, 20, 0) };

export function warmUpStrokes(): void {
  const config = hybridRacketConfig(matchPhysicsConfig);
  setActiveFlightProfile(onlineProfile);
  for (let i = 0; i < times; i++) {
    serveFromToss(0, tossed, swing, config, 1, onlineProfile);
    humanHitClassic(incoming, swing, 0, config);
  }
  setActiveFlightProfile(null);
}
