/**
 * The thumb pad: a panel that maps the player's half of the table. The thumb's place on it is the paddle's place.
 *
 * It speaks to the game through the input device, as a pointer would. Where a thumb lands, the paddle glides over
 * without a swing; only then does moving the thumb swing it. Times are wall-clock ms.
 */

import './touchPad.css';
import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';
import { type Insets, loadPadAnchors, type PadAnchors, savePadAnchors } from '#device/padAnchors';
import { isNative } from '#device/platform';
import type { PadSide } from '#device/playerSettings';
import { makeElement } from '#elements/makeElement';
import { wallClockMs } from '#engine/wallClock';
import type { FrameView } from '#wire/engineProtocol';
import type { PadTable, TablePoint } from './PaddleAim';
import type { PointerInput } from './PointerInput';
import { drawPad } from './padDrawing';
import { areaToPad, type PadLayout, padLayout, padToArea } from './padLayout';
import { type PadPoint, type PadZone, padDecode, padEncode, padZone } from './padZone';
import { capturePointer, coalescedSamples, eventTime, onPointerMoves, releasePointer } from './pointerEvents';

type PadInput = Pick<PointerInput, 'feed' | 'pressAction' | 'releaseAction'>;

const { pad } = clientConfig;
const edges = ['top', 'right', 'bottom', 'left'] as const;

export class TouchPad {
  /**
   * Both go up in `feed` alone: a glide sample raises both, so the samples with a swing number
   * `fed - glide`.
   */
  readonly counts = { fed: 0, glide: 0 }; // samples, and those of them without a swing

  private readonly element: HTMLElement;
  private readonly dot = makeElement('div', { class: 'tp-dot', testid: 'touch-pad-dot' });
  private readonly probe = makeElement('div', { class: 'tp-safe-probe', 'aria-hidden': true });
  /**
   * Every listener of the pad hangs on this signal, so one abort in `dispose` takes them all off.
   */
  private readonly listening = new AbortController();

  /**
   * Keyed by screen size, as "800x400". Outside the native app it starts empty and nothing is
   * saved, so the grown insets last only as long as this object.
   */
  private readonly anchored: PadAnchors = isNative ? loadPadAnchors() : new Map();
  private zone = padZone(false);
  private side: PadSide = 'right';
  private visible = false;
  private layout: PadLayout | null = null;
  private picture: SVGSVGElement | null = null;

  /**
   * Pad places run from -1 to 1 each way, with y pointing up, toward the net.
   */
  private cur: PadPoint = { x: 0, y: -0.6 }; // last fed
  private pointerId: number | null = null; // the finger that holds the pad
  private thumb: PadPoint = { x: 0, y: -0.6 };
  /**
   * The raw place on the screen is kept beside `thumb`, because a new layout gives the same pixels
   * another place on the pad; `keepThumb` works it out again from here.
   */
  private readonly thumbPx = { x: 0, y: 0 };
  private glide: { readonly from: PadPoint; readonly start: number } | null = null;
  /**
   * Times for glides, landings and placements are raised to at least this, so they can't fall
   * behind a sample that was already fed.
   */
  private lastFedT = 0;
  /**
   * NaN equals nothing, itself included, so the first `moveDot` that has a layout is sure to write
   * the transform.
   */
  private readonly dotShown = { x: Number.NaN, y: Number.NaN }; // as drawn, px from the panel's corner
  private rally = false;

  constructor(
    layer: HTMLElement,
    private readonly input: PadInput,
  ) {
    this.element = makeElement(
      'div',
      { class: 'touch-pad', testid: 'touch-pad', hidden: true, 'aria-hidden': true },
      this.dot,
    );
    this.element.style.setProperty('--pad-rally-opacity', String(pad.rallyOpacity));
    layer.append(this.probe, this.element);
    this.listen();
  }

  get shown(): boolean {
    return this.visible;
  }

  get position(): PadPoint {
    return { ...this.cur };
  }

  get gliding(): boolean {
    return this.glide !== null;
  }

  describe(): { layout: PadLayout | null; zone: PadZone; side: PadSide } {
    const { layout, zone, side } = this;
    return { layout, zone, side };
  }

  /** What the paddle controller aims with while the pad drives it. */
  readonly decode: PadTable = (x, y) => padDecode(x, y, this.zone);

  /** The paddle keeps its place on the table; only the map around it changes. */
  setRoam(roam: boolean): void {
    const zone = padZone(roam);
    // Only the fourth entries of the two lists are compared. When both agree the map counts as
    // unchanged, and a glide under way isn't disturbed.
    if (zone.xs[3] === this.zone.xs[3] && zone.depths[3] === this.zone.depths[3]) return;
    // This has to come before `this.zone` is replaced: `decode` reads the current zone, and the
    // old pad place means the right spot on the table only in the old one.
    const point = padEncode(this.decode(this.cur.x, this.cur.y), zone);
    this.zone = zone;
    // While hidden, the pad only remembers the converted place and sends nothing to the input.
    if (!this.visible) {
      this.cur = point;
      return;
    }
    // The finger keeps its hold here. Its unmoved place now aims elsewhere on the table, so
    // `placeAt` feeds the converted point and then glides from there to the thumb.
    this.relayout(false);
    this.placeAt(point);
  }

