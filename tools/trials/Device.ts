import { type BrowserServer, chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../tests/findBrowser.mjs';

let players = 0;

/** A new player's page, in a browser of its own. */
export class Device {
  private constructor(
    readonly page: Page,
    private readonly browser: BrowserServer,
  ) {}

  /** `query` goes into the page's address. */
  static async open(address: string, query = ''): Promise<Device> {
    players += 1;
    const reply = await fetch(`${address}/api/auth/register`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ username: `player_${players}`, password: 'correct horse', country: 'GB' }),
    });
    const { token }: { token: string } = await reply.json();
    const localStorage = [{ name: 'brimvale.auth.v1', value: JSON.stringify({ token }) }];

    const browser = await chromium.launchServer({
      executablePath: findBrowser(),
      chromiumSandbox: process.getuid?.() !== 0,
    });
    const page = await (await chromium.connect(browser.wsEndpoint())).newPage({
      viewport: { width: 960, height: 540 },
      deviceScaleFactor: 0.25, // drawn in software
      storageState: { cookies: [], origins: [{ origin: address, localStorage }] },
    });
    page.setDefaultTimeout(120_000);
    await page.addInitScript('globalThis.__name = (named) => named'); // tsx calls it in whatever goes to the page
    await page.goto(`${address}/?debug&gfx=low${query}`);
    return new Device(page, browser);
  }

  /** Nothing goes on any more, as when a laptop is closed. */
  sleep(): void {
    this.signal('SIGSTOP');
  }

  wake(): void {
    this.signal('SIGCONT');
  }

  async close(): Promise<void> {
    this.wake();
    await this.browser.close();
  }

  private signal(name: 'SIGSTOP' | 'SIGCONT'): void {
    const { pid } = this.browser.process();
    if (pid) process.kill(-pid, name); // and all processes that it started
  }
}
