import { setMaxListeners } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PointerInput } from './PointerInput';

// A page of 800 × 400 px at (100, 50), as much of it as the input device touches.
const box = { left: 100, top: 50, width: 800, height: 400 };

class Page extends EventTarget {
  isSecureContext = false;
}

class Canvas extends EventTarget {
  style = {};
  getBoundingClientRect = () => box;
  setPointerCapture = () => {};
  requestPointerLock = vi.fn();
}

class Control extends EventTarget {
  isContentEditable = false;
  constructor(readonly type: string) {
    super();
  }
  closest(selector: string): Control | null {
    const tags = selector.split(', ').map((part) => part.split('[')[0]);
    return tags.includes(this.type) ? this : null;
  }
}

class TextField extends Control {}

setMaxListeners(0); // Node's own limit; browsers have none

let now: number;
let page: Page;
let sheet: EventTarget & { pointerLockElement: unknown; exitPointerLock(): void };
let canvas: Canvas;
let input: PointerInput;

beforeEach(() => {
  now = 5000;
  page = new Page();
  canvas = new Canvas();
  sheet = Object.assign(new EventTarget(), { pointerLockElement: null, exitPointerLock: vi.fn() });
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  vi.stubGlobal('window', page);
  vi.stubGlobal('document', sheet);
  vi.stubGlobal('HTMLElement', Control);
  vi.stubGlobal('HTMLInputElement', TextField);
  vi.stubGlobal('HTMLTextAreaElement', TextField);
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe(): void {}
      disconnect(): void {}
    },
  );
  input = new PointerInput(canvas as unknown as HTMLCanvasElement);
});

