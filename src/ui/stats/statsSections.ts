/** The wording of the statistics panel: which figures it shows, how they read, and which are good, fair or bad. */

import { clientConfig } from '#clientConfig';
import { pendingTextureJobs, textureDetail } from '#paint/textureUpgrade';
import type { OnlineLink, StatsFrame } from '#ui/StatsPanel';
import type {
  ContextPolicy,
  GraphicsDiagnostics,
  RenderScaleInfo,
  RoomReason,
  RoomUpgradeState,
} from '#view/graphicsDiagnostics';
import { physicsLabels } from '#view/physicsInfo';
import type { NetRates } from './NetRates';

/**
 * A row without a tone is not judged, or its figure is unknown.
 */
type Tone = 'good' | 'ok' | 'bad';

export interface StatsRow {
  readonly label: string;
  readonly value: string;
  readonly tone?: Tone;
  readonly wraps?: boolean; // may take several lines
}

export interface StatsSection {
  readonly title: string;
  readonly rows: readonly StatsRow[];
}

/**
 * What the caller hands in. The texture detail, the count of texture jobs and the cap on the pixel
 * ratio are not in here: graphicsRows reads those itself.
 */
interface Readout {
  readonly frame: StatsFrame;
  readonly graphics: GraphicsDiagnostics;
  readonly versions: { readonly fe: string; readonly be: string };
  readonly frameTimes: Float64Array; // ms, newest frames in any order
  readonly rates: Readonly<NetRates>;
  readonly page: {
    readonly innerWidth: number;
    readonly innerHeight: number;
    readonly devicePixelRatio: number;
    readonly screen: { readonly width: number; readonly height: number };
  };
}

/**
 * The Record type makes the compiler ask for a text as soon as a RoomReason is added; the two
 * tables below work alike.
 */
const roomReasons: Readonly<Record<RoomReason, string>> = {
  default: 'Default (High)',
  'forced-low': 'URL override (Low)',
  'forced-high': 'URL override (High; guard skipped)',
  'chosen-low': 'Chosen in Settings',
  'data-saver': 'Data Saver',
  'reduced-data': 'Reduced-data preference',
  'remembered-slow': 'Remembered: slow frames on a recent visit',
  'load-failed': 'Room download failed',
  'prepare-failed': 'Room preparation failed',
  'slow-frames': 'Reverted: slower frames',
  'guard-passed': 'Frame-rate check passed',
};

const antialiasReasons: Readonly<Record<ContextPolicy['aaReason'], string>> = {
  dpr: 'DPR rule',
  budget: 'off for the pixel budget',
};

const latencyReasons: Readonly<Record<ContextPolicy['latencyReason'], string>> = {
  default: 'default',
  'gpu-class': 'off for this GPU class',
  android: 'off on Android',
  url: 'URL override',
};

/**
 * Keyed by the ICE candidate type. A type that is not listed is shown as it comes, and null
 * becomes a dash, see networkRows.
 */
const routes: ReadonlyMap<string | null, string> = new Map([
  ['host', 'LAN (direct)'],
  ['srflx', 'internet (direct P2P)'],
  ['prflx', 'internet (direct P2P)'],
  ['relay', 'TURN relay'],
]);

/**
 * In these states the panel calls the room detailed. Any other, even 'ready' or 'reverted', reads
 * as simple.
 */
const detailedRoom: readonly RoomUpgradeState[] = ['applied', 'kept'];

/**
 * The order here is the order on the panel and in the copied text. Simulation is left out in the
 * menu, and Network appears when the frame has an online part, whatever its mode.
 */
export function statsSections(readout: Readout): StatsSection[] {
  const { frame, versions } = readout;
  return [
    {
      title: 'Version',
      rows: [row('Game (FE)', versions.fe), row('Server (BE)', versions.be)],
    },
    { title: 'Performance', rows: performanceRows(readout) },
    { title: 'Graphics', rows: graphicsRows(readout) },
    { title: 'Input', rows: inputRows(frame) },
    ...(frame.mode === 'menu' ? [] : [{ title: 'Simulation', rows: simulationRows(frame) }]),
    ...(frame.online ? [{ title: 'Network', rows: networkRows(frame, frame.online, readout.rates) }] : []),
  ];
}

