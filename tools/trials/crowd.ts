/**
 * Guests who all play at once, as far as the server can tell: every pair is in a match, and every page reports it each
 * five seconds, as the game's own pages do.
 */

import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import { signallingVersion } from '#wire/signalling';
import type { GameServer } from './GameServer';

const atOnce = 100; // that connect
const reportGapMs = 5000;

interface CrowdFigures {
  matches: number;
  slowestMs: number; // for a newcomer to be welcomed
}

const hello = JSON.stringify({ t: 'hello', v: signallingVersion, guest: true });
const report = JSON.stringify({
  t: 'report',
  score: [3, 4],
  route: 'host',
  rttMs: 40,
  phase: 'rally',
  hits: 60,
});

class Guest {
  isHeld = true;
  isPlaying = false;
  private readonly socket: WebSocket;

  constructor(server: GameServer, index: number) {
    const from = `10.1.${index >> 8}.${index & 255}`;
    this.socket = new WebSocket(`${server.address.replace('http', 'ws')}/ws`, {
      headers: { 'x-forwarded-for': from },
      perMessageDeflate: false,
    });
    this.socket.on('error', () => undefined); // it closes
    this.socket.on('close', () => {
      this.isHeld = false;
    });
  }

  /** Gives how long it took, ms. */
  async arrive(): Promise<number> {
    const begun = performance.now();
    await once(this.socket, 'open');
    this.socket.send(hello);
    await once(this.socket, 'message');
    return performance.now() - begun;
  }

  play(): void {
    this.socket.on('message', (data) => {
      this.isPlaying ||= String(data).startsWith('{"t":"paired"');
    });
    this.socket.send('{"t":"quick","region":null}');
  }

  report(): void {
    if (this.isHeld) this.socket.send(report);
  }

  leave(): void {
    this.socket.terminate();
  }
}

/** Opens as many as the machine and the server bear, and keeps them for a while. */
export async function holdCrowd(server: GameServer, sockets: number, seconds: number): Promise<CrowdFigures> {
  const guests: Guest[] = [];
  while (guests.length < sockets) {
    const group = Array.from({ length: atOnce }, (_, index) => new Guest(server, guests.length + index));
    const arrivals = await Promise.allSettled(group.map((guest) => guest.arrive().then(() => guest.play())));
    if (arrivals.some(({ status }) => status === 'rejected')) {
      for (const guest of group) guest.leave();
      break;
    }
    guests.push(...group);
  }

  const reports = guests.map((guest, index) =>
    setTimeout(
      () => {
        guest.report();
        reports[index] = setInterval(() => guest.report(), reportGapMs);
      },
      (reportGapMs * index) / sockets,
    ),
  );
  await wait(reportGapMs);
  const begun = performance.now();
  let slowestMs = 0;
  while (performance.now() - begun < seconds * 1000) {
    const newcomer = new Guest(server, sockets);
    slowestMs = Math.max(slowestMs, await newcomer.arrive());
    newcomer.leave();
    await wait(100);
  }
  const figures: CrowdFigures = {
    matches: guests.filter((guest) => guest.isHeld && guest.isPlaying).length / 2,
    slowestMs,
  };
  for (const timer of reports) clearInterval(timer);
  for (const guest of guests) guest.leave();
  return figures;
}
