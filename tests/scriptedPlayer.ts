/**
 * A player's hand on the real mouse: it sees the ball as the page shows it, moves the paddle into its way and swings.
 *
 * Swings go by the clock. On a busy machine they take fewer mouse moves, but are as fast and as punctual.
 */

import type { Page } from 'playwright-core';

export const playable = { path: '/?debug', viewport: { width: 960, height: 540 } };

/** How the paddle goes through the ball, m/s. */
export interface Swing {
  forward: number;
  right?: number;
}

interface Point {
  x: number;
  y: number;
}

/** What the next ball asks for: a way of the hand on the screen, and for a return when to start on it. */
type Stroke = { from: Point; to: Point } & ({ kind: 'serve' } | { kind: 'return'; startAt: number });

const swingMs = 200;

const wallClockMs = (): number => performance.timeOrigin + performance.now();

export class ScriptedPlayer {
  constructor(private readonly page: Page) {}

  /** Serves and returns. */
  async playUntil(isOver: () => Promise<boolean>, swing: Swing = { forward: 3 }): Promise<void> {
    while (!(await isOver())) {
      const stroke = await this.plan(swing);
      if (!stroke) await this.page.waitForTimeout(15);
      else if (stroke.kind === 'serve') await this.serve(stroke);
      else if (stroke.startAt - wallClockMs() > 20) await this.moveTo(stroke.from);
      else await this.swing(stroke, stroke.startAt);
    }
  }

  private async serve(stroke: Stroke): Promise<void> {
    const { mouse } = this.page;
    await this.moveTo(stroke.from);
    await mouse.down();
    await mouse.up();
    const tossedAt = await this.page.evaluate(() => __brim.state()?.tick ?? 0);
    const outcome = await this.page.waitForFunction((since) => {
      const { tick = Infinity, ball } = __brim.state() ?? {};
      return ball && ball.vel.y < -1 ? 'falls' : tick > since + 240 && 'missed';
    }, tossedAt);
    // A match that stands still takes no toss, and a busy page may see none: then the next plan tosses anew.
    if ((await outcome.jsonValue()) === 'falls') await this.swing(stroke, wallClockMs());
  }

  private async swing({ from, to }: Stroke, startAt: number): Promise<void> {
    for (let share = 0; share < 1; ) {
      share = Math.min(1, Math.max(0, (wallClockMs() - startAt) / swingMs));
      await this.moveTo({ x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share });
    }
  }

  private moveTo({ x, y }: Point): Promise<void> {
    return this.page.mouse.move(x, y);
  }

  private plan({ forward, right = 0 }: Swing): Promise<Stroke | null> {
    const halfS = swingMs / 2000;
    return this.page.evaluate(
      ({ across, along, halfMs }): Stroke | null => {
        const view = __brim.state();
        if (!view) return null;
        const gripHeight = 0.86; // m, of the hand under the pointer
        const through = (x: number, z: number) => ({
          from: __brim.project(x - across, gripHeight, z + along),
          to: __brim.project(x + across, gripHeight, z - along),
        });
        const { phase, phaseTick, rally, time } = view;
        if (phase === 'serveReady' && rally.server === 0 && phaseTick > 60) {
          return { kind: 'serve', ...through(0, 1.5) };
        }
        const isComing = phase === 'rally' && rally.lastHitter === 1;
        const meeting = isComing ? __brim.intercept(1.6) : null;
        if (!meeting) return null;
        const early = 50; // ms: the blade meets the ball in front of its own place
        const startAt = time + meeting.t * 1000 - halfMs - early;
        return { kind: 'return', startAt, ...through(meeting.pos.x, meeting.pos.z) };
      },
      { across: right * halfS, along: forward * halfS, halfMs: halfS * 1000 },
    );
  }
}
