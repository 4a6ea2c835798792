/*
 * Pins down the byte format of the match packets from both ends. A table of sample packets goes
 * through encodePacket and decodePacket and must come back equal, at a fixed size and with the
 * expected reliability. Two hand-written byte lists then fix offsets and byte order, which a round
 * trip alone would miss if writer and reader changed together. The rest feeds damaged or
 * implausible packets to the decoder, which answers null, and bad values to the encoder, which
 * throws.
 */
import { expect, it } from 'vitest';
import type { PointDecision } from '#core/match/matchState';
import { vec } from '#core/maths/vec3';
import { decodePacket, encodePacket, isReliablePacket, type Packet, quantizePose } from './packets';

/**
 * Values such as 0.1 have no exact 32 bit form, so an equal result shows that the ball travels in
 * 64 bits.
 */
const ball = { pos: vec(0.1, 1, -1.2), vel: vec(0.3, 1.7, 5.1), spin: vec(-120, 4, 0.7) };
const hit = {
  type: 'hit',
  tick: 500,
  side: 1,
  overTable: true,
  ball,
  subtick: 31000,
  contactOrdinal: 2,
} as const;
const point: PointDecision = {
  kind: 'point',
  winner: 1,
  reason: 'double-bounce',
  score: { points: [0, 0], games: [0, 1], firstServer: 1, winner: 1 },
  shown: [7, 11],
  gameWon: 1,
  matchWon: 1,
};
/**
 * Rounded beforehand, because a racket packet carries 32 bit floats and the raw 0.1 would not come
 * back equal.
 */
const pose = quantizePose({ pos: vec(0.1, 1.1, 1.6), vel: vec(0.2, 1, -4.4), normal: vec(0, 0.1, -0.99) });
const hash = '0123456789abcdef'.repeat(4);

const packets: [size: number, reliable: boolean, packet: Packet][] = [
  [45, false, { type: 'racket', tick: 4_000_000_000, pose }],
  [45, false, { type: 'racket', tick: 1, pose: { ...pose, curl: -2.5 } }],
  [7, true, { type: 'toss', tick: 9, side: 0 }],
  [7, true, { type: 'toss', tick: 9, side: 1, height: 128 / 255 }],
  [83, true, hit],
  [83, true, { ...hit, shape: 'flick', rim: 3 / 7 }],
  [91, true, { ...hit, shape: 'smash', rim: 1, arcade: { meter: 0.37, tornado: true } }],
  [18, true, { type: 'point', index: 18, point }],
  [18, true, { type: 'point', index: 2, point: { ...point, kind: 'let', gameWon: null, matchWon: null } }],
  [11, false, { type: 'ping', id: 65535, t: 1_700_000_000_123.456 }],
  [19, false, { type: 'pong', id: 1, t: 1.5, tRemote: -2.5 }],
  [16, true, { type: 'start', startAt: 5000.25, firstServer: 1, seed: 4_294_967_295 }],
  [17, true, { type: 'sync', tick: 77, resumeAt: 8000, state: '{"é' }],
  [1, true, { type: 'sync-request' }],
  [6, true, { type: 'arm', tick: 3, side: 1 }],
  [33, true, { type: 'ident', hash }],
];

it.each(packets)('reads back what it wrote: %i bytes', (size, reliable, packet) => {
  const bytes = encodePacket(packet);
  expect(bytes.byteLength).toBe(size);
  expect(decodePacket(bytes)).toEqual(packet);
  expect(isReliablePacket(packet)).toBe(reliable);
  // Without its first byte a packet is one byte short and its next byte is taken for the type, so
  // it must be refused.
  expect(decodePacket(bytes.slice(1))).toBeNull();
});

it('places every byte where other devices look for it', () => {
  const bytes = [
    ...new Uint8Array(encodePacket({ ...hit, shape: 'flick', rim: 1, arcade: { meter: 1, tornado: true } })),
  ];
  // Tick 500 is 0x1f4, low byte first. The last byte packs arcade 1, tornado 2, flick as 5 << 2 =
  // 20 and a full rim as 7 << 5 = 224, together 247.
  expect(bytes.slice(0, 8)).toEqual([3, 0xf4, 1, 0, 0, 1, 1, 247]);
  // The ball's nine doubles fill bytes 8 to 79. Then come subtick 31000 = 0x7918, the contact
  // ordinal and the meter 1 as a double.
  expect(bytes.slice(80)).toEqual([0x18, 0x79, 2, 0, 0, 0, 0, 0, 0, 0xf0, 0x3f]);
  expect([...new Uint8Array(encodePacket({ type: 'point', index: 258, point }))]).toEqual([
    4, 2, 1, 0, 1, 2, 0, 0, 0, 1, 1, 1, 7, 11, 1, 1, 0, 0,
  ]);
});

/** The packet, with some of its bytes written over. */
function spoilt(packet: Packet, changes: Record<number, number>): ArrayBuffer {
  const bytes = new Uint8Array(encodePacket(packet));
  for (const [at, value] of Object.entries(changes)) bytes[Number(at)] = value;
  return bytes.buffer;
}

const withBall = (change: Partial<typeof ball>): ArrayBuffer =>
  encodePacket({ ...hit, ball: { ...ball, ...change } });

// Several cases sit just past a limit: shape 6 of 5, contact ordinal 4 where 3 is the last, and a
// state of 65524 bytes that makes 65537 with its head of 13. The turbine's spin breaks the limit
// by its length, about 2121, though neither component does.
it.each([
  ['nothing', new ArrayBuffer(0)],
  ['an unknown type', new Uint8Array([12]).buffer],
  ['a hit that claims arcade rules and brings no meter', spoilt(hit, { 7: 1 })],
  ['a power shot without arcade rules', spoilt(hit, { 7: 2 })],
  ['an unknown shape', spoilt(hit, { 7: 6 << 2 })],
  ['a third side', spoilt(hit, { 5: 2 })],
  ['a fifth contact', spoilt(hit, { 82: 4 })],
  ['an overfull meter', encodePacket({ ...hit, arcade: { meter: 1.5, tornado: false } })],
  ['a ball that is no number', withBall({ vel: vec(Number.NaN) })],
  ['a ball in the next street', withBall({ pos: vec(101) })],
  ['a ball like a bullet', withBall({ vel: vec(0, 0, 300) })],
  ['a ball like a turbine', withBall({ spin: vec(1500, 1500) })],
  ['a racket at infinity', encodePacket({ type: 'racket', tick: 1, pose: { ...pose, vel: vec(Infinity) } })],
  ['a time that is none', encodePacket({ type: 'start', startAt: Number.NaN, firstServer: 0, seed: 0 })],
  ['an endless state', encodePacket({ type: 'sync', tick: 1, resumeAt: 1, state: ' '.repeat(65524) })],
])('refuses %s', (_, bytes) => {
  expect(decodePacket(bytes)).toBeNull();
});

it('sends nothing that no match produces', () => {
  expect(() => encodePacket({ ...hit, subtick: 0.5 })).toThrow('HIT: subtick must be an integer in 0..65535');
  expect(() => encodePacket({ ...hit, contactOrdinal: 4 })).toThrow('HIT: contact ordinal out of range');
  expect(() => encodePacket({ type: 'ident', hash: hash.toUpperCase() })).toThrow(
    'IDENT: the hash must be 64 hex digits',
  );
});
