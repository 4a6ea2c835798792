/**
 * The figures behind the picture, for testers and for players who report a fault.
 *
 * Every frame leaves its time here; all else is read and written only when the panel is open, four times a second.
 */

import './statsPanel.css';
import { isEditableTarget } from '#elements/keyTargets';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { isAutomated } from '#net/pageSession';
import type { GraphicsDiagnostics } from '#view/graphicsDiagnostics';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { EngineStats } from '#wire/engineProtocol';
import { keepPresses } from './hud/keepPresses';
import { NetRates } from './stats/NetRates';
import { type StatsSection, statsSections, statsText } from './stats/statsSections';

/** What the game tells the panel with every frame. */
export interface StatsFrame {
  readonly frameMs: number;
  readonly inputLatencyMs: number | null; // from the pointer's newest sample to the frame that drew it
  readonly stats: EngineStats | null; // during a match
  readonly rawInput: boolean;
  readonly lowLatencyCanvas: boolean;
  readonly graphics: () => GraphicsDiagnostics; // costly: read only to be shown
  readonly render: { width: number; height: number; pixelRatio: number }; // px of the device
  readonly mode: string; // `menu`, or the kind of session
  readonly physics: PhysicsInfo | null;
  readonly tick: number | null;
  readonly phase: string | null;
  readonly online: OnlineLink | null;
}

export interface OnlineLink {
  readonly signalingUp: boolean;
  readonly linkUp: boolean;
  readonly route: string | null;
  readonly iceRttMs: number | null;
  readonly drawnJump: { readonly last: number; readonly max: number }; // m
}

const stateKey = 'brimvale.stats.v1';
const toggleKey = '`';
const paintMs = 250;
const copyLabelMs = 2000;
const keptFrames = 120;

export class StatsPanel {
  readonly root = makeElement('div', { class: 'stats-panel', testid: 'stats-panel' });
  private readonly body = makeElement('div', { class: 'stats-body' });
  private readonly toggleBtn = makeButton('', () => this.toggle(), 'stats-toggle', 'stats-toggle');
  private readonly copyBtn = makeButton('Copy stats', () => void this.copy(), 'stats-toggle stats-copy');
  private copyTimer: ReturnType<typeof setTimeout> | undefined;

  private visible = false;
  private allowed = false;
  private versions = { fe: '–', be: '–' };
  private readonly frames = new Float64Array(keptFrames); // ms each, in a ring
  private frameCount = 0;
  private readonly rates = new NetRates();
  private lastPaint = 0;
  private diagnosticText = '';

  constructor(parent: HTMLElement) {
    this.root.append(this.toggleBtn, this.copyBtn, this.body);
    keepPresses(this.root);
    this.root.addEventListener('wheel', (event) => event.stopPropagation(), { passive: true });
    parent.append(this.root);
    this.setVisible(startsOpen());
    addEventListener('keydown', ({ key, target }) => {
      if (key === toggleKey && this.allowed && !isEditableTarget(target)) this.toggle();
    });
    this.setAllowed(false);
  }

  setVersions(game: string, server: string): void {
    this.versions = { fe: game, be: server };
  }

  setAllowed(allowed: boolean): void {
    this.allowed = allowed;
    this.root.hidden = !allowed;
  }

  setVisible(visible: boolean): void {
    this.visible = visible;
    this.root.classList.toggle('collapsed', !visible);
    this.toggleBtn.textContent = visible ? 'Stats ▾' : 'Stats ▸';
    this.toggleBtn.setAttribute('aria-expanded', String(visible));
    try {
      localStorage.setItem(stateKey, visible ? 'on' : 'off');
    } catch {
      // The panel opens as usual next time.
    }
  }

  update(frame: StatsFrame): void {
    const now = performance.now();
    this.frames[this.frameCount++ % keptFrames] = frame.frameMs;
    if (frame.stats?.net) this.rates.sample(frame.stats.net, now);
    if (!this.allowed || !this.visible || now - this.lastPaint < paintMs) return;
    this.lastPaint = now;
    this.paint(
      statsSections({
        frame,
        graphics: frame.graphics(),
        versions: this.versions,
        frameTimes: this.frames.subarray(0, Math.min(this.frameCount, keptFrames)),
        rates: this.rates,
        page: window,
      }),
    );
  }

  private toggle(): void {
    this.setVisible(!this.visible);
  }

  private paint(sections: readonly StatsSection[]): void {
    this.diagnosticText = statsText(sections);
    const lines = sections.flatMap(({ title, rows }) => [
      makeElement('div', { class: 'stats-section' }, title),
      ...rows.map(({ label, value, tone = '', wraps }) =>
        makeElement(
          'div',
          { class: 'stats-row' },
          makeElement('span', { class: 'stats-key' }, label),
          makeElement(
            'span',
            { class: `stats-val ${tone} ${wraps ? 'stats-wrap' : ''}`.trim(), title: value },
            value,
          ),
        ),
      ),
    ]);
    this.body.replaceChildren(...lines);
  }

  private async copy(): Promise<void> {
    let label = 'Copied';
    try {
      await navigator.clipboard.writeText(this.diagnosticText);
    } catch {
      label = 'Copy unavailable';
    }
    this.copyBtn.textContent = label;
    clearTimeout(this.copyTimer);
    this.copyTimer = setTimeout(() => {
      this.copyBtn.textContent = 'Copy stats';
    }, copyLabelMs);
  }
}

function startsOpen(): boolean {
  if (isAutomated()) return false;
  if (new URLSearchParams(location.search).has('debug')) return true;
  try {
    return localStorage.getItem(stateKey) !== 'off';
  } catch {
    return true;
  }
}
