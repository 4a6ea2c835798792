/** What comes from outside the screens: keys, the window, the phone, and the page's own end. */

import type { SoundEngine } from '#audio/SoundEngine';
import type { PointerInput } from '#client/input/PointerInput';
import type { ZoomSaver } from '#client/input/ZoomSaver';
import { listenAppState } from '#device/shellEvents';
import { isEditableTarget } from '#elements/keyTargets';
import type { MatchTelemetry } from '#net/MatchTelemetry';
import { flushEvents } from '#net/usageEvents';
import type { Menus } from '#ui/menus/Menus';
import { findMarkedBack } from './backButton';
import type { Court } from './Court';
import type { GraphicsLoss } from './GraphicsLoss';
import { rallyProps } from './matchFigures';
import type { Pausing } from './Pausing';
import { shellEvent } from './shellReports';
import type { Visitor } from './Visitor';

const escapeEchoMs = 400; // the key that freed the mouse has paused already

interface InputParts {
  readonly court: Court;
  readonly input: PointerInput;
  readonly menus: Menus;
  readonly pausing: Pausing;
  readonly leaveLobby: () => void;
}

export function listenToInput({ court, input, menus, pausing, leaveLobby }: InputParts): void {
  let lockLostAt = Number.NEGATIVE_INFINITY;
  input.onRightClick = () => pausing.pause();
  input.onLockLost = () => {
    lockLostAt = performance.now();
    pausing.pause(document.hasFocus());
  };
  addEventListener('keydown', ({ key, target, repeat, ctrlKey, metaKey, altKey }) => {
    if (repeat || ctrlKey || metaKey || altKey || isEditableTarget(target)) return;
    const isEscape = key === 'Escape';
    if (!isEscape && key.toLowerCase() !== 'p') return;
    if (isEscape && performance.now() - lockLostAt < escapeEchoMs) return;
    if (court.moment === 'lobby') {
      if (isEscape && !court.isMatchAtStake) leaveLobby();
      return;
    }
    const wayBack = court.moment === 'pause' ? findMarkedBack(menus.root) : null;
    if (!wayBack) pausing.toggle();
    else if (isEscape) wayBack.click(); // out of the settings, not out of the pause
  });
}

interface PageParts {
  readonly court: Court;
  readonly graphics: GraphicsLoss;
  readonly matches: MatchTelemetry;
  readonly pausing: Pausing;
  readonly visitor: Visitor;
  readonly zoomSaver: ZoomSaver;
  readonly resize: () => void;
}

export function listenToPage({
  court,
  graphics,
  matches,
  pausing,
  visitor,
  zoomSaver,
  resize,
}: PageParts): void {
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) pausing.pauseUnattended();
    if (court.session?.kind === 'online') court.session.s.setHidden(document.hidden);
    graphics.armReload();
    void visitor.recheckAccount();
  });
  addEventListener('focus', () => void visitor.recheckAccount());
  addEventListener('resize', resize);
  addEventListener('pagehide', () => {
    zoomSaver.matchEnded();
    if (matches.active) matches.abandon('page-hidden-left', rallyProps(court.presenter));
    flushEvents();
  });
}

interface ShellParts {
  readonly court: Court;
  readonly pausing: Pausing;
  readonly sfx: SoundEngine;
}

export function listenToShell({ court, pausing, sfx }: ShellParts): void {
  let leftAt: number | null = null;
  listenAppState((isActive) => {
    const now = performance.now();
    const away = isActive && leftAt !== null && { seconds_away: Math.floor((now - leftAt) / 1000) };
    leftAt = isActive ? null : now;
    shellEvent(isActive ? 'app_foreground' : 'app_background', { in_match: court.inMatch, ...away });
    if (isActive) {
      sfx.resumeIfStarted();
      return;
    }
    pausing.pauseUnattended();
    sfx.suspend();
  });
}
