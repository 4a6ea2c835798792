import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LinkKeeper } from './LinkKeeper';

class Channel {
  readyState = 'connecting';
  onopen = () => {};
  onclose = () => {};
}

/** A browser's connection that stands or falls when the test says so. */
class Connection {
  static last: Connection;
  readonly channels: Channel[] = [];
  constructor() {
    Connection.last = this;
  }
  createDataChannel(): Channel {
    const channel = new Channel();
    this.channels.push(channel);
    return channel;
  }
  async setLocalDescription(): Promise<void> {}
  close(): void {}
  opens(): void {
    for (const channel of this.channels) channel.readyState = 'open';
    for (const channel of this.channels) channel.onopen();
  }
  breaks(): void {
    this.channels[0].onclose();
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('RTCPeerConnection', Connection);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('gives each further try more time, as a slow line needs it, and begins anew once the link stood', () => {
  const tries: number[] = [];
  let lostAt = 0;
  const hooks = {
    signal: () => {},
    packet: () => {},
    failed: () => {},
    up: (isUp: boolean) => {
      if (!isUp) link.keepRestarting();
    },
  };
  const link = new LinkKeeper([], 0, hooks, null);
  link.begin(false);
  link.startedPlay();
  for (const _ of [1, 2]) {
    Connection.last.opens();
    Connection.last.breaks();
    lostAt = Date.now();
    let attempt = Connection.last;
    while (Date.now() < lostAt + 36_000) {
      vi.advanceTimersByTime(500);
      if (Connection.last !== attempt) tries.push((Date.now() - lostAt) / 1000);
      attempt = Connection.last;
    }
  }
  const expected = [2.5, 7.5, 15, 25, 35];
  expect(tries).toEqual([...expected, ...expected]);
  link.close();
});