  setSide(side: PadSide): void {
    if (side === this.side) return;
    this.side = side;
    this.relayout();
  }

  show(on: boolean): void {
    if (on === this.visible) return;
    // Set before `relayout`, which stops short of placing and drawing the panel while this is
    // false.
    this.visible = on;
    this.element.hidden = !on;
    document.documentElement.classList.toggle('pad-on', on);
    if (on) this.relayout();
    else this.release();
  }

  relayout(release = true): void {
    if (release) this.release();
    this.layout = padLayout(innerWidth, innerHeight, this.anchorInsets(), this.side);
    const { panel, portrait } = this.layout;
    const root = document.documentElement;
    // The root's variable and class are kept up to date even while the pad is hidden; only the
    // work on the panel itself waits until it is shown.
    root.style.setProperty('--pad-top', `${panel.top}px`);
    root.classList.toggle('pad-portrait', portrait);
    if (!this.visible) return;

    const { style, classList } = this.element;
    style.left = `${panel.left}px`;
    style.top = `${panel.top}px`;
    style.width = `${panel.width}px`;
    style.height = `${panel.height}px`;
    classList.toggle('portrait', portrait);
    classList.toggle('landscape', !portrait);
    classList.toggle('left', !portrait && this.side === 'left');
    this.picture?.remove();
    // Drawn anew each time, as its points depend on both the panel's size and the zone. It goes in
    // front of the other children, so the dot stays after it in the document.
    this.picture = drawPad(this.layout, this.zone);
    this.element.prepend(this.picture);
    this.keepThumb();
    this.moveDot(this.cur);
  }

  /** Once a frame: `tablePoint` is where the paddle really is. */
  tick(phase: FrameView['phase'] | null, tablePoint: Readonly<TablePoint> | null): void {
    if (!this.visible) return;
    // Keeps a glide running when the thumb holds still and sends no events, and also after it was
    // lifted: a short tap still brings the paddle all the way, as long as the pad is shown.
    this.advanceGlide(wallClockMs());
    const rally = phase === 'rally' || phase === 'toss';
    if (rally !== this.rally) {
      this.rally = rally;
      this.element.classList.toggle('rally', rally);
    }
    this.moveDot(tablePoint ? padEncode(tablePoint, this.zone) : this.cur);
  }

  /** Puts the paddle there without a swing. A thumb on the pad draws it back to itself. */
  placeAt(point: Readonly<PadPoint>): void {
    const t = Math.max(wallClockMs(), this.lastFedT);
    // A copy, because it stays behind as `cur` and as the start of the glide, and a later change
    // to the caller's object must not move either.
    const from = { ...point };
    this.feed(from, t, false);
    this.glide = this.pointerId === null ? null : { from, start: t };
  }

  /** Lets go of the finger. Its press ends when it is lifted. */
  release(): void {
    // Once `pointerId` is null, `onUp` and `onMove` ignore whatever this finger still sends, so
    // `releaseAction` isn't called from here.
    if (this.pointerId !== null) releasePointer(this.element, this.pointerId);
    this.pointerId = null;
    this.element.classList.remove('touching');
  }

  dispose(): void {
    // Goes first, since it also takes `pad-on` off the root element and lets go of the finger.
    this.show(false);
    this.listening.abort();
    this.element.remove();
    this.probe.remove();
  }

  private listen(): void {
    const { element } = this;
    const { signal } = this.listening;
    // Not passive, or `preventDefault` would have no effect on the touch events.
    const still = { signal, passive: false };
    const keepStill = (event: Event): void => event.preventDefault();
    element.addEventListener('pointerdown', this.onDown, { signal });
    onPointerMoves(element, this.onMove, signal);
    element.addEventListener('pointerup', this.onUp, { signal });
    element.addEventListener('pointercancel', this.onUp, { signal });
    element.addEventListener('lostpointercapture', this.onUp, { signal });
    element.addEventListener('touchstart', keepStill, still);
    element.addEventListener('touchmove', keepStill, still);
    element.addEventListener('contextmenu', keepStill, still);
  }

  private readonly onDown = (event: PointerEvent): void => {
    event.preventDefault();
    // The first finger owns the pad until it is lifted or released; further ones are ignored.
    if (this.pointerId !== null || !this.layout || !this.visible) return;
    this.pointerId = event.pointerId;
    capturePointer(this.element, event.pointerId);
    this.element.classList.add('touching');
    const t = Math.max(eventTime(event), this.lastFedT);
    this.readThumb(event);
    this.input.pressAction();
    // Starts where the paddle was last sent, and the call below feeds the first sample at once.
    // With a glide time above zero that sample is the old place itself, so landing causes no jump.
    this.glide = { from: { ...this.cur }, start: t };
    this.advanceGlide(t);
  };

