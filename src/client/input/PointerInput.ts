/**
 * The one input device of the game: mouse, pen and fingers on the canvas, keys, and what the touch pad feeds in.
 *
 * The aim is in coordinates of the canvas's box: x from -1 at the left edge to +1 at the right, y from -1 at the
 * bottom to +1 at the top. A locked mouse may leave the box by the overshoot. Samples carry wall-clock ms; presses
 * and taps are timed on the page's monotonic clock.
 */

import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';
import { isEditableTarget, isWorkedByKeys } from '#elements/keyTargets';
import { wallClockMs } from '#engine/wallClock';
import { capturePointer, coalescedSamples, eventTime, hasRawMoves, onPointerMoves } from './pointerEvents';
import { type TossAction, TossPress } from './TossPress';
import { type PinchListener, TwoFingers } from './TwoFingers';

/** `isMoved` is false when the aim jumps and the paddle must not swing. */
type SampleListener = (x: number, y: number, timeMs: number, isMoved: boolean) => void;

interface PointerState {
  ndcX: number;
  ndcY: number;
  active: boolean; // a sample was made
  t: number; // wall-clock ms of the sample
}

const { controls, camera } = clientConfig;
const tapsToArm = 3;
const afterEscapeMs = 1000; // browsers refuse the lock to a page that the player just left
const afterRightPressMs = 1000;
const never = -1e9;

export class PointerInput {
  readonly state: PointerState = { ndcX: 0, ndcY: -0.6, active: false, t: 0 };
  readonly raw: boolean; // moves arrive unthrottled
  canvasEnabled = true; // pointers on the canvas drive the paddle
  overshootX = 0; // how far the locked cursor may leave the box, in half box sizes
  overshootY = 0;
  onRightClick: (() => void) | null = null;
  onLockLost: (() => void) | null = null;

  private listener: SampleListener | null = null;
  private readonly toss: TossPress;
  private readonly fingers = new TwoFingers(() => this.beginGesture());
  private readonly beforeTouch = { ndcX: 0, ndcY: -0.6, at: never };

  private armQueued = false;
  private taps = 0;
  private lastTapAt = never;
  private escAt = never;
  private rightAt = never;

  private wantLock = false;
  private lockGivenUp = false; // for a finger; the browser has yet to free the mouse
  private leader = ''; // the kind of pointer that aimed last: 'mouse', 'touch' or 'pen'
  private readonly virtual = { x: 0, y: 0 }; // the locked cursor, client px

  private rect: DOMRect | null = null;
  private readonly listening = new AbortController();
  private readonly resizeObserver = new ResizeObserver(() => this.dropBox());

  constructor(
    private readonly canvas: HTMLCanvasElement,
    touch = false,
  ) {
    this.toss = new TossPress(touch);
    this.raw = hasRawMoves(canvas);
    canvas.style.touchAction = 'none';
    this.listenToPointers();
    this.listenToKeys();
    this.listenToLayout();
  }

  /** A press is down now. */
  get held(): boolean {
    return this.toss.isHeld;
  }

  /** The last press was a finger, a pen or the touch pad. */
  get touch(): boolean {
    return this.toss.endsByMove;
  }

  get locked(): boolean {
    return document.pointerLockElement === this.canvas;
  }

  get box(): DOMRect {
    this.rect ??= this.canvas.getBoundingClientRect();
    return this.rect;
  }

  get onPinch(): PinchListener | null {
    return this.fingers.onPinch;
  }

  set onPinch(listener: PinchListener | null) {
    this.fingers.onPinch = listener;
  }

  onSample(listener: SampleListener | null): void {
    this.listener = listener;
  }

  dispose(): void {
    this.listening.abort();
    this.resizeObserver.disconnect();
    this.setLock(false);
  }

  // Presses. `now` is the page's monotonic clock, not the wall clock of the samples.

  release(now = performance.now()): void {
    this.toss.release(now);
  }

  charge(now = performance.now()): number | null {
    return this.toss.charge(now);
  }

  consumeAction(now = performance.now()): TossAction | null {
    return this.toss.consume(now);
  }

  queueArm(): void {
    this.armQueued = true;
  }

  consumeArm(): boolean {
    const { armQueued } = this;
    this.armQueued = false;
    return armQueued;
  }

  tap(now = performance.now()): void {
    this.taps = now - this.lastTapAt <= controls.arm.tapMs ? this.taps + 1 : 1;
    this.lastTapAt = now;
    if (this.taps < tapsToArm) return;
    this.taps = 0;
    this.queueArm();
  }

  // The touch pad speaks through these.

