/** Places under a roof, or with a crowd. */
import { fillDisc, linearGradient, makeCanvas } from '#paint/canvas';
import { cssColour, darken, lighten } from '#paint/colours';
import { paintRandom, type Random } from '#paint/seeds';
import {
  barrierTop,
  blurred,
  boards,
  fade,
  fill,
  floor,
  floorTop,
  glow,
  height,
  type Pen,
  penOf,
  stoneWall,
  underSky,
  width,
} from './scenery';

/**
 * Picked with equal chance, so listing a colour twice would make it twice as common.
 */
const shirtsOfFans = [0x8d3a3f, 0x345c94, 0x9b7d42, 0x5a6273, 0x3b7a6c, 0x6e4b86, 0x98683c, 0x44506a];
const skins = [0xc99a7a, 0x8a5c41, 0xe0b594, 0x5e3d2c];
const hairs = [0x2b1d16, 0x14110f, 0x6b4a2b, 0x8a8580];

/** Tiers of spectators from this height down to the barrier, dim so that the ball stands out. */
function crowd(pen: Pen, random: Random, top: number, shirts: readonly number[]): void {
  // Painted from the back row to the front, so that nearer people cover those behind. There must
  // be at least two rows, as `t` divides by rows - 1.
  const rows = 8;
  const oneOf = (colours: readonly number[]) => colours[Math.floor(random() * colours.length)];
  for (let row = 0; row < rows; row++) {
    const t = row / (rows - 1);
    const size = 12 + 9 * t;
    // The power sets the back rows closer together. From a top of 268 the first gap is about 32
    // pixels and the last about 42, and the front row is at 538 whatever the top.
    const y = top + (538 - top) * t ** 1.1;
    blurred(pen, 2.6 - 1.5 * t, (layer) => {
      const paint = (colour: number) => {
        // Squaring keeps the back rows much dimmer than the front: the factor goes from about 0.12
        // to 0.72.
        layer.fillStyle = cssColour(darken(colour, (0.35 + 0.5 * t) ** 2));
      };
      paint(0x141b2e);
      // A dark band behind this row's shoulders, which closes the gaps between its people and
      // covers the bodies of the row behind.
      layer.fillRect(0, y + size * 1.9, width, 60);
      // A body is 2.1 sizes wide and the next is at least 2.35 on, so neighbours never overlap.
      // The row starts and ends beyond the picture, so people are cut off at its edges.
      for (let x = -size + random() * 20; x < width + size; x += size * (2.35 + random() * 0.5)) {
        // About one in eight rises 0.8 of a size above the row; the others vary by at most 0.2 up
        // or down.
        const head = y + (random() < 0.12 ? -size * 0.8 : (random() - 0.5) * size * 0.4);
        paint(oneOf(shirts));
        layer.beginPath();
        layer.roundRect(x - size * 1.05, head + size * 0.85, size * 2.1, size * 3.2, size * 0.8);
        layer.fill();
        paint(oneOf(skins));
        fillDisc(layer, x, head, size * 0.78);
        paint(oneOf(hairs));
        layer.beginPath();
        // From just below one ear over the top to the other. It is a little wider than the head
        // and must come after it, or the face would cover the hair.
        layer.arc(x, head - 1, size * 0.82, Math.PI * 0.95, Math.PI * 2.05);
        layer.fill();
      }
    });
  }
}

/** A packed hall under its lamps. */
function hall(): HTMLCanvasElement {
  const { canvas } = makeCanvas(width, height);
  const pen = penOf(canvas);
  const random = paintRandom(301);
  fill(pen, fade(pen, 0, barrierTop, '#0b0f1c', '#1d2740'));
  for (let beam = 0; beam < 9; beam++) {
    const x = (beam + 0.5) * (width / 9);
    pen.strokeStyle = '#26324d';
    pen.lineWidth = 7;
    // One section of roof truss: an upper and a lower bar, and two struts that meet at the middle
    // of the lower one, right above the lamp.
    for (const [x0, y0, x1, y1] of [
      [x - 85, 96, x + 85, 96],
      [x - 85, 130, x + 85, 130],
      [x - 85, 96, x, 130],
      [x, 130, x + 85, 96],
    ] as const) {
      pen.beginPath();
      pen.moveTo(x0, y0);
      pen.lineTo(x1, y1);
      pen.stroke();
    }
    glow(pen, x, 150, 170, 0xcfe0ff, 0.5);
    pen.fillStyle = '#f2f6ff';
    pen.fillRect(x - 40, 142, 80, 12);
    // The beam fades to nothing at y = 520, where its shape also ends, so no lower edge shows. It
    // widens from 80 to 300 pixels on the way.
    pen.fillStyle = linearGradient(
      pen,
      [0, 154, 0, 520],
      [
        [0, 'rgba(190,212,255,0.17)'],
        [1, 'rgba(190,212,255,0)'],
      ],
    );
    pen.beginPath();
    pen.moveTo(x - 40, 154);
    pen.lineTo(x + 40, 154);
    pen.lineTo(x + 150, 520);
    pen.lineTo(x - 150, 520);
    pen.fill();
  }
  // Painted after the lamps, so the beams seem to fall behind the stands.
  crowd(pen, random, 268, shirtsOfFans);
  boards(pen, 0x15356e, 'rgba(207,227,255,0.5)');
  fill(pen, fade(pen, floorTop, height, '#6a2230', '#8d3040'), floorTop);
  return canvas;
}

