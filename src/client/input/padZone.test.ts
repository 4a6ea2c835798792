/*
 * Checks the pad's geometry and the aim solver as plain functions, without a page. The layouts are
 * compared in whole px with the shipped config, so a change to the pad's settings there can alter
 * the expected numbers. The zones are sent from pad to table and back, and the solver is tried
 * against a small made-up camera.
 */
import { expect, it } from 'vitest';
import { solvePointerForTarget } from './aimSolver';
import { areaToPad, padLayout, padToArea } from './padLayout';
import { padDecode, padEncode, padStart, padZone } from './padZone';

const noInsets = { top: 0, right: 0, bottom: 0, left: 0 };

// In the third case the notch's 44 replaces the gutter at the left, and the bar's 21 replaces the
// 12 px below: 400 - 21 - 168 = 211.
it.each([
  {
    name: 'portrait',
    layout: padLayout(400, 800, noInsets, 'right'),
    panel: { left: 12, top: 550, width: 376, height: 240 },
  },
  {
    name: 'landscape',
    layout: padLayout(800, 400, noInsets, 'right'),
    panel: { left: 473, top: 220, width: 311, height: 168 },
  },
  {
    name: 'landscape, left, beside a notch and a bar',
    layout: padLayout(800, 400, { top: 0, right: 0, bottom: 21, left: 44 }, 'left'),
    panel: { left: 44, top: 211, width: 311, height: 168 },
  },
])('lies clear of the screen edges: $name', ({ layout, panel }) => {
  expect(layout.panel).toEqual(panel);
  // The area's top right corner, 10 px inside the panel, is pad place (1, 1).
  const corner = { x: panel.left + panel.width - 10, y: panel.top + 10 };
  expect(areaToPad(corner.x, corner.y, layout.area)).toEqual({ x: 1, y: 1 });
  expect(padToArea({ x: 1, y: 1 }, layout.area)).toEqual(corner);
});

it.each([
  { name: 'usual', zone: padZone(false), x: 1.6, near: 0.35, far: 2.8 },
  { name: 'roaming', zone: padZone(true), x: 1.9, near: 0, far: 1.37 + 2.4 },
])('maps the $name reach, its middle finely, there and back', ({ zone, x, near, far }) => {
  expect(padDecode(-1, 1, zone)).toEqual({ x: -x, depth: near });
  expect(padDecode(1, -1, zone).x).toBe(x);
  expect(padDecode(1, -1, zone).depth).toBeCloseTo(far, 9);
  // One point near the middle and two far out, so that different stretches of the zone are
  // covered.
  for (const point of [padStart(zone), { x: 0.93, y: -0.8 }, { x: -0.2, y: 0.9 }]) {
    const back = padEncode(padDecode(point.x, point.y, zone), zone);
    expect(back.x).toBeCloseTo(point.x, 9);
    expect(back.y).toBeCloseTo(point.y, 9);
  }
  // The same depth is expected of both zones, so roaming leaves the pad's centre where it was.
  expect(padDecode(0, 0, zone).depth).toBeCloseTo(1.517, 3);
  expect(padStart(zone).y).toBeCloseTo(-0.097, 3);
});

it('finds the place of the screen that aims at a place on the table', () => {
  // A camera 1.6 m up and 2.7 m back that looks down: lines toward the horizon run together.
  const project = (x: number, y: number) => {
    const down = 0.45 - 0.5 * y;
    return down <= 0 ? null : { x: (0.8 * x) / down, z: 2.7 - 0.7 / down };
  };
  // The answer can be worked out by hand: z 1.9 needs `down` = 0.7 / 0.8 = 0.875, so y is -0.85
  // and x about -0.77.
  const aim = solvePointerForTarget({ x: -0.7, z: 1.9 }, { x: 0, y: -0.6 }, project);
  const hit = aim && project(aim.x, aim.y);
  expect(hit?.x).toBeCloseTo(-0.7, 4);
  expect(hit?.z).toBeCloseTo(1.9, 4);
  // Starts above the horizon: `down` is 0.45 - 0.475, below zero, so the first projection already
  // fails.
  expect(solvePointerForTarget({ x: 0, z: 1 }, { x: 0, y: 0.95 }, project)).toBeNull();
});
