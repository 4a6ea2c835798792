/**
 * The match display over a stand-in for the arena, in every state it knows. Only the development server serves this
 * page: /src/ui/gallery/hud.html#arcade shows the state of that name.
 */

import { defaultSettings } from '#device/playerSettings';
import { isTouchDevice } from '#device/touchDevice';
import { showHomeScreenHelp } from '#ui/fullscreen';
import { Hud } from '#ui/hud/Hud';
import { Menus } from '#ui/menus/Menus';
import { paintArena } from './paintArena';
import { stillActions } from './stillActions';

const layer = document.getElementById('ui') ?? document.body;
const touch = isTouchDevice();
const nothing = (): void => {};
const shownForGood = 1e6; // ms
export const hud = new Hud(layer, {
  onPause: () => console.info('pause'),
  onMute: () => hud.setMuted(layer.querySelector('.mute-btn')?.getAttribute('aria-pressed') !== 'true'),
});

const menus = new Menus(layer, stillActions, () => defaultSettings);
menus.hide();

const arcade = {
  meter: [0.62, 0.35] as [number, number],
  armed: [false, false] as [boolean, boolean],
  tornado: null,
  wind: { x: 1.2, y: 0, z: -1.4 },
  slow: false,
  tornados: [0, 0] as [number, number],
};

const sheets: Readonly<Record<string, () => void>> = {
  play: () => hud.toast('Heavy Topspin!', 'top', shownForGood),
  serve: () => {
    hud.setScore([0, 0], false);
    hud.message('Your serve', 'Click or tap to toss, or press and swipe forward', 0);
    hud.tossMeter(0.6);
  },
  coach: () => {
    hud.coach('Click (or Space) to toss, then swipe forward through the ball');
    hud.tossMeter(1);
  },
  'coach-serve': () => {
    hud.message('Your serve', '', 0);
    hud.coach('Click (or Space) to toss, then swipe forward through the ball');
  },
  'first-serve': () => {
    hud.message('Mina Brandt (Attacker) to serve', '', 0);
    hud.toast('Arcade · Wind · Big ball · Slow-mo match point', 'arcade', shownForGood);
  },
  won: () => {
    hud.setScore([10, 8], false);
    hud.message('Out!', '', 0, 'won');
  },
  lost: () => {
    hud.setScore([9, 9], false);
    hud.message('Out!', '', 0, 'lost');
  },
  fault: () => {
    hud.setScore([10, 10], false);
    hud.setServer(1);
    hud.message('Long', 'Close the blade against topspin', 0, 'lost');
    hud.toast('Edge!', 'edge', shownForGood);
  },
  online: () => {
    hud.setPlayers(['JP', 'BR'], ['Bartholomew_1999', 'Marguerite_the_2'], ['Lv 12 ⟳2', 'Lv 34']);
    hud.setRubbers(['Spin', 'Control']);
    hud.setServer(1);
    hud.setScore([9, 10], false);
    hud.setPing(34);
    hud.setNetStatus('Bartholomew_1999 lost connection · 42 s · pauses left 1/2');
    hud.toast('You left the game — the match kept going', 'away', shownForGood);
  },
  countdown: () => {
    hud.setPing('down');
    hud.message('3', 'vs Bartholomew_1999 · 1284 Gold', 0);
  },
  arcade: () => {
    hud.arcade.setMode(true, touch, touch ? 'right' : null);
    hud.arcade.update(arcade, 0);
    hud.toast('Arcade · Wind · Big ball · Slow-mo match point', 'arcade', shownForGood);
  },
  ready: () => {
    hud.setScore([10, 9], false);
    hud.setPing(64);
    hud.arcade.setMode(true, touch, touch ? 'right' : null);
    hud.arcade.update({ ...arcade, meter: [1, 0.7], armed: [false, true], slow: true }, 0);
    hud.toast('Tornado!', 'tornado', shownForGood);
  },
  armed: () => {
    hud.arcade.setMode(true, touch, touch ? 'left' : null);
    hud.arcade.update({ ...arcade, armed: [true, false] }, 0);
  },
  games: () => {
    hud.setGames([1, 0]);
    hud.setScore([10, 4], false);
  },
  hidden: () => hud.root.classList.add('tile-off'),
  practice: () => hud.setScoreVisible(false),
  paused: () => {
    sheets.online?.();
    const control = touch ? { current: 'pad' as const, set: nothing } : null;
    menus.pauseOnline({
      until: performance.now() + 42_000,
      left: 1,
      resume: nothing,
      leave: nothing,
      control,
    });
  },
  help: () => showHomeScreenHelp(layer),
};

document.body.dataset.sheets = Object.keys(sheets).join(' ');

function show(): void {
  const canvas = document.querySelector<HTMLCanvasElement>('#game');
  if (canvas) paintArena(canvas);
  hud.show(true);
  hud.setPlayers(['RO', 'SE'], ['You', 'Mina Brandt (Attacker)']);
  hud.setServer(0);
  hud.setScore([7, 5], false);
  const name = location.hash.slice(1);
  sheets[name]?.();
  document.title = name || 'Match display';
}

addEventListener('hashchange', () => location.reload());
addEventListener('resize', show);
show();