afterEach(() => {
  input.dispose();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

interface Pointer {
  id?: number;
  x?: number;
  y?: number;
  button?: number;
  dx?: number;
  dy?: number;
}

function pointer(
  type: 'down' | 'move' | 'up' | 'cancel',
  pointerType: 'mouse' | 'touch' | 'pen',
  at: Pointer = {},
): void {
  const event = Object.assign(new Event(`pointer${type}`, { cancelable: true }), {
    pointerType,
    pointerId: at.id ?? 1,
    button: at.button ?? 0,
    clientX: at.x ?? 500,
    clientY: at.y ?? 250,
    movementX: at.dx ?? 0,
    movementY: at.dy ?? 0,
  });
  (type === 'down' || type === 'move' ? canvas : page).dispatchEvent(event);
}

function key(type: 'keydown' | 'keyup', name: string, target: EventTarget = page, repeat = false): Event {
  const event = new Event(type, { cancelable: true });
  const code = { f: 'KeyF', ' ': 'Space' }[name] ?? name;
  Object.defineProperties(event, {
    key: { value: name },
    code: { value: code },
    repeat: { value: repeat },
    target: { value: target },
  });
  page.dispatchEvent(event);
  return event;
}

it.each([
  [100, 0],
  [455, 0.5],
  [749, 0.998],
])('a click of %i ms tosses with a charge of %f', (heldMs, toss) => {
  pointer('down', 'mouse');
  now += heldMs;
  pointer('up', 'mouse');
  expect(input.consumeAction()?.toss).toBeCloseTo(toss, 2);
  expect(input.consumeAction()).toBeNull();
});

it('a finger that lands elsewhere is no swing, one that moves is, also after the phone took one away', () => {
  const swings: boolean[] = [];
  input.onSample((_x, _y, _timeMs, isMoved) => swings.push(isMoved));
  pointer('down', 'touch', { x: 300 });
  pointer('move', 'touch', { x: 310 });
  pointer('cancel', 'touch');
  pointer('down', 'touch', { id: 2, x: 500 });
  pointer('move', 'touch', { id: 2, x: 510 });
  expect(swings).toEqual([false, true, false, true]);
});

it('a button held for the full time serves before it is released', () => {
  pointer('down', 'mouse');
  now += 749;
  expect(input.consumeAction()).toBeNull();
  now += 1;
  expect(input.consumeAction()).toEqual({ toss: 1 });
  expect(input.held).toBe(true);
  pointer('up', 'mouse');
  expect(input.consumeAction()).toBeNull();
  expect(input.held).toBe(false);
});

/** The finger's places in px from where it came down, one each `stepMs`. */
function drag(places: readonly number[], stepMs: number): { toss: number } | null {
  pointer('down', 'touch', { x: 400 });
  for (const place of places) {
    now += stepMs;
    pointer('move', 'touch', { x: 400 + place });
  }
  return input.consumeAction();
}

const creep = (from: number, to: number): number[] =>
  Array.from({ length: to - from + 1 }, (_, step) => from + step);

it.each([
  { name: 'creeps 14 px away waits', places: creep(1, 14), stepMs: 30, tosses: false, waits: true },
  { name: 'creeps further tosses', places: creep(1, 15), stepMs: 30, tosses: true, waits: false },
  { name: 'flicks away swipes', places: [20], stepMs: 30, tosses: false, waits: false },
  { name: 'jumps, then creeps on, swipes', places: creep(10, 15), stepMs: 30, tosses: false, waits: false },
])('a finger that $name', ({ places, stepMs, tosses, waits }) => {
  expect(drag(places, stepMs) !== null).toBe(tosses);
  expect(input.charge() !== null).toBe(waits);
});

it('a glide of the touch pad carries its press along and never swipes', () => {
  input.pressAction();
  input.feed(0.9, 0.5, 0, false);
  now += 10;
  input.feed(0.91, 0.5, 0, true);
  expect(input.charge()).toBe(0);
  now += 10;
  input.feed(0.99, 0.5, 0, true);
  expect(input.charge()).toBeNull();
  expect(input.consumeAction()).toBeNull();
});

it('arms with three quick taps, F, or a right click that nobody else wants', () => {
  const click = (button = 0): boolean => {
    pointer('down', 'mouse', { button });
    pointer('up', 'mouse');
    now += 300;
    return input.consumeArm();
  };
  expect([click(), click(), click(), click()]).toEqual([false, false, true, false]);
  expect(click(2)).toBe(true);
  input.onRightClick = vi.fn();
  expect(click(2)).toBe(false);
  expect(input.onRightClick).toHaveBeenCalledOnce();
  key('keydown', 'f');
  expect(input.consumeArm()).toBe(true);
  key('keydown', 'f', new TextField('text'));
  expect(input.consumeArm()).toBe(false);
});

it.each([
  { name: 'the page', target: () => page, serves: true },
  { name: 'a button', target: () => new Control('button'), serves: false },
  { name: 'a link', target: () => new Control('a'), serves: false },
  { name: 'a text field', target: () => new TextField('password'), serves: false },
])('Space on $name: serves $serves', ({ target, serves }) => {
  const down = key('keydown', ' ', target());
  const isPressed = input.held;
  const up = key('keyup', ' ', target());
  expect([isPressed, down.defaultPrevented, up.defaultPrevented]).toEqual([serves, serves, serves]);
  expect(input.consumeAction() !== null).toBe(serves);
});

it.each([
  { gapMs: 200, aim: [0, 0], toss: null },
  { gapMs: 300, aim: [0.5, -0.5], toss: { toss: 0 } },
])('a second finger after $gapMs ms', ({ gapMs, aim, toss }) => {
  pointer('move', 'mouse');
  const samples: unknown[] = [];
  input.onSample((x, y, _t, isMoved) => samples.push([x, y, isMoved]));
  const pinches: unknown[] = [];
  input.onPinch = (kind, distance) => pinches.push([kind, distance]);

  pointer('down', 'touch', { id: 1, x: 700, y: 350 });
  for (const x of creep(701, 715)) {
    now += 4;
    pointer('move', 'touch', { id: 1, x, y: 350 });
  }
  pointer('move', 'touch', { id: 1, x: 700, y: 350 });
  now += gapMs - 60;
  pointer('down', 'touch', { id: 2, x: 700, y: 150 });
  pointer('move', 'touch', { id: 2, x: 700, y: 100 });

  expect([input.state.ndcX, input.state.ndcY]).toEqual(aim);
  expect(samples.at(-1)).toEqual([...aim, gapMs > 250]);
  expect(input.held).toBe(false);
  expect(input.consumeAction()).toEqual(toss);
  pointer('up', 'touch', { id: 1 });
  expect(pinches).toEqual([
    ['start', 200],
    ['move', 250],
    ['end', 0],
  ]);
});

it('a locked mouse may leave the screen sideways and below, by the overshoot', () => {
  Object.assign(input, { overshootX: 0.5, overshootY: 0.5 });
  input.setLock(true);
  pointer('down', 'mouse', { x: 500, y: 250 });
  expect(canvas.requestPointerLock).toHaveBeenCalledOnce();
  sheet.pointerLockElement = canvas;
  pointer('move', 'mouse', { dx: 5000, dy: -5000 });
  expect([input.state.ndcX, input.state.ndcY]).toEqual([1.5, 1]);
  pointer('move', 'mouse', { dx: -400, dy: 5000 });
  expect([input.state.ndcX, input.state.ndcY]).toEqual([0.5, -1.5]);
});

it('after Escape the lock waits for the next press; one granted too late is given back', () => {
  pointer('move', 'mouse');
  key('keydown', 'Escape');
  now += 900;
  input.setLock(true);
  expect(canvas.requestPointerLock).not.toHaveBeenCalled();
  pointer('down', 'mouse');
  expect(canvas.requestPointerLock).toHaveBeenCalledOnce();

  input.setLock(false);
  sheet.pointerLockElement = canvas;
  sheet.dispatchEvent(new Event('pointerlockchange'));
  expect(sheet.exitPointerLock).toHaveBeenCalledOnce();
});

function tellLock(holder: Canvas | null): void {
  sheet.pointerLockElement = holder;
  sheet.dispatchEvent(new Event('pointerlockchange'));
}

it.each(['touch', 'pen'] as const)(
  'a %s takes the paddle from the locked mouse, and the mouse takes it back, without a swing or a pause',
  (kind) => {
    input.onLockLost = vi.fn();
    input.setLock(true);
    pointer('down', 'mouse');
    pointer('up', 'mouse');
    tellLock(canvas);
    pointer('move', 'mouse', { dx: 100 });

    const samples: unknown[] = [];
    input.onSample((x, _y, _timeMs, isMoved) => samples.push([x, isMoved]));
    pointer('down', kind); // browsers tell the mouse's place as long as that is locked
    expect(sheet.exitPointerLock).toHaveBeenCalledOnce();
    sheet.pointerLockElement = null;
    pointer('move', kind, { x: 300 });
    tellLock(null);
    pointer('move', kind, { x: 304 });
    expect(input.charge()).toBe(0); // the press has come along
    pointer('up', kind);
    pointer('move', 'mouse', { x: 700 });
    pointer('down', 'mouse', { x: 700 });
    expect(samples).toEqual([
      [-0.5, false],
      [-0.49, true],
      [0.5, false],
      [0.5, true],
    ]);
    expect(canvas.requestPointerLock).toHaveBeenCalledTimes(2);
    tellLock(canvas);
    expect(input.onLockLost).not.toHaveBeenCalled();
    tellLock(null); // by Escape
    expect(input.onLockLost).toHaveBeenCalledOnce();
  },
);

it('the mouse is free while the touch pad has the paddle', () => {
  input.onLockLost = vi.fn();
  input.setLock(true);
  pointer('down', 'mouse');
  tellLock(canvas);
  input.canvasEnabled = false;
  input.setLock(true);
  expect(sheet.exitPointerLock).toHaveBeenCalledOnce();
  tellLock(null);
  expect(input.onLockLost).not.toHaveBeenCalled();
});
