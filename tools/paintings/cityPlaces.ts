/** Roofs above a city. */
import { aboutPoint, fillDisc, radialGradient } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import {
  barrierTop,
  boards,
  fade,
  fence,
  fill,
  floor,
  floorTop,
  glow,
  height,
  type Pen,
  stars,
  underSky,
  width,
} from './scenery';

/** One row of towers with lit windows. */
function skyline(pen: Pen, random: Random, base: number, tallest: number, wall: number, lit: number): void {
  // Starts left of the picture so that the edge cuts through a tower. The step is at the end of
  // the body because it depends on the width drawn for this tower. Calls share one `random`, so a
  // draw added or removed here changes what is drawn after it.
  for (let x = -20; x < width; ) {
    const across = 46 + random() * 84;
    // Between 35% and 100% of the tallest: for 250 that is 87.5 to 250.
    const top = base - tallest * (0.35 + 0.65 * random());
    pen.fillStyle = fade(pen, top, base, cssColour(wall), cssFaded(wall, 1));
    pen.fillRect(x, top, across, base - top);
    // About 35% of towers get a mast. The second test sees only the rest, so about 26% get a block
    // on the roof and 39% stay plain.
    if (random() < 0.35) pen.fillRect(x + across / 2 - 2, top - 42, 4, 42);
    else if (random() < 0.4) pen.fillRect(x + across * 0.2, top - 16, across * 0.6, 16);
    // One colour for a whole tower: about 60% warm, 20% blue and 20% pink.
    const colour = random() < 0.6 ? 0xffc777 : random() < 0.5 ? 0x7fd7ff : 0xff8fc7;
    for (let wy = top + 12; wy < base - 8; wy += 15) {
      for (let wx = x + 7; wx < x + across - 9; wx += 12) {
        // About 42% of the windows are lit. The bounds of both loops leave a margin, so a window
        // of 6 by 8 doesn't stick out of its tower.
        if (random() > 0.42) continue;
        pen.fillStyle = cssFaded(colour, lit * (0.3 + 0.7 * random()));
        pen.fillRect(wx, wy, 6, 8);
      }
    }
    x += across + random() * 10;
  }
}

/** A roof above a city that doesn't sleep. */
function rooftop(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(311, [0x070b24, 0x1a1650, 0x5a2378, 0xb23c7c]);
  stars(pen, random, 240);
  // The haze lies behind the moon, so it has to come before the disc.
  glow(pen, 1130, 366, 250, 0xffb0cc, 0.45);
  pen.fillStyle = radialGradient(
    pen,
    [1108, 344, 10, 1130, 366, 86],
    [
      [0, '#f6d3c4'],
      [1, '#cf8aa4'],
    ],
  );
  fillDisc(pen, 1130, 366, 82);
  // Three rows from far to near, each lower, darker and more brightly lit. Their feet reach 10
  // below the top of the barrier, which is painted later and hides them.
  skyline(pen, random, barrierTop + 10, 250, 0x3a2262, 0.35);
  // Haze over the farthest row alone. After the next row it would wash that one out too and
  // flatten the distance between them.
  fill(pen, fade(pen, 380, barrierTop, 'rgba(190,60,130,0)', 'rgba(190,60,130,0.3)'), 380, barrierTop);
  skyline(pen, random, barrierTop + 10, 190, 0x1c1744, 0.65);
  skyline(pen, random, barrierTop + 10, 96, 0x0c0d28, 0.8);
  fill(pen, fade(pen, barrierTop, floorTop, '#151a3c', '#0c0f26'), barrierTop, floorTop);
  for (let x = 0; x < width; x += 128) {
    pen.fillStyle = 'rgba(120,170,255,0.12)';
    pen.fillRect(x + 8, barrierTop + 24, 112, floorTop - barrierTop - 48);
  }
  for (const y of [barrierTop + 6, floorTop - 12]) {
    // The wide pale band and the thin line share a middle at y + 3, so the light spreads evenly to
    // both sides.
    fill(pen, 'rgba(63,230,255,0.25)', y - 9, y + 15);
    fill(pen, '#7deeff', y, y + 6);
  }
  fill(pen, fade(pen, floorTop, height, '#1b2048', '#2a2f63'), floorTop);
  return canvas;
}