  feed(x: number, y: number, timeMs: number, isMoved: boolean): void {
    this.aimAt(x, y, timeMs, isMoved);
    if (!this.toss.press) return;
    const now = performance.now();
    if (isMoved) this.toss.movedTo(this.pixelX, this.pixelY, now);
    else this.toss.carryTo(this.pixelX, this.pixelY, now);
  }

  /** The view changed under a pointer that holds still: the paddle goes along, without a swing. */
  viewChanged(): void {
    const { ndcX, ndcY, t, active } = this.state;
    if (active) this.aimAt(ndcX, ndcY, Math.max(t, wallClockMs()), false);
  }

  pressAction(): void {
    const now = performance.now();
    this.tap(now);
    this.toss.begin(this.pixelX, this.pixelY, true, now);
  }

  releaseAction(): void {
    this.release();
  }

  // Pointer lock

  /** Cheap to call every frame. A lock that can't be had now is asked for at the next press. */
  setLock(on: boolean): void {
    const isWanted = on && this.canvasEnabled; // a locked mouse would have the touch pad's fingers as well
    if (isWanted === this.wantLock) return;
    this.wantLock = isWanted;
    if (!isWanted) {
      if (this.locked) document.exitPointerLock();
      return;
    }
    if (this.leader !== 'mouse' || performance.now() - this.escAt < afterEscapeMs) return;
    this.requestLock(this.box.left + this.pixelX, this.box.top + this.pixelY);
  }

  requestLock(x: number, y: number): void {
    if (!('requestPointerLock' in this.canvas)) return;
    this.virtual.x = x;
    this.virtual.y = y;
    // A refusal costs nothing: the free mouse plays as well, and the next press asks again.
    try {
      Promise.resolve(this.canvas.requestPointerLock()).catch(() => {});
    } catch {}
  }

  private readonly onLockChange = (): void => {
    const { lockGivenUp } = this;
    this.lockGivenUp = false;
    if (this.locked === this.wantLock) return;
    if (!this.wantLock)
      document.exitPointerLock(); // granted after the match had stopped
    else if (!lockGivenUp) this.onLockLost?.();
  };

  /** While the mouse is locked, browsers tell its place for that of every finger and pen. */
  private giveUpLock(): void {
    this.lockGivenUp = true;
    document.exitPointerLock();
  }

  // The aim

  private get pixelX(): number {
    return ((this.state.ndcX + 1) / 2) * this.box.width;
  }

  private get pixelY(): number {
    return ((1 - this.state.ndcY) / 2) * this.box.height;
  }

  private aimAt(x: number, y: number, timeMs: number, isMoved: boolean): void {
    const { state } = this;
    state.ndcX = x;
    state.ndcY = y;
    state.t = timeMs;
    state.active = true;
    this.listener?.(x, y, timeMs, isMoved);
  }

  private track(event: PointerEvent, isMoved = true): void {
    const isLocked = this.locked;
    if (isLocked && event.pointerType !== 'mouse') {
      this.giveUpLock();
      return;
    }
    this.leader = event.pointerType;
    const samples = coalescedSamples(event);
    if (samples.length === 0 || (isLocked && allCoalescedStill(event, samples))) {
      this.sample(event, isLocked, isMoved);
    } else {
      for (const sample of samples) this.sample(sample, isLocked, isMoved);
    }
  }

  private sample(event: PointerEvent, isLocked: boolean, isMoved: boolean): void {
    const { left, top, width, height } = this.box;
    let { clientX: x, clientY: y } = event;
    if (isLocked) {
      const { virtual } = this;
      const beyondX = (this.overshootX * width) / 2;
      const beyondY = (this.overshootY * height) / 2;
      x = clamp(virtual.x + event.movementX, left - beyondX, left + width + beyondX);
      y = clamp(virtual.y + event.movementY, top, top + height + beyondY);
      virtual.x = x;
      virtual.y = y;
    }
    this.aimAt(((x - left) / width) * 2 - 1, 1 - ((y - top) / height) * 2, eventTime(event), isMoved);
  }

  // Pointers on the canvas

  private listenToPointers(): void {
    const { canvas } = this;
    const { signal } = this.listening;
    onPointerMoves(canvas, this.onMove, signal);
    canvas.addEventListener('pointermove', this.onFingerMove, { signal });
    canvas.addEventListener('pointerdown', this.onDown, { signal });
    canvas.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
    window.addEventListener('pointerup', this.onUp, { signal });
    window.addEventListener('pointercancel', this.onUp, { signal });
    window.addEventListener('contextmenu', this.onContextMenu, { signal, capture: true });
    document.addEventListener('pointerlockchange', this.onLockChange, { signal });
  }

