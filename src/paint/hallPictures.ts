/**
 * What the lamps and people of a club brought into the hall, as two sheer pictures: one hangs before the bricks,
 * one lies on the boards. Metres, from the middle of the wall's foot or of the table.
 *
 * Behind the table, where the ball flies, there is nothing but dark panelling and dim bricks.
 */
import type { Texture } from 'three';
import {
  aboutPoint,
  canvasTexture,
  clipped,
  fillDisc,
  linearGradient,
  makeCanvas,
  radialGradient,
} from './canvas';
import { black, cssFaded } from './colours';

type Pen = CanvasRenderingContext2D;

/** `origin`: where the picture's own lies on the surface, from 0 at its foot to 1. */
export const hallWall = { width: 20, height: 8, origin: 0 };
export const hallFloor = { width: 20, height: 20, origin: 0.5 };

export const wallDistance = 9; // to either side of the table's middle

/** They stand before the wall at −z, and turned about the table before the other one. */
export const hallBenches = [
  { x: -7.4, z: 0.3 - wallDistance },
  { x: 7.9, z: 0.3 - wallDistance },
] as const;

const panelHeight = 1.15;
const lampLight = 0xffc070;

/** Beyond its edges the picture goes on as it ends. */
export function hallWallTexture(): Texture {
  return canvasTexture(paintWall);
}

function paintWall(): HTMLCanvasElement {
  const scale = 64; // px a metre
  const { width, height } = hallWall;
  const { canvas, context: pen } = makeCanvas(width * scale, height * scale);
  pen.scale(scale, -scale);
  pen.translate(width / 2, -height);
  dusk(pen);
  for (const x of [-2.7, 2.7]) hangingLamp(pen, x, 4.3);
  clock(pen, 0, 3.7);
  panelling(pen);
  for (const [x, poster] of [
    [-8.9, struck],
    [-7.3, overNet],
    [-5.7, crossed],
    [-4.1, whirl],
    [4.1, crossed],
    [5.7, struck],
    [7.3, whirl],
  ] as const) {
    pictureLight(pen, x, 2.44);
    aboutPoint(pen, x, 1.9, 0, () => framed(pen, poster));
  }
  return canvas;
}

/** The hall is high, and its lamps hang low. */
function dusk(pen: Pen): void {
  const { width, height } = hallWall;
  pen.fillStyle = linearGradient(
    pen,
    [0, 0, 0, height],
    [
      [0.14, black(0.42)],
      [0.45, black(0.4)],
      [1, 'rgba(14,8,8,0.86)'],
    ],
  );
  pen.fillRect(-width / 2, 0, width, height);
}

/** Soft to its edge: light on the bricks, or a shadow. */
function spot(
  pen: Pen,
  [x, y]: readonly [number, number],
  [across, high]: readonly [number, number], // half of it
  colour: number,
  strength: number,
): void {
  aboutPoint(pen, x, y, 0, () => {
    pen.scale(across, high);
    pen.fillStyle = radialGradient(
      pen,
      [0, 0, 0, 0, 0, 1],
      [
        [0, cssFaded(colour, strength)],
        [0.4, cssFaded(colour, strength * 0.45)],
        [1, cssFaded(colour, 0)],
      ],
    );
    fillDisc(pen, 0, 0, 1);
  });
}

function hangingLamp(pen: Pen, x: number, y: number): void {
  spot(pen, [x, y - 1], [3.4, 2.3], lampLight, 0.42);
  pen.fillStyle = '#0c0b0c';
  pen.fillRect(x - 0.015, y, 0.03, hallWall.height - y);
  aboutPoint(pen, x, y, 0, () => {
    pen.fillStyle = '#ffd99a';
    pen.fill(new Path2D('M-0.3 0.02A0.3 0.07 0 0 0 0.3 0.02z'));
    pen.fillStyle = linearGradient(
      pen,
      [-0.42, 0, 0.42, 0],
      [
        [0, '#2f6a58'],
        [0.35, '#3f8a70'],
        [1, '#12332c'],
      ],
    );
    pen.fill(new Path2D('M-0.42 0C-0.4 0.22 -0.16 0.26 -0.1 0.42H0.1C0.16 0.26 0.4 0.22 0.42 0z'));
  });
}

