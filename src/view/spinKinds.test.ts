/*
 * Checks how the direction of flight turns a spin into a name, and which bounces count as a kick
 * or a grip.
 */
import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import { bounceKind, classifySpin, classifySpinShot } from './spinKinds';

/**
 * The sign of the topspin follows the flight: a spin of 100 about x gives +100 towards +z and -100
 * this way.
 */
const away = vec(0, 1, -6);
const towards = vec(0, 1, 6);

it.each([
  ['top', vec(100, 0, 0), towards],
  ['back', vec(100, 0, 0), away],
  ['cork', vec(100, 0, 0), vec(5, 0, 0)],
  ['side', vec(-80, -90, 0), away],
  ['top', vec(-90, 90, 0), away], // a tie with sidespin
  ['none', vec(59, 0, 59), towards],
  ['side', vec(100, 70, 0), vec(0, 3, 0)], // straight up there is no topspin
] as const)('calls it %s', (kind, spin, vel) => {
  expect(classifySpin(spin, vel).kind).toBe(kind);
});

// Flying along +z, this spin has 300 of topspin and 160 of corkscrew, so 160 passes a corkscrew
// threshold of 150 but not 170.
it('names a corkscrew stroke after its corkscrew, once there is enough of it', () => {
  const spin = vec(300, 0, 160);
  expect(classifySpinShot(spin, towards, 'cork', 190, 150)).toMatchObject({ kind: 'cork', amount: 160 });
  expect(classifySpinShot(spin, towards, 'cork', 190, 170)).toMatchObject({ kind: 'top', amount: 300 });
  expect(classifySpinShot(spin, towards, undefined, 190, 150).kind).toBe('top');
});

// Only speed along the incoming path counts: the ball turned aside keeps 3.5 of its 4 there,
// though it leaves at about 4.6 overall.
it.each([
  ['a bounce that speeds up kicks', vec(0, -2, 4), vec(0, 2, 4.4), 'kick'],
  ['a bounce that nearly stops grips', vec(0, -2, 3), vec(0, 2, 0.2), 'grip'],
  ['a bounce that comes back grips', vec(3, -2, 0), vec(-0.5, 2, 0), 'grip'],
  ['a bounce that only turns aside is ordinary', vec(0, -2, 4), vec(3, 2, 3.5), null],
  ['a ball that drops straight down does neither', vec(0, -2, 0), vec(0, 2, 1), null],
])('%s', (_, vIn, vOut, kind) => {
  expect(bounceKind(vIn, vOut, 1)).toBe(kind);
});
