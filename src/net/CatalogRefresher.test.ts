/*
 * Drives a refresher against a fake server that holds each request until the test answers it, so a
 * match can begin between question and answer. Each test starts from the built-in catalogue, empty
 * storage and no match running. Results are read from the installed catalogue, the calls of the
 * change listener, what storage holds and the requests sent.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { builtInCatalogue } from '#core/catalogue/builtInCatalogue';
import { catalogueHash } from '#core/catalogue/catalogueHash';
import { getCatalogue, installCatalogue } from '#core/catalogue/currentCatalogue';
import { memoryStorage } from '#device/memoryStorage';
import { CatalogRefresher, onCatalogChange } from './CatalogRefresher';
import { slowServer } from './slowServer';
import { loadCachedCatalog } from './storedCatalogue';

/** A catalogue that differs from all others by its number of looks. */
function publish(version: number) {
  // Version 1 drops the last look, version 2 the last two. It must be at least 1, since `slice(0,
  // -0)` would leave no items.
  const items = builtInCatalogue.items.slice(0, -version);
  const sets = builtInCatalogue.sets;
  return { version, hash: catalogueHash(items, sets), items, sets };
}

const route = 'GET /api/catalog';
const inMatch = vi.fn(() => false);
const announced = vi.fn();
let server = slowServer();
let refresher = new CatalogRefresher(inMatch, server.send);
let unsubscribe = () => {};

beforeEach(() => {
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('location', new URL('https://game.example/'));
  installCatalogue(builtInCatalogue);
  inMatch.mockReturnValue(false);
  announced.mockClear();
  unsubscribe = onCatalogChange(announced);
  server = slowServer();
  refresher = new CatalogRefresher(inMatch, server.send);
});
afterEach(() => {
  unsubscribe();
  vi.unstubAllGlobals();
});

async function answer(reply: Parameters<typeof server.answer>[1]): Promise<void> {
  // The question has to go out before the server can answer it. If one is already running,
  // `refresh` returns that same promise and sends nothing new.
  const done = refresher.refresh();
  server.answer(route, reply);
  await done;
}

it('asks once, and the new looks are there at the next visit too', async () => {
  refresher.checkHash('0000000000000000');
  expect(server.sent).toHaveLength(0);
  refresher.start();
  refresher.start();
  refresher.checkHash('0000000000000000');
  await answer({ body: publish(1) });
  expect(server.sent.map(({ init }) => init.headers)).toEqual([
    { 'if-none-match': `"${builtInCatalogue.hash}"` },
  ]);
  expect([getCatalogue().version, announced.mock.calls.length]).toEqual([1, 1]);

  // Puts the built-in looks back as a new visit would find them, so version 1 can only come from
  // storage.
  installCatalogue(builtInCatalogue);
  loadCachedCatalog();
  expect(getCatalogue().version).toBe(1);
});

it.each([
  ['the same catalogue', { body: builtInCatalogue }],
  ['no news', { status: 304 }],
  ['an error that looks like a catalogue', { status: 500, body: publish(1) }],
  ['a page of HTML', { body: '<!doctype html>' }],
  ['a catalogue that breaks the rules', { body: { ...publish(1), items: [{}] } }],
])('%s changes nothing', async (_, reply) => {
  await answer(reply);
  expect([getCatalogue().version, announced.mock.calls.length, localStorage.length]).toEqual([0, 0, 0]);
});

it('looks never change during a match', async () => {
  const asked = refresher.refresh();
  inMatch.mockReturnValue(true);
  server.answer(route, { body: publish(1) });
  await asked;
  await refresher.refresh();
  expect([getCatalogue().version, localStorage.length, server.sent.length]).toEqual([0, 0, 1]);

  inMatch.mockReturnValue(false);
  // The kept answer is applied before the waiting question goes out, so the second request already
  // names the new hash.
  refresher.idle();
  expect([getCatalogue().version, server.sent.length]).toEqual([1, 2]);
  expect(server.sent[1].init.headers).toEqual({ 'if-none-match': `"${publish(1).hash}"` });
});

it.each(['{', '{"hash":"x"}'])('a kept text %s leaves the built-in looks', (text) => {
  localStorage.setItem('brimvale.catalog', text);
  loadCachedCatalog();
  expect(getCatalogue()).toBe(builtInCatalogue);
});