/** For a report: one line a figure, the sections apart. */
export function statsText(sections: readonly StatsSection[]): string {
  // Tones and wrapping are dropped. Joining, rather than ending each section with a blank line,
  // leaves no empty lines at the end.
  return sections
    .map(({ title, rows }) => [title, ...rows.map(({ label, value }) => `${label}: ${value}`)].join('\n'))
    .join('\n\n');
}

function performanceRows({ frame, graphics, frameTimes }: Readout): StatsRow[] {
  const { width, height, pixelRatio } = frame.render;
  // With no frames this is 0 / 0, and the worst below is -Infinity. Neither is finite, so the rows
  // show dashes without a tone.
  const mean = frameTimes.reduce((sum, ms) => sum + ms, 0) / frameTimes.length;
  const worst = Math.max(...frameTimes);
  const canvas = frame.lowLatencyCanvas ? 'low-latency' : 'standard';
  // The mean sets the frame rate, while the tone of 'Frame' comes from the worst one: a single
  // frame of 45 ms among fast ones makes it 'bad'.
  return [
    row('FPS', figure(1000 / mean, 0), atLeast(1000 / mean, 100, 55)),
    row('Frame', `${figure(mean)} ms (worst ${figure(worst)})`, atMost(worst, 20, 40)),
    row('Render', `${width}×${height} @${figure(pixelRatio, 2)}x`),
    row('Canvas', `${canvas} (${latencyReasons[graphics.scale.policy.latencyReason]})`),
  ];
}

/**
 * The 'Before swap' and 'After swap' rows exist when the room has guard times, so the number of
 * rows can change from one call to the next.
 */
function graphicsRows({ frame, graphics, page }: Readout): StatsRow[] {
  const { device, room, scale, counters } = graphics;
  const { width, height } = frame.render;
  const detail = textureDetail();
  const { maxPixelRatio } = clientConfig.visuals;
  // Null means unknown and must be tested first, or it would read as 'off'.
  const antialias = device.antialias === null ? '–' : device.antialias ? 'on' : 'off';
  return [
    wide('Scene CPU', `${figure(graphics.drawCpuMs)} ms (excludes GPU)`),
    wide('GPU', device.gpu),
    row('GPU class', scale.gpuClass),
    wide('Render scale', renderScale(scale), scale.scale < 1 ? 'ok' : undefined),
    wide('Dynamic res', dynamicResolution(scale)),
    wide('Software GPU', softwareGpu(device.software), device.software ? 'bad' : undefined),
    wide('GL vendor', device.vendor),
    wide('WebGL', device.version),
    row('Context', graphics.contextLost ? 'Lost' : 'Active', graphics.contextLost ? 'bad' : undefined),
    row('Context losses', String(graphics.contextLosses)),
    row('Viewport', `${page.innerWidth}×${page.innerHeight} CSS px`),
    row('Screen', `${page.screen.width}×${page.screen.height} CSS px`),
    row('Device DPR', `${figure(page.devicePixelRatio, 2)}x (cap ${figure(maxPixelRatio, 2)}x)`),
    row('Pixels/frame', `${figure((width * height) / 1e6, 2)} million`),
    wide('GPU info', device.unmasked ? 'Device name available' : 'Device name hidden/unavailable'),
    row('Anti-aliasing', `${antialias} (${antialiasReasons[scale.policy.aaReason]})`),
    row('Room', detailedRoom.includes(room.state) ? 'Detailed (High)' : 'Simple (Low)'),
    row('Room status', room.state),
    wide('Room reason', roomReasons[room.reason]),
    ...(room.guard
      ? [
          row('Before swap', `${figure(room.guard.beforeMs)} ms`),
          row('After swap', `${figure(room.guard.afterMs)} ms`),
        ]
      : []),
    wide('Hit effects', graphics.effectsReduced ? 'Reduced by Low mode' : 'Enabled by quality gate'),
    row('Texture policy', graphics.textureLowCost ? 'Reduced (Low room)' : 'Screen-based'),
    wide('Texture target', `Table ${detail.table}px; paddle ${detail.paddle}x`),
    row('Texture jobs', String(pendingTextureJobs())),
    row('Draw calls', String(counters.calls)),
    row('Triangles', counters.triangles.toLocaleString()),
    row('Shaders', String(counters.programs)),
    row('GPU resources', `${counters.textures} tex / ${counters.geometries} geo`),
  ];
}

