import { once } from 'node:events';
import type { BrowserContextOptions, Page, WebSocketRoute } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import {
  type ClientMessage,
  parseServerMessage,
  type ServerMessage,
  signallingVersion,
} from '#wire/signalling';
import { openGame } from './browser';
import { playMatch } from './playMatch';
import { playable } from './scriptedPlayer';
import { type Site, startSite } from './site';

let site: Site; // of its own: on the one that all runs share, others look for opponents too

beforeAll(async () => {
  site = await startSite();
});
afterAll(() => site.stop());

async function signUp(username: string): Promise<string> {
  const reply = await fetch(new URL('/api/auth/register', site.address), {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ username, password: 'correct horse', country: 'GB' }),
  });
  const { token }: { token: string } = await reply.json();
  return token;
}

/** As a browser remembers who is signed in. */
function storageOf(token: string): BrowserContextOptions['storageState'] {
  const localStorage = [{ name: 'brimvale.auth.v1', value: JSON.stringify({ token }) }];
  return { cookies: [], origins: [{ origin: new URL(site.address).origin, localStorage }] };
}

/** A player without a page, who looks for a ranked match or has another `wish`. */
class Caller {
  private readonly heard: ServerMessage[] = [];
  private readonly socket = new WebSocket(new URL('/ws', site.address.replace('http', 'ws')));

  constructor(token: string, wish: ClientMessage = { t: 'quick', region: null }) {
    this.socket.on('open', () => this.say({ t: 'hello', v: signallingVersion, token }));
    this.socket.on('message', (data) => {
      const message = parseServerMessage(String(data));
      if (message) this.heard.push(message);
      if (message?.t === 'welcome') this.say(wish);
    });
  }

  say(message: ClientMessage): void {
    this.socket.send(JSON.stringify(message));
  }

  hear<T extends ServerMessage['t']>(t: T): Promise<Extract<ServerMessage, { t: T }>> {
    const isWanted = (message: ServerMessage): message is Extract<ServerMessage, { t: T }> => message.t === t;
    return vi.waitUntil(() => this.heard.find(isWanted), { timeout: 10_000 });
  }

  async hangUp(): Promise<void> {
    this.socket.close();
    await once(this.socket, 'close');
  }
}

async function reload(page: Page): Promise<void> {
  await page.reload();
  await isBack(page);
}

async function isBack(page: Page): Promise<void> {
  await page.waitForFunction(() => '__brim' in window); // the game loads after its page
  await page.waitForFunction(() => (__brim.score()?.points ?? [0, 0]).some((points) => points > 1));
}