/** Evening on the tiles: chimneys, water towers, bulbs on a string. */
function barbecue(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(371, [0x3a4a7c, 0x9c6a8a, 0xf08a5a, 0xffc070]);
  glow(pen, 420, 470, 300, 0xffe0a0, 0.55);
  skyline(pen, random, barrierTop + 10, 170, 0xa4605e, 0.12);
  skyline(pen, random, barrierTop + 10, 110, 0x6e3a4a, 0.3);
  // Water towers and chimneys share this colour. Setting another fill between them would change
  // the chimneys.
  pen.fillStyle = '#3a2030';
  for (const [x, size] of [
    [250, 1],
    [1010, 0.8],
    [1370, 1.1],
  ] as const) {
    // Heights inside are counted upward from the barrier as negative numbers: the tank from -70 to
    // -168, the tip of the roof at -212. `size` scales them together, so at 0.8 the tip is about
    // 170 high. The legs run 4 into the tank and leave no gap.
    aboutPoint(pen, x, barrierTop, 0, () => {
      pen.scale(size, size);
      for (const leg of [-44, -16, 12, 40]) pen.fillRect(leg, -74, 6, 80);
      pen.beginPath();
      pen.roundRect(-54, -168, 108, 98, 6);
      pen.fill();
      pen.beginPath();
      pen.moveTo(-62, -166);
      pen.lineTo(0, -212);
      pen.lineTo(62, -166);
      pen.fill();
    });
  }
  for (let x = 60; x < width; x += 190 + random() * 90) {
    pen.fillRect(x, barrierTop - 62, 34, 70);
    pen.fillRect(x - 5, barrierTop - 70, 44, 10);
  }
  // The wire hangs in front of the chimneys and towers, and the fence comes after it.
  bulbs(pen, 350, 0xffd27a);
  fence(pen, 0x4a2c28, 0x8a5240, 0xb0705a, 96);
  floor(pen, 0x8c6a5c);
  return canvas;
}

/** Lamps on a sagging wire from one side to the other. */
function bulbs(pen: Pen, y: number, colour: number): void {
  const span = width / 3;
  // Three equal parabolas side by side. For y = 350 the wire is at 350 where it is held, 381.5 a
  // quarter of the way along and 392 in the middle.
  const sag = (x: number) => y + 42 * (1 - ((2 * (x % span)) / span - 1) ** 2);
  pen.strokeStyle = '#2a1820';
  pen.lineWidth = 3;
  pen.beginPath();
  // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
  for (let x = 0; x <= width; x += 16) pen.lineTo(x, sag(x));
  pen.stroke();
  // Lamps stand at multiples of 16, where the wire has a drawn point, so they hang exactly 10
  // below it.
  for (let x = 32; x < width; x += 64) {
    glow(pen, x, sag(x) + 10, 40, colour, 0.6);
    pen.fillStyle = '#d8a060'; // no brighter: a ball is a bright dot too
    fillDisc(pen, x, sag(x) + 10, 7);
  }
}

/** A great bridge over the harbour, an hour before midnight. */
function harbour(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(381, [0x04081c, 0x0a1a44, 0x123a6a, 0x1e6a8c]);
  stars(pen, random, 200);
  skyline(pen, random, 520, 120, 0x14305a, 0.55);
  // Cables and roadway share this height. The roadway is painted after the cables and covers their
  // lower ends.
  const deck = 474;
  pen.strokeStyle = '#8ab4d8';
  for (const tower of [420, 1116]) {
    pen.fillStyle = '#4a6c94';
    for (const side of [-22, 12]) pen.fillRect(tower + side, 322, 11, 210);
    for (const y of [330, 390, 448]) pen.fillRect(tower - 22, y, 44, 9);
    // Cables fan out from one point near the top of the tower. The inner ones of the two towers
    // stop at 750 and 786, which leaves a small gap in mid-span.
    for (let x = -330; x <= 330; x += 30) {
      pen.lineWidth = 1.6;
      pen.beginPath();
      pen.moveTo(tower, 326);
      pen.lineTo(tower + x, deck);
      pen.stroke();
    }
  }
  pen.fillStyle = '#3c5a80';
  pen.fillRect(0, deck, width, 12);
  for (let x = 12; x < width; x += 38) {
    glow(pen, x, deck - 3, 20, 0xffd890, 0.4);
    pen.fillStyle = '#b89a70';
    fillDisc(pen, x, deck - 3, 2);
  }
  // Water starts at 518, above the feet of the towers at 532 and of the city at 520, so both seem
  // to stand in it. It must follow them.
  fill(pen, fade(pen, 518, barrierTop, '#0c2c50', '#07182e'), 518, barrierTop);
  for (let i = 0; i < 210; i++) {
    // Streaks of light on the water. The three colours take turns, and strength, place and length
    // are drawn at random.
    pen.fillStyle = cssFaded([0xffd890, 0x7fd7ff, 0xff9ac0][i % 3], 0.12 + 0.3 * random());
    pen.fillRect(random() * width, 520 + random() * 42, 16 + random() * 46, 2.4);
  }
  boards(pen, 0x0c2444, 'rgba(255,216,144,0.55)');
  floor(pen, 0x2c4a6c);
  return canvas;
}

/**
 * The keys don't follow the function names: embers is the barbecue and fireworks the harbour. Go
 * by this table when looking for a picture.
 */
export const cityPlaces = {
  'background-rooftop': rooftop,
  'background-rooftop-embers': barbecue,
  'background-rooftop-fireworks': harbour,
};
