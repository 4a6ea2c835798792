/** Which device moves the paddle: the pointer on the game view, or the touch pad. */

import { solvePointerForTarget } from '#client/input/aimSolver';
import type { PaddleController } from '#client/input/PaddleController';
import type { PointerInput } from '#client/input/PointerInput';
import { padEncode, padPointOf, padStart } from '#client/input/padZone';
import type { TouchPad } from '#client/input/TouchPad';
import type { TouchControl } from '#device/playerSettings';
import { wallClockMs } from '#engine/wallClock';
import type { Arena } from '#render/Arena';
import type { ControlSwitch } from '#ui/menus/pause';
import type { Court } from './Court';
import type { PlayerPrefs } from './PlayerPrefs';

const screenStart = { x: 0, y: -0.6 }; // where the search for the paddle's place on the screen begins

interface Parts {
  readonly touch: boolean;
  readonly arena: Pick<Arena, 'pointerToPlane'>;
  readonly court: Court;
  readonly input: Pick<PointerInput, 'canvasEnabled' | 'feed'>;
  readonly pad: TouchPad | null;
  readonly prefs: Pick<PlayerPrefs, 'settings' | 'update'>;
}

export class PaddleControl {
  current: TouchControl = 'drag';
  private pending: TouchControl | null = null; // online, a change waits until the ball is dead

  constructor(private readonly parts: Parts) {}

  /** For a match that starts now. */
  choose(): void {
    const { controls, lastControl } = this.parts.prefs.settings;
    const wanted = controls === 'ask' ? lastControl : controls;
    this.current = this.parts.touch ? wanted : 'drag';
    this.pending = null;
  }

  /** The choice that a pause menu offers. */
  pauseChoice(note?: string): ControlSwitch | null {
    const { court, prefs, touch } = this.parts;
    if (!touch) return null;
    return {
      current: this.pending ?? this.current,
      set: (control) => {
        prefs.update({ lastControl: control });
        if (court.session?.kind === 'online') this.pending = control;
        else this.current = control;
      },
      ...(note && { note }),
    };
  }

  /** Once an animation frame. */
  frame(): void {
    const { court, pad, input } = this.parts;
    const { presenter } = court;
    const phase = presenter?.view?.phase ?? null;
    if (this.pending && presenter && phase !== 'rally' && phase !== 'toss') {
      this.current = this.pending;
      this.pending = null;
    }
    const isByPad = pad !== null && !court.isFree && this.current === 'pad';
    input.canvasEnabled = !isByPad;
    if (!pad) return;

    const local = presenter?.local;
    if (local && isByPad && !local.padTable) takeByPad(pad, local);
    if (local?.padTable && !isByPad) this.takeByPointer(local);

    const isShown = isByPad && presenter !== null && court.moment === 'play';
    pad.show(isShown);
    if (!isShown || !local) return;
    pad.tick(phase, padPointOf(local.current.pos, local.side));
  }

  /** Without a jump of the paddle: the pointer starts where the paddle is. */
  private takeByPointer(local: PaddleController): void {
    const { arena, input } = this.parts;
    local.padTable = null;
    const point = solvePointerForTarget(local.current.pos, screenStart, (x, y) =>
      arena.pointerToPlane(x, y, local.planeY),
    );
    if (point) input.feed(point.x, point.y, Math.max(wallClockMs(), local.lastSampleTime), false);
  }
}

function takeByPad(pad: TouchPad, local: PaddleController): void {
  pad.setRoam(local.arcade);
  const { zone } = pad.describe();
  const isFresh = local.lastSampleTime === 0;
  const place = isFresh ? padStart(zone) : padEncode(padPointOf(local.current.pos, local.side), zone);
  local.padTable = pad.decode;
  pad.placeAt(place);
}