  private readonly onDown = (event: PointerEvent): void => {
    const { clientX: x, clientY: y, pointerId } = event;
    const isMouse = event.pointerType === 'mouse';
    const now = performance.now();
    if (event.pointerType === 'touch') {
      if (this.fingers.count === 0) this.keepAim(now);
      if (this.fingers.down(pointerId, x, y)) return;
    }
    if (!this.canvasEnabled) return;
    if (isMouse && this.wantLock && !this.locked) this.requestLock(x, y);
    // Where a finger lands, or the mouse takes over, a swing from where the last one left would strike the ball.
    this.track(event, isMouse && this.leader === 'mouse');
    if (isMouse && event.button === 2) {
      this.rightAt = now;
      if (this.onRightClick) this.onRightClick();
      else this.queueArm();
    } else {
      this.tap(now);
      this.toss.begin(x, y, !isMouse, now);
    }
    if (!isMouse) capturePointer(this.canvas, pointerId);
  };

  private readonly onMove = (event: PointerEvent): void => {
    if (!this.canvasEnabled || this.fingers.isGesture) return;
    const { clientX: x, clientY: y } = event;
    const isMoved = event.pointerType === this.leader; // else the aim jumps, from the mouse to a finger or back
    this.track(event, isMoved);
    if (!this.toss.press) return;
    if (isMoved) this.toss.movedTo(x, y, performance.now());
    else this.toss.carryTo(x, y, performance.now());
  };

  private readonly onFingerMove = (event: PointerEvent): void => {
    if (event.pointerType === 'touch') this.fingers.move(event.pointerId, event.clientX, event.clientY);
  };

  private readonly onUp = (event: PointerEvent): void => {
    this.fingers.up(event.pointerId);
    this.release();
  };

  /** A right press that opened the pause menu must not open the browser's menu over it. */
  private readonly onContextMenu = (event: Event): void => {
    if (performance.now() - this.rightAt < afterRightPressMs) event.preventDefault();
  };

  private keepAim(now: number): void {
    this.beforeTouch.ndcX = this.state.ndcX;
    this.beforeTouch.ndcY = this.state.ndcY;
    this.beforeTouch.at = now;
  }

  /** Two fingers seldom land together: what the first one did a moment ago is taken back. */
  private beginGesture(): void {
    const { toss, beforeTouch, state } = this;
    toss.drop();
    if (!this.canvasEnabled || performance.now() - beforeTouch.at >= camera.zoom.pinchRevertMs) return;
    toss.action = null;
    this.aimAt(beforeTouch.ndcX, beforeTouch.ndcY, Math.max(state.t, wallClockMs()), false);
  }

  // Keys

  private listenToKeys(): void {
    const { signal } = this.listening;
    window.addEventListener('keydown', this.onKeyDown, { signal });
    window.addEventListener('keyup', this.onKeyUp, { signal });
  }

  private readonly onKeyDown = (event: KeyboardEvent): void => {
    if (isPressKey(event)) {
      if (isWorkedByKeys(event.target)) return;
      event.preventDefault();
      if (!event.repeat) this.toss.begin(0, 0, false, performance.now());
    } else if (event.code === 'KeyF') {
      if (!event.repeat && !isEditableTarget(event.target)) this.queueArm();
    } else if (event.key === 'Escape') {
      this.escAt = performance.now();
    }
  };

  private readonly onKeyUp = (event: KeyboardEvent): void => {
    if (!isPressKey(event)) return;
    if (!isWorkedByKeys(event.target)) event.preventDefault(); // some browsers click a button only now
    this.release();
  };

  // The canvas's place on the page

  private listenToLayout(): void {
    const { signal } = this.listening;
    const drop = (): void => this.dropBox();
    this.resizeObserver.observe(this.canvas);
    window.addEventListener('resize', drop, { signal });
    window.addEventListener('orientationchange', drop, { signal });
    window.addEventListener('scroll', drop, { signal, capture: true, passive: true });
    window.visualViewport?.addEventListener('resize', drop, { signal });
    window.visualViewport?.addEventListener('scroll', drop, { signal });
  }

  private dropBox(): void {
    this.rect = null;
  }
}

const isPressKey = (event: KeyboardEvent): boolean => event.key === ' ' || event.key === 'Enter';

/** Some browsers give a locked mouse's movement only to the event itself. */
function allCoalescedStill(event: PointerEvent, samples: readonly PointerEvent[]): boolean {
  const isStill = (each: PointerEvent): boolean => each.movementX === 0 && each.movementY === 0;
  return !isStill(event) && samples.every(isStill);
}
