import { existsSync } from 'node:fs';
import { beforeEach, expect, it, vi } from 'vitest';
import { FakeGraph } from './fakeGraph';
import { type AudioFormat, audioAllowedOnConnection, audioSampleUrl, SampleBank } from './SampleBank';
import { audioSampleIds } from './soundGroups';

const sound = () => new Response(new Uint8Array([50]), { headers: { 'content-type': 'audio/ogg' } });
const page = () => new Response('<p>Not here', { headers: { 'content-type': 'text/html; charset=utf-8' } });

vi.stubGlobal('AudioContext', FakeGraph);
vi.stubGlobal('navigator', {});

let asked: string[];

function site(answer: (address: string) => Response, playable = /ogg/): void {
  asked = [];
  vi.stubGlobal('fetch', async (address: string) => {
    asked.push(address);
    return answer(address);
  });
  vi.stubGlobal('document', {
    createElement: () => ({ canPlayType: (type: string) => (playable.test(type) ? 'probably' : '') }),
  });
}

beforeEach(() => site(sound));

it('decodes what came before the first press as soon as there is a graph', async () => {
  const bank = new SampleBank();
  await bank.load();
  expect(bank.state).toBe('loaded');
  expect(bank.counts).toEqual({ fetched: 36, decoded: 0, failed: 0 });
  bank.attach(new AudioContext());
  await vi.waitFor(() => expect(bank.counts.decoded).toBe(36));
  expect(bank.get('table-2')?.peak).toBeCloseTo(0.5);
});

it('asks a site without sounds only once', async () => {
  site(page);
  const bank = new SampleBank();
  await bank.load();
  await bank.load();
  expect(bank.state).toBe('failed');
  expect(asked).toHaveLength(1);
});

it('goes on without a sound that is missing', async () => {
  site((address) => (address.includes('net-1') ? page() : sound()));
  const bank = new SampleBank();
  await bank.load();
  expect(bank.state).toBe('loaded');
  expect(bank.counts).toEqual({ fetched: 35, decoded: 0, failed: 1 });
});

it('asks for nothing that the device could not play', async () => {
  site(sound, /never/);
  const bank = new SampleBank();
  await bank.load();
  expect(bank.state).toBe('skipped');
  expect(asked).toEqual([]);
});

it('spares players who save data', () => {
  expect(audioAllowedOnConnection(undefined)).toBe(true);
  expect(audioAllowedOnConnection({ effectiveType: '4g', saveData: false })).toBe(true);
  expect(audioAllowedOnConnection({ effectiveType: '4g', saveData: true })).toBe(false);
  expect(audioAllowedOnConnection({ effectiveType: '2g' })).toBe(false);
});

it.each<AudioFormat>(['ogg', 'm4a'])('has every sound as %s, each with its version', (format) => {
  for (const id of audioSampleIds) {
    const [path, version] = audioSampleUrl(id, format).split('?v=');
    expect(existsSync(`public${path}`), path).toBe(true);
    expect(version).toMatch(/^[0-9a-f]{8}$/);
  }
});
