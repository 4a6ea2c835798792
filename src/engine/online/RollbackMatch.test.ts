import { expect, it } from 'vitest';
import { decodePacket } from './packets';
import { physicsOf, TwoDevices } from './TwoDevices';

it('foresees the strokes of the opponent again after one that never came', () => {
  const two = new TwoDevices({ rttMs: 120, jitterMs: 0, loss: 0 }, 1, physicsOf('ranked'));
  const [host] = two.devices;
  const wrong = (): number => host.stats?.mispredictions ?? 0;
  const foreseen = (): number => host.stats?.predictedHits ?? 0;
  two.spoil = (buf) => {
    const packet = decodePacket(buf);
    const isReturn = packet?.type === 'hit' && packet.side === 1;
    return isReturn && wrong() === 0 ? new ArrayBuffer(0) : buf;
  };
  two.connect();
  expect(two.run(60_000, () => wrong() > 0)).toBe(true);
  const before = foreseen();
  expect(two.run(60_000, () => foreseen() > before)).toBe(true);
});
