import { EventEmitter, once } from 'node:events';
import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import type { PeerLink } from '#net/PeerLink';
import type { PeerSignal } from '#wire/signalling';
import { launchBrowser } from './browser';

/** What a page of this run holds: one end of a link, and the numbers that came over it. */
declare global {
  var link: PeerLink;
  var heard: number[];
}

interface PairOptions {
  conditions?: string; // as in the link's constructor
  hold?: (signal: PeerSignal) => Promise<unknown> | undefined; // keeps it and all that follow to the same page
}

/** Two bare pages that hand each other their signals in order. Page 0 makes the offers. */
async function openPair({ conditions = 'null', hold }: PairOptions = {}) {
  const pages: Page[] = [];
  const errors: Error[] = [];
  for (const side of [0, 1]) {
    const context = await (await launchBrowser()).newContext();
    const page = await context.newPage();
    page.on('pageerror', (error) => errors.push(error));
    let line: Promise<unknown> = Promise.resolve();
    await page.exposeFunction('signal', (signal: PeerSignal) => {
      line = line
        .then(() => hold?.(signal))
        .then(() => pages[1 - side].evaluate((data) => link.handleSignal(data), signal));
    });
    await page.goto(new URL('/privacy.html', inject('gallery')).href);
    // As text, or the test runner would put its own import() there.
    await page.evaluate(`import('/src/net/PeerLink.ts').then(({ PeerLink }) => {
      globalThis.heard = [];
      globalThis.link = new PeerLink([], ${side === 0}, signal, ${conditions});
      link.onPacket = (packet) => heard.push(new Uint16Array(packet)[0]);
    })`);
    pages.push(page);
  }
  return {
    pages,
    bothUp: () => Promise.all(pages.map((page) => page.waitForFunction(() => link.isUp))),
    async finish() {
      await Promise.all(pages.map((page) => page.evaluate(() => link.close())));
      await Promise.all(pages.map((page) => page.context().close()));
      expect(errors).toEqual([]);
    },
  };
}

it('two pages pass packets both ways, and again after a restart', async () => {
  const { pages, bothUp, finish } = await openPair();
  const [host, guest] = pages;
  await guest.evaluate(() => link.handleSignal({ kind: 'offer', sdp: 'nonsense' }));
  await host.evaluate(() => link.start());
  for (const round of [1, 2]) {
    await bothUp();
    for (const page of pages) {
      await page.evaluate((n) => {
        link.send(new Uint16Array([n]).buffer, true);
        link.send(new Uint16Array([n + 10]).buffer, false);
      }, round);
    }
    for (const page of pages) {
      await page.waitForFunction((n) => heard.includes(n) && heard.includes(n + 10), round);
      await page.waitForFunction(() => link.route !== null && link.iceRttMs !== null);
    }
    await host.evaluate(() => link.handleSignal({ kind: 'answer', sdp: 'nonsense' }));
    expect(await host.evaluate(() => link.isUp)).toBe(true);
    if (round === 1) await host.evaluate(() => link.handleSignal({ kind: 'restart' }));
  }
  await host.evaluate(() => link.halt());
  await guest.waitForFunction(() => !link.isUp);
  await finish();
});

it('an answer that crosses the next offer does not keep the players apart', async () => {
  const seen = new EventEmitter();
  const firstAnswer = once(seen, 'answer');
  const secondOffer = once(seen, 'offer 2');
  let offers = 0;
  const { pages, bothUp, finish } = await openPair({
    hold({ kind }) {
      seen.emit(kind === 'offer' ? `offer ${++offers}` : kind);
      return kind === 'answer' ? secondOffer : undefined;
    },
  });
  const [host] = pages;
  await host.evaluate(() => link.start());
  await firstAnswer;
  await host.evaluate(() => link.start());
  await bothUp();
  await finish();
});

it('a bad line loses and shuffles only what may be lost, even when the sender hangs up', async () => {
  const { pages, bothUp, finish } = await openPair({
    conditions: '{ delayMs: 20, jitterMs: 40, loss: 0.5 }',
  });
  const [host, guest] = pages;
  await host.evaluate(() => link.start());
  await bothUp();
  await host.evaluate(() => {
    for (let n = 0; n < 200; n++) {
      link.send(new Uint16Array([n]).buffer, true);
      link.send(new Uint16Array([n + 1000]).buffer, false);
    }
    link.close();
  });
  await guest.waitForFunction(() => heard.includes(199));
  const heard = await guest.evaluate(() => globalThis.heard);
  expect(heard.filter((n) => n < 1000)).toEqual(Array.from({ length: 200 }, (_, n) => n));
  const fast = heard.filter((n) => n >= 1000);
  expect(fast.length).toBeGreaterThan(50);
  expect(fast.length).toBeLessThan(150);
  await finish();
});