  private readonly onMove = (event: PointerEvent): void => {
    if (event.pointerId !== this.pointerId) return;
    // One event may bundle several finer samples. Each is followed in turn with its own time; when
    // there are none, the event stands for itself.
    const samples = coalescedSamples(event);
    if (samples.length === 0) this.follow(event);
    else for (const sample of samples) this.follow(sample);
  };

  private readonly onUp = (event: PointerEvent): void => {
    // Lifting a captured finger brings `pointerup` and then `lostpointercapture`. The first one
    // clears `pointerId`, so the second stops here and the press is released once.
    if (event.pointerId !== this.pointerId) return;
    this.pointerId = null;
    this.element.classList.remove('touching');
    this.input.releaseAction();
  };

  private follow(event: PointerEvent): void {
    this.readThumb(event);
    // During a glide a move only shifts the goal. Swinging samples begin with the first move after
    // the glide has ended.
    if (this.glide) this.advanceGlide(eventTime(event));
    else this.feed(this.thumb, eventTime(event), true);
  }

  private readThumb({ clientX, clientY }: PointerEvent): void {
    if (!this.layout) return;
    this.thumbPx.x = clientX;
    this.thumbPx.y = clientY;
    // Replaced by a new object, never changed in place: `cur` may be this same object after a feed
    // and must keep the old value.
    this.thumb = areaToPad(clientX, clientY, this.layout.area);
  }

  /** The panel moved under a thumb that holds still. */
  private keepThumb(): void {
    if (this.pointerId === null || !this.layout) return;
    const { x, y } = this.thumb;
    this.thumb = areaToPad(this.thumbPx.x, this.thumbPx.y, this.layout.area);
    // Gliding from the present place keeps a shift of the layout from counting as a swing. If the
    // thumb's pad place came out the same, nothing is fed.
    if (this.thumb.x !== x || this.thumb.y !== y) this.placeAt(this.cur);
  }

  private advanceGlide(now: number): void {
    const { glide, thumb } = this;
    if (!glide) return;
    const t = Math.max(now, this.lastFedT);
    // A glide time of zero lands at once and avoids dividing by it. Halfway through, share is 0.5
    // and eased is 1 - 0.25 = 0.75: fast at first, slow at the end.
    const share = pad.glideMs > 0 ? clamp((t - glide.start) / pad.glideMs, 0, 1) : 1;
    if (share === 1) this.glide = null;
    const eased = 1 - (1 - share) ** 2;
    // The start is fixed but the goal is read afresh on each step, so a glide bends toward a thumb
    // that moves meanwhile.
    const { from } = glide;
    const x = from.x + (thumb.x - from.x) * eased;
    const y = from.y + (thumb.y - from.y) * eased;
    this.feed(share === 1 ? thumb : { x, y }, t, false);
  }

  /**
   * The pad's one way to the input, which keeps `cur`, `lastFedT` and the counts in step with what
   * was sent.
   */
  private feed(point: PadPoint, t: number, isMoved: boolean): void {
    this.cur = point;
    this.lastFedT = t;
    this.counts.fed += 1;
    if (!isMoved) this.counts.glide += 1;
    this.input.feed(point.x, point.y, t, isMoved);
  }

  /** Insets only grow for a screen size: where a system bar once was, it may come back over the pad. */
  private anchorInsets(): Insets {
    const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(this.probe);
    const key = `${innerWidth}x${innerHeight}`;
    const before = this.anchored.get(key);
    // An empty or unreadable padding counts as 0. With 48 stored and 0 measured now, 48 stays.
    const largest = (now: string, once = 0): number => Math.max(Number.parseFloat(now) || 0, once);
    const insets: Insets = {
      top: largest(paddingTop, before?.top),
      right: largest(paddingRight, before?.right),
      bottom: largest(paddingBottom, before?.bottom),
      left: largest(paddingLeft, before?.left),
    };
    this.anchored.set(key, insets);
    // The first visit to a screen size counts as growth, so it is saved even if all insets are 0.
    const hasGrown = !before || edges.some((edge) => insets[edge] !== before[edge]);
    if (isNative && hasGrown) savePadAnchors(this.anchored, key);
    return insets;
  }

  private moveDot(point: Readonly<PadPoint>): void {
    if (!this.layout) return;
    const { area, panel } = this.layout;
    // `padToArea` answers in screen px, while the dot is placed from the panel's corner. Steps of
    // half a pixel spare style writes for changes too small to see.
    const place = padToArea(point, area);
    const x = halfPx(place.x - panel.left);
    const y = halfPx(place.y - panel.top);
    const { dot, dotShown } = this;
    if (x === dotShown.x && y === dotShown.y) return;
    dotShown.x = x;
    dotShown.y = y;
    dot.style.transform = `translate(${x}px, ${y}px)`;
  }
}

/**
 * 10.3 becomes 10.5, and 10.2 becomes 10.
 */
const halfPx = (value: number): number => Math.round(value * 2) / 2;