/** Bricks, cigar smoke and bare bulbs. */
function boxingHall(): HTMLCanvasElement {
  const { canvas } = makeCanvas(width, height);
  const pen = penOf(canvas);
  const random = paintRandom(351);
  // This is the mortar: it shows through the 4 pixels left between the bricks.
  fill(pen, '#1c100c');
  for (let y = 0, row = 0; y < 420; y += 22, row++) {
    // Odd rows start half a brick to the left, so the joints don't line up from row to row.
    for (let x = -30 * (row % 2); x < width; x += 60) {
      pen.fillStyle = cssColour(darken(0x8a4630, 0.25 + 0.45 * random()));
      pen.fillRect(x + 2, y + 2, 56, 18);
    }
  }
  for (let x = 96; x < width; x += 224) {
    pen.fillStyle = '#0e0a0c';
    pen.beginPath();
    // The corner radius is half the width of 92, which makes the top a half circle.
    pen.roundRect(x - 46, 96, 92, 190, [46, 46, 0, 0]);
    pen.fill();
    pen.fillStyle = 'rgba(255,190,110,0.16)';
    // Four panes of 34 by 68, set so that bars 8 wide and 10 high of the dark window stay between
    // them.
    for (const [dx, dy] of [
      [-38, 130],
      [4, 130],
      [-38, 208],
      [4, 208],
    ])
      pen.fillRect(x + dx, dy, 34, 68);
  }
  crowd(pen, random, 372, [0x5a4638, 0x6e5a40, 0x3c3a3c, 0x7a3a30, 0x4c5648]);
  // The lamps come after the crowd and so hang in front of it. Each is built up in order: cord,
  // glow, shade, then the bulb, which shows below the shade's edge at 358.
  for (let i = 0; i < 7; i++) {
    const x = (i + 0.5) * (width / 7);
    pen.fillStyle = '#0c0908';
    pen.fillRect(x - 1.5, 0, 3, 336);
    glow(pen, x, 356, 190, 0xffb85a, 0.6);
    pen.fillStyle = '#2c3a34';
    pen.beginPath();
    pen.moveTo(x - 12, 332);
    pen.lineTo(x + 12, 332);
    pen.lineTo(x + 42, 358);
    pen.lineTo(x - 42, 358);
    pen.fill();
    pen.fillStyle = '#ffe3a8';
    fillDisc(pen, x, 360, 9);
  }
  boards(pen, 0x6a1c1e, 'rgba(255,214,150,0.5)');
  floor(pen, 0x8a6a48);
  return canvas;
}

/** An arena of old stone, lit by braziers. */
function colosseum(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(361, [0x1a0a16, 0x4a1420, 0x9c3018, 0xe0742a]);
  // The lower tier starts at 442, where the upper one ends (330 + 112).
  for (const [top, tall, apart, stone] of [
    [330, 112, 118, 0x5a3a34],
    [442, 124, 146, 0x77503f],
  ] as const) {
    fill(pen, fade(pen, top, top + tall, cssColour(stone), cssColour(darken(stone, 0.5))), top, top + tall);
    fill(pen, cssColour(lighten(stone, 0.12)), top, top + 9);
    for (let x = apart / 2; x < width + apart; x += apart) {
      pen.fillStyle = '#1c0c10';
      pen.beginPath();
      // The arch runs 24 pixels past the foot of its tier. For the upper tier the lower one,
      // painted next, covers that part, so the order of the two matters.
      pen.roundRect(x - apart * 0.3, top + 24, apart * 0.6, tall, [apart * 0.3, apart * 0.3, 0, 0]);
      pen.fill();
      glow(pen, x, top + tall - 8, apart * 0.34, 0xff7a2a, 0.2 + 0.5 * random());
    }
  }
  for (const x of [150, 480, 1056, 1386]) {
    glow(pen, x, 478, 170, 0xff8a2a, 0.75);
    // From the widest and darkest flame to the narrowest and brightest, each over the one before.
    // The tips lean right by a fifth of `wide`: 6 pixels for the first.
    for (const [colour, wide, tall] of [
      [0xff5a14, 30, 92],
      [0xffa02a, 20, 64],
      [0xffe08a, 10, 38],
    ] as const) {
      pen.fillStyle = cssColour(colour);
      pen.beginPath();
      pen.moveTo(x - wide, 512);
      pen.quadraticCurveTo(x - wide, 512 - tall * 0.5, x + wide * 0.2, 512 - tall);
      pen.quadraticCurveTo(x + wide, 512 - tall * 0.45, x + wide, 512);
      pen.fill();
    }
    // The bowl starts at 508, above the flames' foot at 512, and is painted later, so it hides
    // their flat lower ends.
    pen.fillStyle = '#1c1214';
    pen.beginPath();
    pen.moveTo(x - 42, 508);
    pen.lineTo(x + 42, 508);
    pen.lineTo(x + 14, 540);
    pen.lineTo(x + 10, 566);
    pen.lineTo(x - 10, 566);
    pen.lineTo(x - 14, 540);
    pen.fill();
  }
  stoneWall(pen, random, 0x8a6250);
  floor(pen, 0xb88a5a);
  return canvas;
}

export const hallPlaces = {
  'background-hall': hall,
  'background-hall-haze': boxingHall,
  'background-hall-fire': colosseum,
};
