import { Texture } from 'three';
import { beforeEach, expect, it, vi } from 'vitest';
import { loadGfxMemory, saveGfxMemory } from '#device/gfxMemory';
import { graphicsFlags } from '#device/graphicsFlags';
import { memoryStorage } from '#device/memoryStorage';
import type { RoomTargets } from './pbrRoom/detailedRoom';
import { RoomUpgrade } from './RoomUpgrade';
import type { RoomQualityInputs } from './roomQuality';

const page = { hidden: false };

beforeEach(() => {
  page.hidden = false;
  graphicsFlags.roomRevertedThisSession = false;
  vi.stubGlobal('document', page);
  vi.stubGlobal('localStorage', memoryStorage());
});

const usual: RoomQualityInputs = {
  forced: null,
  saveData: false,
  reducedData: false,
  graphics: 'high',
  picked: false,
  rememberedSlow: false,
};
const noTargets: RoomTargets = JSON.parse('{}'); // this room dresses nothing

/** Work that ends when the test says so. */
function makeWork() {
  let end = (_failure?: Error) => {};
  const done = new Promise<void>((resolve, reject) => {
    end = (failure) => (failure ? reject(failure) : resolve());
  });
  return { done, end };
}

/** A room that only notes what is done with it. */
function makeUpgrade(inputs: Partial<RoomQualityInputs> = {}) {
  const log: string[] = [];
  const note = (event: string) => () => void log.push(event);
  const load = makeWork();
  const prepare = makeWork();
  const texture = new Texture();
  const upgrade = new RoomUpgrade(noTargets, { ...usual, ...inputs }, async () => ({
    async loadRoomAssets() {
      await load.done;
      return { env: texture, floorMap: texture, floorNormal: texture, wallMap: texture, wallNormal: texture };
    },
    async prepareRoom() {
      log.push('prepare');
      await prepare.done;
      return {
        apply: note('apply'),
        revert: note('revert'),
        commit: note('commit'),
        rebuild: note('rebuild'),
      };
    },
    disposeRoomAssets: note('dispose'),
  }));
  const draw = (frames: number, ms: number, quiet = true) => {
    for (let i = 0; i < frames; i++) upgrade.frame(quiet, ms / 1000);
  };
  return { upgrade, log, load, prepare, draw };
}

const settled = () => new Promise((resolve) => setTimeout(resolve, 2));

/** Up to the exchange, with frames that take this long. */
async function applied(ms: number, inputs: Partial<RoomQualityInputs> = {}) {
  const made = makeUpgrade(inputs);
  const { load, prepare, draw, upgrade } = made;
  load.end();
  prepare.end();
  draw(1, ms);
  await settled();
  draw(1, ms);
  await settled();
  while (upgrade.state === 'ready') draw(1, ms);
  expect(upgrade.state).toBe('applied');
  return made;
}

it('prepares and exchanges the room between rallies only, and not before it knows the usual frame times', async () => {
  const { upgrade, log, load, prepare, draw } = makeUpgrade();
  draw(5, 10);
  expect(upgrade.state).toBe('loading');
  load.end();
  await settled();
  draw(5, 10, false);
  expect(upgrade.state).toBe('loaded');
  draw(3, 10);
  expect([upgrade.state, log]).toEqual(['preparing', ['prepare']]);
  prepare.end();
  await settled();

  page.hidden = true;
  draw(100, 10);
  page.hidden = false;
  draw(100, 0);
  expect(upgrade.state).toBe('ready');
  draw(50, 10, false);
  expect([upgrade.state, upgrade.settled]).toEqual(['ready', false]);
  draw(1, 10);
  expect([upgrade.state, upgrade.settled, upgrade.final]).toEqual(['applied', true, false]);
});

it('keeps a room that runs well, and forgets that the device was slow', async () => {
  saveGfxMemory({ slowAt: 1 });
  const { upgrade, log, draw } = await applied(12);
  draw(15, 200); // the first frames don't count
  draw(90, 16);
  expect([upgrade.state, upgrade.reason, log.at(-1)]).toEqual(['kept', 'guard-passed', 'commit']);
  expect(upgrade.guard?.beforeMs).toBeCloseTo(12);
  expect(upgrade.guard?.afterMs).toBeCloseTo(16);
  expect(loadGfxMemory().slowAt).toBeNull();
});

it('takes back a room that slows the game down, and remembers it', async () => {
  const { upgrade, log, draw } = await applied(14);
  draw(105, 21);
  expect([upgrade.state, upgrade.reason, log.at(-1)]).toEqual(['reverted', 'slow-frames', 'revert']);
  expect(upgrade.lowCost).toBe(true);
  expect(graphicsFlags.roomRevertedThisSession).toBe(true);
  expect(Date.now() - (loadGfxMemory().slowAt ?? 0)).toBeLessThan(10_000);
});

it('a room that was asked for in the address stays, however slow', async () => {
  const { upgrade, draw } = await applied(14, { forced: 'high' });
  draw(105, 80);
  expect([upgrade.state, upgrade.reason]).toEqual(['kept', 'forced-high']);
  expect(loadGfxMemory().slowAt).toBeNull();
});

it('the plain room stays when the other one fails to load or to get ready', async () => {
  const unloaded = makeUpgrade();
  unloaded.draw(1, 10);
  await settled();
  unloaded.load.end(new Error('offline'));
  await settled();
  expect([unloaded.upgrade.state, unloaded.upgrade.reason]).toEqual(['failed', 'load-failed']);

  const unprepared = makeUpgrade();
  unprepared.load.end();
  unprepared.draw(1, 10);
  await settled();
  unprepared.draw(1, 10);
  unprepared.prepare.end(new Error('shader'));
  await settled();
  expect([unprepared.upgrade.state, unprepared.upgrade.reason]).toEqual(['failed', 'prepare-failed']);
  expect(unprepared.log).toEqual(['prepare', 'dispose']);
});

it('lights the room anew after a lost context, and judges only frames from then on', async () => {
  const { upgrade, log, load, prepare, draw } = makeUpgrade();
  load.end();
  draw(1, 10);
  await settled();
  draw(1, 10);
  upgrade.restore();
  expect(log).toEqual(['prepare']);
  prepare.end();
  await settled();
  expect(log).toEqual(['prepare', 'rebuild']);

  draw(46, 10);
  draw(100, 90);
  upgrade.restore();
  draw(104, 12);
  expect(upgrade.state).toBe('applied');
  draw(1, 12);
  expect(upgrade.state).toBe('kept');
  upgrade.restore();
  expect(log).toEqual(['prepare', 'rebuild', 'apply', 'rebuild', 'commit', 'rebuild']);
});

it('only a slow device and a player who chose so get the cheaper effects', () => {
  const lowCost = (inputs: Partial<RoomQualityInputs>) => makeUpgrade(inputs).upgrade.lowCost;
  expect(lowCost({ rememberedSlow: true })).toBe(true);
  expect(lowCost({ graphics: 'low' })).toBe(true);
  expect(lowCost({ forced: 'low' })).toBe(false);
  expect(lowCost({ saveData: true })).toBe(false);
});
