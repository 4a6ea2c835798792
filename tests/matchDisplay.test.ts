import type { JSHandle, Page } from 'playwright-core';
import { beforeAll, beforeEach, expect, inject, it } from 'vitest';
import type * as Celebration from '#ui/celebration';
import type { Hud } from '#ui/hud/Hud';
import { launchBrowser, sizes } from './browser';

/** The match display alone, on its gallery page, driven like a match drives it. */
let page: Page;

beforeAll(async () => {
  page = await (await launchBrowser()).newPage(sizes.desktop);
});

beforeEach(async () => {
  await page.setViewportSize(sizes.desktop.viewport);
  await page.goto(`${inject('gallery')}hud.html`);
  await page.waitForSelector('body[data-sheets]', { state: 'attached' });
});

/** What a module of the page exports, to be used there. */
const moduleOf = <Exports>(path: string): Promise<JSHandle<Exports>> =>
  page.evaluateHandle<Exports>(`import('/src/ui/${path}.ts')`);

async function withHud<Result>(act: (hud: Hud) => Result): Promise<Result> {
  const gallery = await moduleOf<{ hud: Hud }>('gallery/hud');
  return (await gallery.getProperty('hud')).evaluate(act);
}

it('keeps a banner that came while the one before was leaving', async () => {
  await withHud((hud) => {
    hud.message('Winner!', '', 0);
    hud.playStarted();
    hud.message('Your serve', 'Tap to toss', 0);
  });
  await page.waitForTimeout(500); // the cut-off leave would be over
  await withHud((hud) => hud.clearMessage('Winner!'));
  expect(await page.getByTestId('banner').textContent()).toBe('Your serve');
  expect(await page.getByTestId('banner').isVisible()).toBe(true);

  await withHud((hud) => hud.playStarted());
  await page.getByTestId('banner').waitFor({ state: 'hidden' });
});

it('lets only another held toast take the place of a held one', async () => {
  const texts = await withHud((hud) => {
    const shown = (): string | null | undefined => hud.root.querySelector('.toast')?.textContent;
    hud.toast('First note', 'away', 5000, true);
    hud.toast('Edge!', 'edge');
    const afterEdge = shown();
    hud.toast('Second note', 'away', 5000, true);
    return [afterEdge, shown()];
  });
  expect(texts).toEqual(['First note', 'Second note']);
});

it('says the score and the calls to who listens', async () => {
  await withHud((hud) => {
    hud.setScore([7, 6]);
    hud.message('Out!', 'Swipe a little slower');
  });
  const spoken = page.locator('.hud > [aria-live]', { has: page.getByTestId('spoken-score') });
  expect(await spoken.textContent()).toBe('7 to 6. Out! – Swipe a little slower');
});

it('touches nothing on the screen but the cell whose points changed', async () => {
  const touched = await withHud((hud) => {
    const observer = new MutationObserver(() => {});
    hud.setScore([7, 5], false);
    observer.observe(hud.root, { attributes: true, childList: true, subtree: true });
    hud.setScore([7, 6]);
    const cell = hud.root.querySelector('[data-testid="score-1"]');
    const records = observer.takeRecords();
    return {
      count: records.length,
      elsewhere: records.filter(({ target }) => {
        const isSpoken = target instanceof Element && target.closest('.unseen');
        return !cell?.contains(target) && !isSpoken;
      }).length,
    };
  });
  expect(touched.count).toBeGreaterThan(0);
  expect(touched.elsewhere).toBe(0);
});

it.each([
  ['desktop', 0.4],
  ['portrait', 1], // it stands clear of the ball
  ['landscape', 1], // it goes away by itself
] as const)('shows high balls through the scoreboard where they fly behind it: %s', async (size, opacity) => {
  await page.setViewportSize(sizes[size].viewport);
  if (size === 'landscape') await withHud((hud) => hud.setLandscapePhone(true));
  const shown = await withHud(async (hud) => {
    hud.setBallInPlay(true);
    const cards = hud.root.querySelector('.cards') ?? hud.root;
    await Promise.all(cards.getAnimations().map(({ finished }) => finished));
    return Number(getComputedStyle(cards).opacity);
  });
  expect(shown).toBe(opacity);
});

it.each([
  ['won', 'no-preference', true],
  ['won', 'reduce', false],
  ['lost', 'no-preference', false],
] as const)('a %s result with motion %s celebrates: %s', async (outcome, reducedMotion, celebrates) => {
  await page.emulateMedia({ reducedMotion });
  const celebration = await moduleOf<typeof Celebration>('celebration');
  const seen = await celebration.evaluate(async ({ watchResultCelebration }, kind) => {
    const menus = document.createElement('div');
    document.getElementById('ui')?.append(menus);
    watchResultCelebration(menus);
    menus.innerHTML = `<div data-testid="result" class="result ${kind}"><div class="res-xp"></div></div>`;
    const nextFrame = (): Promise<unknown> => new Promise(requestAnimationFrame);
    await nextFrame();
    const shards = menus.querySelectorAll('.fx-shard').length;

    // The server's answer comes late.
    const xp = menus.querySelector('.res-xp');
    if (xp) xp.innerHTML = '<div class="xp-line">+120 XP</div><div class="xp-bar"></div>';
    const texts = new Set<string | undefined>();
    const end = performance.now() + 1800;
    while (performance.now() < end) {
      await nextFrame();
      texts.add(xp?.firstElementChild?.textContent ?? undefined);
    }
    return { shards, counted: texts.size > 1, text: [...texts].at(-1), left: menus.childElementCount };
  }, outcome);
  expect(seen).toEqual({ shards: celebrates ? 44 : 0, counted: celebrates, text: '+120 XP', left: 1 });
});
