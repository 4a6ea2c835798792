/**
 * Buildings of stone, part by part, for the cities that live by their towers.
 *
 * A mason works in a frame of its own: x from the middle of the building, heights up from its foot. Each part is
 * rounded by the light from one side, so that a tower of ten parts needs no shadows drawn by hand.
 */
import { linearGradient } from '#paint/canvas';
import { cssColour, darken, lighten } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { fill, type Pen } from '../scenery';
import { brightEdge, type EdgeLight, layOver, newLayer } from './layers';

export interface Daylight extends EdgeLight {
  air?: string; // haze in front of what stands far away
}

type Span = readonly [from: number, to: number];

export class Mason {
  constructor(
    readonly pen: Pen,
    private readonly from: -1 | 1,
  ) {}

  /** Works at another place: x and foot on the picture, and how many pixels a unit has. */
  at(x: number, foot: number, scale: number, build: () => void): void {
    this.pen.save();
    this.pen.translate(x, foot);
    this.pen.scale(scale, -scale);
    build();
    this.pen.restore();
  }

  /** A colour that turns from the light into the shade between two edges: much on a round tower, little on a wall. */
  shaded(left: number, right: number, colour: number, depth = 0.3): CanvasGradient {
    const [lit, dark] = this.from < 0 ? [left, right] : [right, left];
    return linearGradient(
      this.pen,
      [lit, 0, dark, 0],
      [
        [0, cssColour(lighten(colour, 0.2 * depth))],
        [0.4, cssColour(colour)],
        [1, cssColour(darken(colour, 1 - 0.64 * depth))],
      ],
    );
  }

  /** A flat part that narrows from its foot to its top: a wall, a gable, a roof. */
  taper(x: number, half: number, topHalf: number, [from, to]: Span, colour: number, depth = 0.3): void {
    const path = `M${x - half} ${from}L${x - topHalf} ${to}H${x + topHalf}L${x + half} ${from}z`;
    this.outline(path, [x - half, x + half], colour, depth);
  }

  wall(x: number, half: number, heights: Span, colour: number): void {
    this.taper(x, half, half, heights, colour);
  }

  /** A round tower. */
  drum(x: number, half: number, heights: Span, colour: number): void {
    this.taper(x, half, half, heights, colour, 1);
  }

  /** A pointed roof or spire. */
  cone(x: number, half: number, heights: Span, colour: number): void {
    this.taper(x, half, 0, heights, colour, 1);
  }

  /** A dome; with a belly above 1 it swells over its foot. */
  dome(x: number, half: number, [from, to]: Span, colour: number, belly = 1): void {
    const shoulder = from + (to - from) * 0.55;
    const [out, near] = [half * belly, half * 0.55];
    this.outline(
      `M${x - half} ${from}C${x - out} ${shoulder} ${x - near} ${to} ${x} ${to}C${x + near} ${to} ${x + out} ${shoulder} ${x + half} ${from}z`,
      [x - half, x + half],
      colour,
      1,
    );
  }

  /** Any outline, as an SVG path in the mason's frame. It throws a shadow on the parts that stood there before. */
  outline(path: string, [left, right]: Span, colour: number, depth = 0.6): void {
    const shape = new Path2D(path);
    this.pen.save();
    this.pen.globalCompositeOperation = 'source-atop';
    this.pen.fillStyle = 'rgba(36,16,44,0.3)';
    this.pen.translate(-2.8 * this.from, -2);
    this.pen.fill(shape);
    this.pen.restore();
    this.pen.fillStyle = this.shaded(left, right, colour, depth);
    this.pen.fill(shape);
  }

  /** Openings in rows. `arched` rounds their heads: 0 not at all, 1 wholly. */
  windows(
    [left, right]: Span,
    [from, to]: Span,
    [columns, rows]: readonly [number, number],
    style: string,
    arched = 0,
  ): void {
    const [across, tall] = [(right - left) / columns, (to - from) / rows];
    this.pen.fillStyle = style;
    for (let row = 0; row < rows; row++)
      for (let column = 0; column < columns; column++) {
        this.pen.beginPath();
        const radius = arched * across * 0.25;
        this.pen.roundRect(
          left + across * (column + 0.25),
          from + tall * (row + 0.18),
          across * 0.5,
          tall * 0.64,
          [0, 0, radius, radius],
        );
        this.pen.fill();
      }
  }
}

/** Builds on a layer of its own, which gets its bright edge and its air, and goes over the picture. */
export function raise(pen: Pen, light: Daylight, build: (mason: Mason) => void): void {
  const layer = newLayer();
  build(new Mason(layer, light.from));
  const edge = brightEdge(layer, light);
  layer.globalCompositeOperation = 'source-atop';
  layer.drawImage(edge, 0, 0);
  if (light.air) fill(layer, light.air);
  layOver(pen, layer, light);
}

interface Street {
  from: number;
  to: number;
  foot: number | ((x: number) => number); // on the picture
  tall: number; // of the walls
  walls: readonly number[];
  roofs: readonly number[];
  pane: string; // windows without a lamp
  lamp: string;
  lit: number; // share of windows with one
}

/** A row of old houses, wall to wall, each with its own height and roof. */
export function houses(mason: Mason, random: Random, street: Street): void {
  const pick = <T>(from: readonly T[]) => from[Math.floor(random() * from.length)];
  for (let x = street.from; x < street.to; ) {
    const half = street.tall * (0.3 + 0.25 * random());
    const wall = street.tall * (0.72 + 0.35 * random());
    const foot = typeof street.foot === 'number' ? street.foot : street.foot(x + half);
    mason.at(x + half, foot, 1, () => {
      mason.wall(0, half, [-20, wall], pick(street.walls));
      const roof = pick(street.roofs);
      if (random() < 0.4) mason.taper(0, half + 1.5, 0, [wall, wall + half * 0.95], roof);
      else mason.taper(0, half + 1.5, half * 0.72, [wall, wall + half * 0.6], roof);
      mason.wall(half * 0.5, 2.5, [wall, wall + half * 0.85], darken(roof, 0.6));
      const columns = Math.max(2, Math.round(half / 5));
      const rows = Math.max(2, Math.round(wall / 14));
      for (let row = 0; row < rows; row++)
        for (let column = 0; column < columns; column++) {
          const left = -half + 2 + ((2 * half - 4) * column) / columns;
          const from = wall - ((row + 1) * wall) / rows;
          mason.windows(
            [left, left + (2 * half - 4) / columns],
            [from, from + wall / rows],
            [1, 1],
            random() < street.lit ? street.lamp : street.pane,
          );
        }
    });
    x += 2 * half;
  }
}
