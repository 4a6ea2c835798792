/**
 * Gives each match of the page an id and a number, and tells how it began, how it ended or that it was left. Practice
 * and Spin Lab are not matches; only the player's first return in them counts.
 */

import type { EventProps } from './EventBatcher';
import { randomHexId } from './roomRef';

interface TrackedMatch {
  id: string;
  index: number; // first match of the page: 1; 0 for one taken up again after a reload
  mode: string;
  kind?: string;
  startedAt: number;
}

interface MatchTelemetryOptions {
  send: (name: string, props: EventProps) => void;
  now?: () => number; // ms, never going back
  newId?: () => string;
}

export class MatchTelemetry {
  private readonly send: MatchTelemetryOptions['send'];
  private readonly now: () => number;
  private readonly newId: () => string;
  private index = 0;
  private current: TrackedMatch | null = null;
  private drill: { mode: string; startedAt: number } | null = null;
  private returned = false;

  constructor({ send, now = () => performance.now(), newId = randomHexId }: MatchTelemetryOptions) {
    this.send = send;
    this.now = now;
    this.newId = newId;
  }

  get active(): boolean {
    return this.current !== null;
  }

  /** With a pending room, the event waits until the room's reference is known. */
  async start(props: EventProps & { mode: string }, room?: Promise<string | null>): Promise<void> {
    this.abandon('quit');
    this.index += 1;
    const match = this.newMatch(this.index, props.mode, props.kind);
    this.current = match;
    const started = { ...props, ...idsOf(match) };
    if (!room) {
      this.send('match_started', started);
      return;
    }
    const ref = await room.catch(() => null);
    this.send('match_started', { ...started, ...(ref && { roomRef: ref }) });
  }

  /** A match that was running before the page was loaded again. */
  resume(mode: string, kind?: string): void {
    this.current = this.newMatch(0, mode, kind);
  }

  untracked(mode: string): void {
    this.abandon('quit');
    this.drill = { mode, startedAt: this.now() };
  }

  /** For an online match that never came to be. */
  clear(): void {
    this.current = null;
  }

  finish(outcome: string, props: EventProps = {}): void {
    const ids = this.current ? idsOf(this.current) : {};
    this.current = null;
    this.send('match_finished', { ...props, ...ids, outcome });
  }

  abandon(reason: string, props: EventProps = {}): void {
    this.drill = null;
    const match = this.current;
    this.current = null;
    if (match) this.send('match_abandoned', { ...props, ...idsOf(match), ...modeOf(match), reason });
  }

  /** The player returned a ball. Only the page's first one is told. */
  firstReturn(): void {
    const { drill, current } = this;
    if (this.returned || (!drill && !current?.index)) return;
    this.returned = true;
    const since = (startedAt: number) => ({ msFromMatchStart: Math.round(this.now() - startedAt) });
    if (drill) this.send('first_return', { mode: drill.mode, ...since(drill.startedAt) });
    else if (current) {
      this.send('first_return', { ...modeOf(current), matchId: current.id, ...since(current.startedAt) });
    }
  }

  private newMatch(index: number, mode: string, kind: unknown): TrackedMatch {
    return {
      id: this.newId(),
      index,
      mode,
      ...(typeof kind === 'string' && { kind }),
      startedAt: this.now(),
    };
  }
}

function idsOf({ id, index }: TrackedMatch): EventProps {
  return index > 0 ? { matchId: id, matchIndex: index } : { matchId: id, resumed: true };
}

function modeOf({ mode, kind }: TrackedMatch): EventProps {
  return kind === undefined ? { mode } : { mode, kind };
}
