import type { LookRoll } from '#core/catalogue/lookTypes';
import { normalizeLookRoll, sharedLookSlots } from '#core/catalogue/sharedLooks';
import type { Side } from '#core/physics/physicsConfig';
import { inviteAlphabet, inviteLength } from '#wire/rooms';
import type { World } from '../World';

export const drawSide = (world: World): Side => (world.randomBytes(1)[0] % 2 === 0 ? 0 : 1);

export const drawLooks = (world: World): LookRoll =>
  normalizeLookRoll(Object.fromEntries(sharedLookSlots.map((slot) => [slot, drawSide(world)])));

export function drawCode(world: World): string {
  const bytes = world.randomBytes(inviteLength);
  return Array.from(bytes, (byte) => inviteAlphabet[byte % inviteAlphabet.length]).join('');
}
