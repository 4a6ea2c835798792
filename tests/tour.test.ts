import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { citiesOfRegion, stageId, tourRounds } from '#core/tour/tourProgression';
import { type Database, openDatabase } from '../server/database/openDatabase';
import { openGame } from './browser';
import { type Site, startSite } from './site';

const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-tour-'));
let database: Database;
let site: Site;

/** On this site matches of a few seconds count. */
beforeAll(async () => {
  database = await openDatabase(join(dataDir, 'kestrova.db'), console.error);
  const config = JSON.stringify({ xp: { minMatchMs: 0 } });
  await database.db.insertInto('settingsVersions').values({ version: 1, config, createdAt: 0 }).execute();
  site = await startSite({ DATA_DIR: dataDir });
});

afterAll(async () => {
  await site.stop();
  await database.close();
  rmSync(dataDir, { recursive: true, force: true });
});

const press = (page: Page, testId: string): Promise<void> => page.getByTestId(testId).click();
const textOf = (page: Page, testId: string): Promise<string> => page.getByTestId(testId).innerText();

/**
 * At match point the player clips the corner of the table, and again should the opponent reach even that ball. Tells
 * whether the player served.
 */
async function winLastPoint(page: Page): Promise<boolean> {
  await page.mouse.move(60, 400); // out of the way of what comes back
  const isOver = (): Promise<boolean> => page.getByTestId('result').isVisible();
  let isOwnServe = false;
  while (!(await isOver())) {
    isOwnServe = await page.evaluate((before) => {
      const match = __brim.state();
      if (match?.phase !== 'serveReady') return before;
      __brim.setScore([10, 0]);
      __brim.shot('corner');
      return match.rally.server === 0;
    }, isOwnServe);
    await page.waitForTimeout(100);
  }
  return isOwnServe;
}

async function openTour(page: Page): Promise<void> {
  await press(page, 'menu-single');
  await press(page, 'single-tour');
}

/** Whether the match is paused below the boss's card, and after a tap on it. In one go: the card also leaves by itself. */
const meetBoss = (page: Page): Promise<(boolean | null)[]> =>
  page.evaluate(() => {
    document.querySelector<HTMLElement>('[data-testid="tour-play"]')?.click();
    const below = __brim.paused();
    const card = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    card?.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    return [below, __brim.paused()];
  });

const accountOf = (username: string): Promise<{ id: string }> =>
  database.db.selectFrom('accounts').select('id').where('username', '=', username).executeTakeFirstOrThrow();

/** On another device. */
async function winElsewhere(username: string, ...stages: string[]): Promise<void> {
  const { id } = await accountOf(username);
  const won = { accountId: id, best: 1, wins: 1, paidStars: 1, paidBoss: 0 } as const;
  const rows = stages.map((stageId) => ({ ...won, stageId }));
  await database.db.insertInto('tourStages').values(rows).execute();
}

/** From the sign-up to New York. */
async function arrive(page: Page, name: string): Promise<void> {
  await press(page, 'consent-necessary');
  await openTour(page);
  await press(page, 'auth-toggle');
  await page.getByTestId('auth-username').fill(name);
  await page.getByTestId('auth-password').fill('correct horse');
  await press(page, 'auth-submit');
  await press(page, 'country-RO');
  await press(page, 'tour-city-new-york');
}

