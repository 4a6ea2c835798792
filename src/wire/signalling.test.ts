import { expect, it } from 'vitest';
import { parseClientMessage, parseServerMessage } from './signalling';

const fromPage = (message: unknown) => parseClientMessage(JSON.stringify(message));
const fromServer = (message: unknown) => parseServerMessage(JSON.stringify(message));

it.each([
  { t: 'hello', v: 29, token: 'abc' },
  { t: 'hello', v: 29, guest: true, country: 'RO', unseen: true },
  { t: 'resume', token: 'ABC234.seat', unseen: true },
  { t: 'seen', seen: false },
  { t: 'join', code: 'ABC234', token: 'ABC234.seat' },
  { t: 'quick', region: 'Europe' },
  { t: 'create' },
  { t: 'create', arcade: { wind: true, bigBall: false, slowMo: false } },
  { t: 'signal', data: { kind: 'offer', sdp: '' } },
  { t: 'signal', data: { kind: 'ice', candidate: 'candidate:1', sdpMid: '0', sdpMLineIndex: 0 } },
  { t: 'report', score: [3, 7], route: 'relay', rttMs: 8, phase: 'toss', hits: 9, toServe: 1, doubted: 2 },
  { t: 'report', score: [0, 0], route: null, rttMs: null, phase: 'connecting' },
  { t: 'pause', tick: 0 },
  { t: 'leave', unfit: true },
  { t: 'result', winner: 1, score: [14, 16], hits: 240, doubted: 1 },
])('the server reads %j', (message) => {
  expect(fromPage(message)).toEqual(message);
});

it.each([
  ['no country', { t: 'hello', v: 29, guest: true, country: 'ro' }, { t: 'hello', v: 29, guest: true }],
  ['no region', { t: 'quick', region: '../etc' }, { t: 'quick', region: null }],
  [
    'a slow line',
    { t: 'report', score: [0, 0], route: 'pigeon', rttMs: 25_000, phase: 'toss' },
    { t: 'report', score: [0, 0], route: null, rttMs: 10_000, phase: 'toss' },
  ],
])('the server makes do with %s', (_, message, read) => {
  expect(fromPage(message)).toEqual(read);
});

it.each([
  [[]],
  [{ t: 'constructor' }],
  [{ t: 'welcome', iceServers: [] }],
  [{ t: 'hello', guest: true }],
  [{ t: 'resume', token: 'x'.repeat(10_000) }],
  [{ t: 'create', arcade: { wind: 1 } }],
  [{ t: 'signal', data: { kind: 'offer', sdp: 'x'.repeat(20_000) } }],
  [{ t: 'signal', data: { kind: 'format', disk: 'c' } }],
  [{ t: 'report', score: [1, 2, 3], phase: 'rally' }],
  [{ t: 'result', winner: 2, score: [11, 0], hits: 0 }],
  [{ t: 'result', winner: 0, score: [11, -1], hits: 0 }],
  [{ t: 'result', winner: 0, score: [11, 0], hits: 100_001 }],
])('the server ignores %j', (message) => {
  expect(fromPage(message)).toBeNull();
});

it('a page gives its browser only ICE servers that the browser takes', () => {
  const iceServers = [
    { urls: 'stun:a.example' },
    { urls: '' },
    { urls: [] },
    { urls: 'https://a.example' },
    { urls: 'turn:a.example' },
    { urls: ['turn:a.example'], username: 'me', credential: 'secret' },
  ];
  expect(fromServer({ t: 'welcome', iceServers })).toEqual({
    t: 'welcome',
    iceServers: [
      { urls: ['stun:a.example'] },
      { urls: ['turn:a.example'], username: 'me', credential: 'secret' },
    ],
    you: null,
  });
});

it('a page reads a match of which only the necessary is told', () => {
  const opponent = { id: 'b', name: 'Ben', country: 'GB', rating: 1200 };
  const paired = { t: 'paired', token: 'secret', code: 'AB2CD3', side: 0, opponent, roll: { net: 1 } };
  expect(fromServer(paired)).toEqual({
    ...paired,
    opponent: { ...opponent, level: 1, resets: 0 },
    roll: { table: 0, net: 1, background: 0, ball: 0, trail: 0 },
    you: null,
    kind: null,
    arcade: null,
    pauses: [2, 2],
    physics: undefined,
    physicsHash: '',
  });
  expect(fromServer({ ...paired, side: undefined })).toBeNull();
  expect(fromServer({ ...paired, opponent: {} })).toBeNull();
});

it('a page reads figures without XP', () => {
  expect(fromServer({ t: 'recorded', rating: 1012, delta: 12 })).toEqual({
    t: 'recorded',
    rating: 1012,
    delta: 12,
    forfeit: false,
    ranked: true,
    xp: null,
  });
});