/** Another tab in front, as a browser without a window hides none. */
async function setHidden(page: Page, isHidden: boolean): Promise<void> {
  await page.evaluate((value) => {
    Object.defineProperty(document, 'hidden', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, isHidden);
}

it('a friend follows the link, and both play to the end, over a poor line and reloads', async () => {
  const poorLine = `${site.address}/?debug&lag=40&jitter=15&loss=0.05`;
  const storageState = storageOf(await signUp('Anna_1'));
  const host = await openGame({ ...playable, path: poorLine, storageState });
  const left = host.page;
  const create = async (): Promise<string> => {
    for (const button of ['menu-multi', 'lobby-friend', 'online-create'])
      await left.getByTestId(button).click();
    return left.getByTestId('room-code').innerText();
  };
  const code = await create();
  await left.reload(); // as a phone does while its player sends the link
  expect(await create()).toBe(code);
  await setHidden(left, true);
  const chat = new Caller(await signUp('Ben_1'), { t: 'join', code });
  await left.waitForFunction(() => document.title === 'Your friend is here!');
  await setHidden(left, false);
  await left.getByText('Opponent found').waitFor();
  expect(await left.title()).toBe('Kestrova');
  await chat.hangUp(); // and the friend goes on from the chat's browser to the real one
  const friend = await openGame({ ...playable, path: `${poorLine}&join=${code}` });
  let right = friend.page;
  await right.getByTestId('invite-signin').click();
  await right.getByTestId('auth-username').fill('Ben_1');
  await right.getByTestId('auth-password').fill('correct horse');
  await right.getByTestId('auth-submit').click();

  await playMatch([left, right], () =>
    left.evaluate(() => (__brim.score()?.points ?? [0, 0]).some((points) => points > 1)),
  );
  expect(await right.evaluate(() => __brim.arcade())).toBeNull(); // nobody has asked for it
  await left.mouse.click(480, 270);
  await left.waitForFunction(() => document.pointerLockElement !== null);
  await left.evaluate(() => {
    document.hasFocus = () => false; // another window takes the mouse
    document.exitPointerLock();
  });
  await left.getByText('Online matches keep running.').waitFor(); // and spends no pause
  await right.close();
  right = await friend.page.context().newPage(); // people open the link again rather than the game
  await right.goto(`${poorLine}&join=${code}&gfx=low`);
  await right.getByTestId('online-join').click();
  await isBack(right);
  const pages = [left, right];
  await Promise.all(pages.map(reload)); // now only the pages know the score

  await playMatch(pages, () => left.getByTestId('result').isVisible());
  await right.getByTestId('result').waitFor();
  const scores = await Promise.all(pages.map((page) => page.locator('.final-score').innerText()));
  expect(scores[0].split(' – ')).toEqual(scores[1].split(' – ').reverse());
  for (const page of pages) await page.getByTestId('xp-line').waitFor(); // the server has written it down

  await right.getByText('Play your friend again').click();
  await left.getByText('Your friend wants to play again').click();
  for (const page of pages) await page.waitForFunction(() => __brim.score()?.points.join() === '0,0');
  await Promise.all([host.finish(), friend.finish()]);
}, 300_000);

it('counts a match once for a player whose page opens after its end, and whose menu is the usual one', async () => {
  const tokens = [await signUp('Carl_1'), await signUp('Dora_1')];
  const players = tokens.map((token) => new Caller(token));
  const pairings = await Promise.all(players.map((player) => player.hear('paired')));
  const far = pairings[0].side === 1 ? 0 : 1;
  const paired = pairings[far];
  const score: [number, number] = [0, 1]; // who leads hasn't quit by closing the page
  for (const player of players) {
    player.say({ t: 'report', score, route: null, rttMs: null, phase: 'rally' });
  }
  await players[far].hangUp();
  players[1 - far].say({ t: 'leave' });
  await players[1 - far].hear('recorded');

  const { page, finish } = await openGame({
    path: `${site.address}/?debug`,
    storageState: storageOf(tokens[far]),
  });
  await page.routeWebSocket(/\/ws$/, (line) => {
    const server = line.connectToServer();
    server.onMessage((text) => line.send(String(text).replace('"gained":0', '"gained":45'))); // no short match earns
  });
  let asked = 0;
  await page.route('**/api/store', async (route) => {
    const isLate = ++asked > 1;
    if (isLate) await page.getByTestId('main-menu').waitFor();
    const news = isLate ? { bolts: 777, lastEarn: { at: Date.now() } } : { lastEarn: null };
    const response = await route.fetch();
    await route.fulfill({ json: { ...(await response.json()), ...news } });
  });
  await page.evaluate(
    (record) => sessionStorage.setItem('brimvale.online.v1', record),
    JSON.stringify({ ...paired, me: paired.you }),
  );
  await page.reload();
  await page.getByTestId('rating-line').getByText('(+').waitFor();
  await page.getByTestId('result-menu').click();
  await page.getByTestId('menu-bolts').getByText('777').waitFor();
  await page.waitForFunction(() => __brim.project(0, 0.76, 1).y > __brim.project(0, 0.76, -1).y); // from one's own end
  await page.getByTestId('menu-account').click();
  expect(await page.getByTestId('record-ranked').innerText()).toBe('Ranked 1–0');
  await finish();
});

it('goes on when Escape is pressed on the way back to it after a reload, and a rematch follows it', async () => {
  const { page, finish } = await openGame({
    path: site.address,
    storageState: storageOf(await signUp('Eva_1')),
  });
  await page.getByTestId('menu-multi').click();
  const finn = await signUp('Finn_1');
  const opponent = new Caller(finn);
  await page.getByText('Opponent found').waitFor();
  const lines: WebSocketRoute[] = []; // each with the page at one end and the server at the other
  await page.routeWebSocket(/\/ws$/, (line) => void lines.push(line, line.connectToServer()));
  await page.reload();
  const wayBack = page.getByText('Your match against');
  await wayBack.waitFor();
  await page.keyboard.press('Escape');
  expect(await wayBack.isVisible()).toBe(true);
  expect(await page.getByTestId('lobby-cancel-note').innerText()).toContain('counts as a forfeit');

  // Finn has no paddle: both are told that it was played.
  const { side: winner } = await opponent.hear('paired');
  const score: [number, number] = winner === 0 ? [11, 4] : [4, 11];
  const [toPage, toServer] = lines;
  toPage.send(JSON.stringify({ t: 'forfeit', winner, played: score }));
  toServer.send(JSON.stringify({ t: 'result', winner, score, hits: 30 }));
  opponent.say({ t: 'result', winner, score, hits: 30 });
  await opponent.hear('recorded');
  opponent.say({ t: 'rematch' });
  await page.getByText('Accept rematch').click();
  const { ticket } = await opponent.hear('rematch-ready');
  const again = new Caller(finn, { t: 'rematch-join', ticket });
  await again.hear('paired');
  await Promise.all([opponent.hangUp(), again.hangUp()]);
  await finish();
});