it('a new player wins stars out of reach of the server, earns a paddle, and is led only to who is open', async () => {
  const { page, finish } = await openGame({ path: `${site.address}/?debug` });
  await arrive(page, 'Tourist');
  await press(page, 'tour-play-new-york-r1');
  await press(page, 'tour-play');

  await page.context().setOffline(true);
  await winLastPoint(page);
  await expect.poll(() => textOf(page, 'tour-result-note')).toContain('kept on this device');
  const heard = page.waitForResponse(/\/api\/me\/results$/);
  await page.context().setOffline(false);
  expect(await (await heard).json()).toMatchObject({ tour: { opponent: 'new-york-r1', stars: 2 } });
  await expect.poll(() => textOf(page, 'tour-result-note')).toContain('your account has this match');

  const left = ['new-york-r1', 'new-york-r3', 'new-york-boss'];
  const stages = citiesOfRegion('americas').flatMap(({ id }) =>
    tourRounds.map((round) => stageId(id, round)),
  );
  await winElsewhere('Tourist', ...stages.filter((stage) => !left.includes(stage)));
  await page.reload();
  await openTour(page);
  await expect.poll(() => textOf(page, 'tour-total-stars')).toContain('19/360');

  await press(page, 'tour-continue');
  await press(page, 'tour-play');
  const isOwnServe = await winLastPoint(page);
  const firstServes = await page.getByTestId('tour-challenge').textContent();
  expect(firstServes).toContain(isOwnServe ? '1/3' : '0/3');

  await press(page, 'result-primary'); // on to the boss
  await page.getByTestId('tour-play').waitFor();
  expect(await meetBoss(page)).toEqual([true, false]);
  await winLastPoint(page);
  await press(page, 'tour-reward-equip');
  await expect.poll(() => textOf(page, 'tour-reward-status')).toBe('Equipped!');
  await press(page, 'tour-reward-later');
  await press(page, 'result-primary'); // the region is won, with too few stars for the next one
  expect(await textOf(page, 'tour-prematch')).toMatch(/New York\s+Round 1/i);
  await press(page, 'tour-prematch-back');
  await press(page, 'tour-city-back');
  expect(await textOf(page, 'tour-total-stars')).toContain('23/360');
  expect(await textOf(page, 'tour-continue')).toContain('New York Round 1');
  expect(await page.evaluate('__brimLooks.shown().sides[0].paddle')).toBe('paddle-tour-new-york');
  await finish();
});

it('a result tells what the match brought, however often the game looks for unsent ones meanwhile', async () => {
  const { page, finish } = await openGame({ path: `${site.address}/?debug` });
  await arrive(page, 'Eager');
  await press(page, 'tour-play-new-york-r1');
  await press(page, 'tour-play');
  await page.evaluate(() => void setInterval(() => dispatchEvent(new Event('online')), 50));
  await winLastPoint(page);
  await page.getByTestId('xp-line').waitFor();

  await press(page, 'result-primary'); // on to the next opponent
  expect(await textOf(page, 'tour-prematch')).toContain('Round 2');
  await press(page, 'tour-play');
  await page.keyboard.press('p');
  await winElsewhere('Eager', 'new-york-r2', 'new-york-r3');
  await press(page, 'quit');
  await expect.poll(() => textOf(page, 'tour-total-stars')).toContain('4/360');

  await press(page, 'tour-continue'); // to the boss
  await page.getByTestId('tour-play').waitFor();
  await page.evaluate(() => Object.defineProperty(document, 'hidden', { value: true }));
  expect(await meetBoss(page)).toEqual([true, true]); // nobody would see it begin
  await press(page, 'quit');
  expect(await page.getByTestId('tour-challenge').getAttribute('hidden')).toBe(''); // or other matches had it too
  await finish();
});

it('who was signed out elsewhere in mid-match signs in again, and has the stars', async () => {
  const { page, finish } = await openGame({ path: `${site.address}/?debug` });
  await arrive(page, 'Elsewhere');
  await press(page, 'tour-play-new-york-r1');
  await press(page, 'tour-play');
  const { id } = await accountOf('Elsewhere');
  await database.db.deleteFrom('sessions').where('accountId', '=', id).execute();
  await winLastPoint(page);
  await expect.poll(() => textOf(page, 'result-primary')).toBe('Sign in');
  await press(page, 'result-primary');
  await page.getByTestId('auth-username').fill('Elsewhere');
  await page.getByTestId('auth-password').fill('correct horse');
  const heard = page.waitForResponse(/\/api\/me\/results$/);
  await press(page, 'auth-submit');
  expect(await (await heard).json()).toMatchObject({ tour: { opponent: 'new-york-r1', stars: 2 } });
  await expect.poll(() => textOf(page, 'tour-total-stars')).toContain('2/360');
  await finish();
});

it('a device that stores nothing of the tour keeps a match until the network is back', async () => {
  const { page } = await openGame({ path: `${site.address}/?debug` });
  await page.evaluate(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      if (key.includes('.tour.')) throw new DOMException('It is full', 'QuotaExceededError');
      setItem.call(this, key, value);
    };
  });
  await arrive(page, 'Crowded');
  await press(page, 'tour-play-new-york-r1');
  await press(page, 'tour-play');
  await page.context().setOffline(true);
  await winLastPoint(page);
  await expect.poll(() => textOf(page, 'tour-result-note')).toContain('leave the game open');
  await press(page, 'result-menu');
  const heard = page.waitForResponse(/\/api\/me\/results$/);
  await page.context().setOffline(false);
  expect(await (await heard).json()).toMatchObject({ tour: { opponent: 'new-york-r1', stars: 2 } });
  await page.close(); // it has told the operators of its trouble
});