/**
 * Names what lowered the resolution. The setting counts when it goes below the budget: budget 0.9,
 * base 0.9 and factor 0.85 give '77 % (budget 90 % × auto 85 %)', without a setting.
 */
function renderScale({ scale, budget, base, factor, resolution }: RenderScaleInfo): string {
  const factors = [
    budget < 1 && `budget ${percent(budget)}`,
    base < budget && `setting ${resolution} ${percent(base)}`,
    factor < 1 && `auto ${percent(factor)}`,
  ].filter((part) => part !== false);
  // With no part left the join gives an empty string, which is falsy, so the text falls back to
  // 'full' and the mode.
  return `${percent(scale)} (${factors.join(' × ') || `full, ${resolution}`})`;
}

function dynamicResolution(scale: RenderScaleInfo): string {
  const mean = `${figure(scale.meanMs)} ms`;
  // The step counters are left out when no steps are taken; the mean frame time is told either
  // way.
  if (!scale.dynamic) return `off (${scale.resolution}); ${mean}`;
  const { level, downs, downsUndone, ups, upsUndone, trialing, waiting } = scale;
  const down = `down ${downs} (${downsUndone} undone)`;
  // Undone steps are added to the total here, while the line above prints downs as it is.
  const up = `up ${ups + upsUndone} (${upsUndone} undone)`;
  const state = `${trialing ? ' (trial)' : ''}${waiting ? ' (waits for the room)' : ''}`;
  return `step ${level}; ${down}, ${up}${state}; ${mean}`;
}

function softwareGpu(isSoftware: boolean | null): string {
  // Comes before the truth test, since null would otherwise pass for 'Not indicated by name'.
  if (isSoftware === null) return 'Unknown (name unavailable)';
  return isSoftware ? 'Detected in renderer name' : 'Not indicated by name';
}

function inputRows({ inputLatencyMs, rawInput }: StatsFrame): StatsRow[] {
  const latency = inputLatencyMs === null ? 'idle' : `${figure(inputLatencyMs)} ms`;
  return [
    row('Input→draw', latency, atMost(inputLatencyMs, 12, 25)),
    row('Raw input', rawInput ? 'on' : 'off (pointermove)'),
  ];
}

/**
 * Stats or physics may be missing: figures turn into dashes, and the two physics rows vanish. A
 * tick or lag of 0 is still shown, because ?? replaces null and undefined alone.
 */
function simulationRows({ tick, phase, physics, stats }: StatsFrame): StatsRow[] {
  return [
    row('Tick', `${tick ?? '–'}  ${phase ?? ''}`),
    ...(physics ? [row('Physics', physicsLabels[physics.engine]), row('Profile', physics.profile)] : []),
    row('Step', `${figure(stats?.stepMs, 2)} ms (worker)`, atMost(stats?.stepMs, 2, 6)),
    row('Behind', `${stats?.lagTicks ?? '–'} ticks`, atMost(stats?.lagTicks, 1, 4)),
  ];
}

