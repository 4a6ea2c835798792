import type { Page } from 'playwright-core';
import { ScriptedPlayer } from './scriptedPlayer';

/** Side 0 plays. Side 1 keeps out of the ball's way: even a still paddle would send it back, rally without end. */
export async function playMatch(pages: readonly Page[], isOver: () => Promise<boolean>): Promise<void> {
  await Promise.all(pages.map((page) => page.waitForFunction(() => __brim.state() !== null)));
  const sides = await Promise.all(pages.map((page) => page.evaluate(() => __brim.side())));
  const guest = pages[sides.indexOf(1)];
  let ended = false;
  const hasEnded = async (): Promise<boolean> => {
    ended ||= await isOver();
    return ended;
  };
  const dropBalls = async (): Promise<void> => {
    await guest.mouse.move(60, 400);
    while (!(await hasEnded())) {
      const isToServe = await guest.evaluate(() => {
        const match = __brim.state();
        return match?.phase === 'serveReady' && match.rally.server === 1;
      });
      if (isToServe) await guest.mouse.click(60, 400);
      await guest.waitForTimeout(100);
    }
  };
  await Promise.all([new ScriptedPlayer(pages[sides.indexOf(0)]).playUntil(hasEnded), dropBalls()]);
}