function clock(pen: Pen, x: number, y: number): void {
  pen.fillStyle = '#7a5232';
  fillDisc(pen, x, y, 0.45);
  pen.fillStyle = '#17120f';
  fillDisc(pen, x, y, 0.4);
  pen.strokeStyle = '#b89a70';
  pen.lineCap = 'round';
  for (let hour = 0; hour < 12; hour++)
    aboutPoint(pen, x, y, (hour * Math.PI) / 6, () => {
      pen.lineWidth = hour % 3 === 0 ? 0.04 : 0.02;
      pen.stroke(new Path2D('M0 0.29V0.34'));
    });
  for (const [angle, length, width] of [
    [-0.9, 0.19, 0.05],
    [0.95, 0.27, 0.035],
  ])
    aboutPoint(pen, x, y, angle, () => {
      pen.lineWidth = width;
      pen.stroke(new Path2D(`M0 -0.04V${length}`));
    });
}

/** Painted boards between a skirting and a rail. */
function panelling(pen: Pen): void {
  const half = hallWall.width / 2;
  const across = (from: number, to: number, colour: string | CanvasGradient) => {
    pen.fillStyle = colour;
    pen.fillRect(-half, from, 2 * half, to - from);
  };
  across(
    0,
    panelHeight,
    linearGradient(
      pen,
      [0, 0, 0, panelHeight],
      [
        [0, '#0d2429'],
        [1, '#1b434a'],
      ],
    ),
  );
  for (let x = 0.4 - half; x < half; x += 0.8) {
    pen.fillStyle = black(0.4);
    pen.fillRect(x - 0.02, 0.2, 0.03, panelHeight - 0.2);
    pen.fillStyle = 'rgba(150,210,210,0.1)';
    pen.fillRect(x + 0.01, 0.2, 0.02, panelHeight - 0.2);
  }
  across(0, 0.17, '#24140d');
  across(0.15, 0.18, '#5b3822');
  across(panelHeight - 0.07, panelHeight, black(0.35));
  across(panelHeight, panelHeight + 0.08, '#6d4327');
  across(panelHeight + 0.06, panelHeight + 0.08, '#9a6a40');
}

/** A small brass lamp that leans over a picture. */
function pictureLight(pen: Pen, x: number, y: number): void {
  spot(pen, [x, y - 0.45], [0.95, 1], lampLight, 0.5);
  pen.fillStyle = '#3b2a18';
  pen.fillRect(x - 0.25, y, 0.5, 0.06);
  pen.fillStyle = '#ffd48c';
  pen.fillRect(x - 0.23, y - 0.02, 0.46, 0.025);
}

const sheet = { half: 0.36, tall: 0.46 }; // from its middle to its edges

function framed(pen: Pen, paint: (pen: Pen) => void): void {
  const { half, tall } = sheet;
  const paper = new Path2D();
  paper.rect(-half, -tall, 2 * half, 2 * tall);
  pen.fillStyle = black(0.45);
  pen.fillRect(-half - 0.02, -tall - 0.09, 2 * half + 0.1, 2 * tall + 0.1);
  pen.fillStyle = '#1a100b';
  pen.fillRect(-half - 0.045, -tall - 0.045, 2 * half + 0.09, 2 * tall + 0.09);
  clipped(pen, paper, () => paint(pen));
  pen.fillStyle = linearGradient(
    pen,
    [0, tall, 0, -tall],
    [
      [0, 'rgba(255,214,150,0.22)'],
      [0.5, black(0)],
      [1, black(0.35)],
    ],
  );
  pen.fill(paper);
}

function ground(pen: Pen, colour: string): void {
  pen.fillStyle = colour;
  pen.fillRect(-sheet.half, -sheet.tall, 2 * sheet.half, 2 * sheet.tall);
}