function networkRows(
  { stats }: StatsFrame,
  { signalingUp, linkUp, route, iceRttMs, drawnJump }: OnlineLink,
  rates: Readonly<NetRates>,
): StatsRow[] {
  const net = stats?.net;
  // Gives 'guest' without net too, so the 'Role' row tests net again before it shows this.
  const role = net?.host ? 'host' : 'guest';
  // From a share to percent: 0.02 becomes 2, over 1 but within 5, so 'ok'.
  const loss = (net?.loss ?? 0) * 100;
  // Hides figures about the peer while the link is down. It replaces the text alone, so a row with
  // a tone has to check linkUp for that as well. Rollbacks, corrections and jumps don't pass
  // through here and keep their last values.
  const linked = (text: string): string => (linkUp ? text : '–');
  const correction = millimetres(net?.lastCorrectionM);
  const jump = millimetres(drawnJump.last);
  return [
    row('Role', net ? role : '–'),
    row('Server', signalingUp ? 'connected' : 'disconnected', signalingUp ? 'good' : 'bad'),
    row('P2P link', linkUp ? 'up' : 'down', linkUp ? 'good' : 'bad'),
    row('Route', routes.get(route) ?? route ?? '–'),
    row('Ping', `${figure(stats?.rttMs)} ms (WebRTC ${figure(iceRttMs)})`, atMost(stats?.rttMs, 50, 110)),
    row('Jitter', `${figure(stats?.jitterMs)} ms`, atMost(stats?.jitterMs, 5, 15)),
    row('Loss', `${figure(loss)} %`, atMost(loss, 1, 5)),
    row('Clock off.', `${figure(net?.clockOffsetMs)} ms`),
    row(
      'Opp. racket',
      linked(`${figure(net?.remoteAgeMs, 0)} ms old, drawn −${figure(net?.interpDelayMs, 0)} ms`),
      linkUp ? atMost(net?.remoteAgeMs, 60, 150) : undefined,
    ),
    row(
      'Packet gap',
      linked(`max ${figure(net?.maxGapMs, 0)} ms`),
      linkUp ? atMost(net?.maxGapMs, 20, 50) : undefined,
    ),
    row('Packets', linked(`↓${figure(rates.pktIn, 0)}/s ↑${figure(rates.pktOut, 0)}/s`)),
    row('Data', linked(`↓${figure(rates.kbIn)} KB/s ↑${figure(rates.kbOut)} KB/s`)),
    row('Rollbacks', `${stats?.rollbacks ?? '–'} (last ${stats?.lastRollbackDepth ?? '–'} ticks)`),
    row(
      'Correction',
      `${figure(correction, 0)} mm (max ${figure(millimetres(net?.maxCorrectionM), 0)} mm)`,
      atMost(correction, 20, 60),
    ),
    row(
      'Drawn jump',
      `${figure(jump, 0)} mm (max ${figure(millimetres(drawnJump.max), 0)} mm)`,
      atMost(jump, 20, 60),
    ),
    row('Predicted', `${stats?.predictedHits ?? '–'} hits, ${stats?.mispredictions ?? '–'} missed`),
  ];
}

/**
 * This and the helpers below are constants, not hoisted functions. The code above may use them
 * because it calls them after the module has loaded; a table built at load time could not.
 */
const row = (label: string, value: string, tone?: Tone): StatsRow => ({ label, value, tone });
const wide = (label: string, value: string, tone?: Tone): StatsRow => ({
  ...row(label, value, tone),
  wraps: true,
});

type Figure = number | null | undefined;

/**
 * Number.isFinite turns down null, undefined, NaN and both infinities without converting them,
 * whereas the global isFinite takes null for 0.
 */
const isKnown = (value: Figure): value is number => Number.isFinite(value);
const figure = (value: Figure, decimals = 1): string => (isKnown(value) ? value.toFixed(decimals) : '–');
const percent = (share: number): string => `${Math.round(share * 100)} %`;
/**
 * Passes an unknown length on as null, so that figure() prints a dash and atMost() gives no tone.
 */
const millimetres = (metres: Figure): Figure => (isKnown(metres) ? metres * 1000 : null);

/**
 * Both limits are inclusive: with 20 and 40, a value of 20 is 'good', 40 is 'ok' and 40.1 is
 * 'bad'.
 */
function atMost(value: Figure, good: number, ok: number): Tone | undefined {
  if (!isKnown(value)) return undefined;
  if (value <= good) return 'good';
  return value <= ok ? 'ok' : 'bad';
}

/**
 * Flips the signs to reuse atMost: 60 against 100 and 55 becomes -60, which is over -100 but not
 * over -55, so 'ok'. The check must come first, as null negated is -0 and would read as 'bad'.
 */
function atLeast(value: Figure, good: number, ok: number): Tone | undefined {
  return isKnown(value) ? atMost(-value, -good, -ok) : undefined;
}
