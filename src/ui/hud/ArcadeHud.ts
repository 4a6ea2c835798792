/**
 * What an arcade match adds to the display: both players' focus, the power shot when it is ready, wind and slow
 * motion. It is fed every frame and touches an element only when what that one shows has changed.
 */

import './arcadeHud.css';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { PadSide } from '#device/playerSettings';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { armHint, windAngle, windSpeedText } from '#view/playTexts';
import type { ArcadeView } from '#wire/engineProtocol';
import { FocusMeter } from './FocusMeter';

type ShotState = '' | 'ready' | 'armed';

const nothingShown = { prompt: '', wind: '', slow: false, button: '' };

export class ArcadeHud {
  readonly root = makeElement('div', { class: 'arcade-hud', testid: 'arcade-hud', hidden: '' });
  onArm: (() => void) | null = null;
  private readonly meters: readonly [FocusMeter, FocusMeter];
  private readonly promptText = makeElement('span', {}, 'Tornado ready');
  private readonly promptHint = makeElement('span', { class: 'arc-hint' });
  private readonly prompt = makeElement(
    'div',
    { class: 'arc-prompt', testid: 'tornado-prompt' },
    makeIcon('tornado', 'ic ic-sm'),
    this.promptText,
    this.promptHint,
  );
  private readonly windArrow = makeElement('span', { class: 'arc-wind-arrow' }, makeIcon('arrowUp'));
  private readonly windText = makeElement('span', { class: 'arc-wind-speed' });
  private readonly wind = makeElement(
    'div',
    { class: 'arc-wind', testid: 'wind' },
    this.windArrow,
    makeElement('span', { class: 'arc-wind-label' }, makeIcon('wind', 'ic ic-xs'), 'Wind'),
    this.windText,
  );
  private readonly slow = makeElement(
    'div',
    { class: 'arc-slow', testid: 'slowmo-cue' },
    makeIcon('hourglassHigh', 'ic ic-sm'),
    'Slow-mo match point',
  );
  private readonly button = makeElement(
    'button',
    { class: 'arc-btn', type: 'button', 'aria-label': 'Tornado', testid: 'tornado-button' },
    makeIcon('tornado'),
    makeElement('span', { class: 'arc-btn-t' }, 'Tornado'),
  );
  private on = false;
  private touch = false;
  private shown = { ...nothingShown };

  constructor(parent: HTMLElement) {
    const meters = makeElement('div', { class: 'arc-meters' });
    this.meters = [new FocusMeter(meters, 0), new FocusMeter(meters, 1)];
    this.root.append(meters, this.prompt, this.wind, this.slow, this.button);
    parent.append(this.root);
    this.reset();

    // On the way down: a power shot can't wait for the finger to lift.
    this.button.addEventListener('pointerdown', (event) => {
      event.stopPropagation();
      event.preventDefault();
      this.onArm?.();
    });
    this.button.addEventListener('click', (event) => event.stopPropagation());
  }

  setMode(on: boolean, touch = false, padSide: PadSide | null = null): void {
    this.on = on;
    this.touch = touch;
    this.root.hidden = !on;
    this.root.classList.toggle('touch', touch);
    this.root.dataset.pad = padSide ?? '';
    this.promptHint.textContent = armHint(touch);
    this.reset();
  }

  reset(): void {
    for (const meter of this.meters) meter.set(0, false);
    this.shown = { ...nothingShown };
    this.prompt.className = 'arc-prompt';
    this.wind.hidden = true;
    this.slow.classList.remove('show');
    this.button.hidden = true;
  }

  update(arcade: Readonly<ArcadeView>, local: Side): void {
    if (!this.on) return;
    const { meter, armed, slow } = arcade;
    const other = otherSide(local);
    this.meters[0].set(meter[local], armed[local]);
    this.meters[1].set(meter[other], armed[other]);
    const shot = armed[local] ? 'armed' : meter[local] >= 1 ? 'ready' : '';
    this.showPrompt(shot);
    if (this.touch) this.showButton(shot);
    this.showWind(arcade.wind, local);
    if (slow !== this.shown.slow) {
      this.shown.slow = slow;
      this.slow.classList.toggle('show', slow);
    }
  }

  private showPrompt(shot: ShotState): void {
    if (shot === this.shown.prompt) return;
    this.shown.prompt = shot;
    this.prompt.className = shot ? `arc-prompt show ${shot}` : 'arc-prompt';
    this.promptText.textContent = shot === 'armed' ? 'Tornado armed' : 'Tornado ready';
  }

  private showButton(shot: ShotState): void {
    if (shot === this.shown.button) return;
    this.shown.button = shot;
    this.button.hidden = shot === '';
    this.button.classList.toggle('armed', shot === 'armed');
  }

  private showWind(wind: Readonly<ArcadeView['wind']>, local: Side): void {
    const key = wind.x === 0 && wind.z === 0 ? '' : `${wind.x},${wind.z},${local}`;
    if (key === this.shown.wind) return;
    this.shown.wind = key;
    this.wind.hidden = key === '';
    if (!key) return;
    this.windArrow.style.transform = `rotate(${windAngle(wind, local).toFixed(1)}deg)`;
    this.windText.textContent = windSpeedText(wind);
  }
}