function paddle(pen: Pen, x: number, y: number, angle: number, size: number, rubber: string): void {
  aboutPoint(pen, x, y, angle, () => {
    pen.scale(size, size);
    pen.fillStyle = '#b07a45';
    pen.fillRect(-0.14, -1.75, 0.28, 1);
    pen.fillStyle = rubber;
    fillDisc(pen, 0, 0, 1);
    pen.fillStyle = '#b07a45';
    pen.fill(new Path2D('M-0.62 -0.79Q0 -0.45 0.62 -0.79Q0 -1.2 -0.62 -0.79z'));
  });
}

/** The whirl of the game's own sign. */
function whirl(pen: Pen): void {
  ground(pen, '#16304a');
  pen.strokeStyle = '#8ea6c8';
  pen.lineCap = 'round';
  pen.lineWidth = 0.045;
  for (let turn = 0; turn < 5; turn++) {
    const half = 0.27 - 0.05 * turn;
    const y = 0.27 - 0.11 * turn;
    pen.stroke(new Path2D(`M${-half} ${y}Q0 ${y - 0.09} ${half} ${y}`));
  }
  pen.fillStyle = '#c8982a';
  fillDisc(pen, -0.03, -0.3, 0.05);
}

function crossed(pen: Pen): void {
  ground(pen, '#a87530');
  paddle(pen, -0.13, 0.13, 0.5, 0.2, '#1c1c22');
  paddle(pen, 0.13, 0.13, -0.5, 0.2, '#962220');
}

/** A low sun behind the net. */
function overNet(pen: Pen): void {
  ground(pen, '#7a2626');
  pen.fillStyle = '#c88a4c';
  fillDisc(pen, 0.08, 0.1, 0.2);
  pen.fillStyle = '#123630';
  pen.fill(new Path2D('M-0.36 -0.46L-0.2 -0.12H0.2L0.36 -0.46z'));
  pen.fillStyle = '#bfa984';
  pen.fillRect(-0.34, -0.2, 0.68, 0.03);
  pen.fillRect(-0.008, -0.46, 0.016, 0.34);
}

function struck(pen: Pen): void {
  ground(pen, '#1b4e48');
  pen.fillStyle = 'rgba(224,190,120,0.3)';
  pen.fill(new Path2D('M-0.36 -0.46L0.2 0.24L0.26 0.18z'));
  paddle(pen, -0.06, -0.05, -0.7, 0.22, '#a02c26');
  pen.fillStyle = '#c8982a';
  fillDisc(pen, 0.22, 0.25, 0.055);
}

export function hallFloorTexture(): Texture {
  return canvasTexture(paintFloor);
}

/** The court stays bare wood, with stained boards around it. Its light is the table's, and ends at the walls. */
function paintFloor(): HTMLCanvasElement {
  const scale = 40;
  const { width, height } = hallFloor;
  const { canvas, context: pen } = makeCanvas(width * scale, height * scale);
  pen.scale(scale, scale);
  pen.translate(width / 2, height / 2);
  const court = new Path2D();
  court.rect(-width / 2, -height / 2, width, height);
  court.roundRect(-3.4, -6.4, 6.8, 12.8, 0.3);
  pen.fillStyle = 'rgba(6,66,80,0.81)';
  pen.fill(court, 'evenodd');
  pen.strokeStyle = 'rgba(230,196,150,0.5)';
  pen.lineWidth = 0.05;
  pen.strokeRect(-3.4, -6.4, 6.8, 12.8);
  pen.fillStyle = radialGradient(
    pen,
    [0, 0, 2, 0, 0, 10],
    [
      [0, black(0)],
      [1, black(0.3)],
    ],
  );
  pen.fillRect(-width / 2, -height / 2, width, height);
  pen.fillStyle = linearGradient(
    pen,
    [0, -wallDistance, 0, wallDistance],
    [
      [0, black(0.6)],
      [0.02, black(0.3)],
      [0.07, black(0)],
      [0.93, black(0)],
      [0.98, black(0.3)],
      [1, black(0.6)],
    ],
  );
  pen.fillRect(-width / 2, -height / 2, width, height);
  for (const { x, z } of hallBenches)
    for (const side of [1, -1]) spot(pen, [side * x, side * z], [1.5, 0.6], 0x000000, 0.8);
  return canvas;
}
