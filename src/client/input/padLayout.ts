/** Where the touch pad lies on the screen, in CSS px from its top left corner. */

import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';
import type { Insets } from '#device/padAnchors';
import type { PadSide } from '#device/playerSettings';
import type { PadPoint } from './padZone';

export interface PadRect {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

export interface PadLayout {
  readonly panel: PadRect;
  /**
   * Lies `insetPx` inside the panel on each side, so the thumb reaches the ends of the range
   * before it reaches the panel's edge.
   */
  readonly area: PadRect; // where the finger is read
  readonly portrait: boolean;
}

const { pad } = clientConfig;

export function padLayout(width: number, height: number, insets: Insets, side: PadSide): PadLayout {
  // A square screen counts as landscape.
  const portrait = height > width;
  const panel = portrait ? portraitPanel(width, height, insets) : landscapePanel(width, height, insets, side);
  const inset = pad.insetPx;
  // Width and height stay at least 1, because `areaToPad` divides by them.
  const area = {
    left: panel.left + inset,
    top: panel.top + inset,
    width: Math.max(1, panel.width - 2 * inset),
    height: Math.max(1, panel.height - 2 * inset),
  };
  return { panel, area, portrait };
}

function portraitPanel(width: number, height: number, insets: Insets): PadRect {
  const { heightFrac, minPx, maxPx, gutterPx, bottomPx } = pad.portrait;
  // The larger of gutter and inset counts, not their sum: an inset smaller than the gutter changes
  // nothing.
  const left = Math.max(gutterPx, insets.left);
  const right = Math.max(gutterPx, insets.right);
  const panelHeight = clamp(Math.round(height * heightFrac), minPx, maxPx);
  const top = height - Math.max(bottomPx, insets.bottom) - panelHeight;
  return { left, top, width: width - right - left, height: panelHeight };
}

function landscapePanel(width: number, height: number, insets: Insets, side: PadSide): PadRect {
  const { heightFrac, minPx, maxPx, aspect, maxWidthFrac, gutterPx, bottomPx } = pad.landscape;
  const panelHeight = clamp(Math.round(height * heightFrac), minPx, maxPx);
  // Whichever is narrower wins, so on a narrow screen the panel gives up its aspect rather than
  // cover too much of the width.
  const panelWidth = Math.round(Math.min(panelHeight * aspect, width * maxWidthFrac));
  const left =
    side === 'left' ? Math.max(gutterPx, insets.left) : width - Math.max(gutterPx, insets.right) - panelWidth;
  const top = height - Math.max(bottomPx, insets.bottom) - panelHeight;
  return { left, top, width: panelWidth, height: panelHeight };
}

/**
 * Left to right is -1 to 1 and top to bottom is 1 to -1. A quarter of the way across gives 2 *
 * 0.25 - 1 = -0.5. A finger outside the area counts as on its border, so a thumb that slides off
 * still aims.
 */
export function areaToPad(x: number, y: number, area: PadRect): PadPoint {
  return {
    x: 2 * clamp((x - area.left) / area.width, 0, 1) - 1,
    y: 1 - 2 * clamp((y - area.top) / area.height, 0, 1),
  };
}

/** The other way round. */
export function padToArea({ x, y }: Readonly<PadPoint>, area: PadRect): PadPoint {
  // Clamped as well, so a place beyond -1 to 1 is shown on the border. The way there and back is
  // exact only within the range.
  return {
    x: area.left + clamp((x + 1) / 2, 0, 1) * area.width,
    y: area.top + clamp((1 - y) / 2, 0, 1) * area.height,
  };
}
