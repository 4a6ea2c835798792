/** The pause menu over a running session. */

import type { App } from '#client/App';
import { reapplyImmersive } from '#device/shellBars';
import type { PauseMenu } from '#ui/menus/pause';
import type { ActiveSession } from './activeSession';

export function pause(app: App): void {
  const { active, hud, menus, paddle } = app;
  if (!active || app.inResult || app.menuOpen) return;
  app.menuOpen = true;
  hud.holdScoreTile('pause', true);
  active.s.setPaused(true);
  menus.pause({ resume: () => resume(app), control: paddle.pauseChoice(), ...waysOut(app, active) });
}

function waysOut(app: App, active: ActiveSession): Pick<PauseMenu, 'restart' | 'quit' | 'quitLabel'> {
  switch (active.kind) {
    case 'single':
      return { restart: () => app.computerMatches.restart(), quit: () => app.backTo('main') };
    case 'lab': {
      const { id } = active.s.options.drill;
      return {
        restart: () => app.drills.start(id, false),
        quit: () => app.backTo('lab'),
        quitLabel: 'Back to Spin Lab',
      };
    }
    case 'tutorial':
      return { quit: () => app.tutorial.quit(), quitLabel: 'Back to menu' };
  }
}

function resume(app: App): void {
  const { active, hud, menus } = app;
  if (!active) return;
  app.menuOpen = false;
  hud.holdScoreTile('pause', false);
  menus.hide();
  void reapplyImmersive();
  active.s.setPaused(false);
}

export function togglePause(app: App): void {
  if (!app.active || app.inResult) return;
  if (app.menuOpen) resume(app);
  else pause(app);
}

/** The player is gone: to another window, another app, or out of sight of a lost picture. */
export function pauseUnattended(app: App): void {
  if (app.active && !app.active.s.isPaused) pause(app);
}
