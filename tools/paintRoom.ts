/**
 * Paints the pictures of the detailed room: `npx tsx tools/paintRoom.ts`.
 *
 * Floor and wall are height fields: the colour knows boards, bricks and joints, and the normal map is the slope of the
 * same field (green is up). The light of the hall is a picture of all directions.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { type LinearColour, linearToSrgbByte, mixLight, scaleLight, srgbToLinear } from '#paint/colours';
import { paintRandom, type Random } from '#paint/seeds';
import { findBrowser } from '../tests/findBrowser.mjs';
import { clamp01, smooth } from './paintings/fields';
import { encodeWebp, type Field, paintPixels, tileNoise } from './tilePainting';

const size = 1024;
const folder = new URL('../src/render/pbrRoom/pictures/', import.meta.url);

interface Surface {
  tileM: number; // edge of the picture
  slopeQuality: number; // of the normal map: 1 for a polished surface, which shows every flaw
  height: Field; // m
  colour(u: number, v: number): LinearColour;
}

/** Oiled oak boards of 12 cm, which run down the picture. */
function woodFloor(random: Random): Surface {
  const tileM = 1.7;
  const columns = 14;
  const boards = Array.from({ length: columns }, () => {
    const joint = random();
    return { joint, length: 0.4 + 0.2 * random(), tones: [random(), random()], shifts: [random(), random()] };
  });
  const waves = tileNoise(random, 9, 3);
  const rings = tileNoise(random, 110, 4);
  const fibres = tileNoise(random, 420, 12);
  const pores = tileNoise(random, 512, 40);
  const wear = tileNoise(random, 5, 5);
  const pale = srgbToLinear(0xd6a970);
  const deep = srgbToLinear(0xa5764a);
  const dark = srgbToLinear(0x4a3220);

  const at = (u: number, v: number) => {
    const across = u * columns;
    const board = boards[Math.floor(across) % columns];
    const along = (((v - board.joint) % 1) + 1) % 1;
    const second = along >= board.length;
    const start = second ? board.length : 0;
    const end = second ? 1 : board.length;
    const toSide = (Math.min(across % 1, 1 - (across % 1)) / columns) * tileM;
    const toEnd = Math.min(along - start, end - along) * tileM;
    return {
      toJoint: Math.min(toSide, toEnd),
      tone: board.tones[Number(second)],
      shift: board.shifts[Number(second)],
    };
  };
  const grain = (u: number, v: number, shift: number) => {
    const bent = u + shift + 0.018 * waves(u + shift, v + shift);
    return 0.65 * rings(bent, v + shift) + 0.35 * fibres(bent, v);
  };
  return {
    tileM,
    slopeQuality: 1,
    height(u, v) {
      const { toJoint, shift } = at(u, v);
      return 0.0011 * smooth(0.0004, 0.0032, toJoint) + 0.00012 * grain(u, v, shift);
    },
    colour(u, v) {
      const { toJoint, tone, shift } = at(u, v);
      const share = 0.55 * grain(u, v, shift) + 0.45 * tone;
      const pore = 0.35 * smooth(0.72, 1, pores(u + shift, v));
      const wood = scaleLight(mixLight(pale, deep, share), (1 - pore) * (0.92 + 0.16 * wear(u, v)));
      return mixLight(dark, wood, smooth(0.0006, 0.0026, toJoint));
    },
  };
}

/** Old red bricks in a running bond: 8 in a course, 20 courses. */
function brickWall(random: Random): Surface {
  const tileM = 1.6;
  const perCourse = 8;
  const courses = 20;
  const bricks = Array.from({ length: perCourse * courses }, () => ({ tone: random(), light: random() }));
  const edges = tileNoise(random, 90, 90);
  const grit = tileNoise(random, 320, 320);
  const stains = tileNoise(random, 28, 28);
  const pits = tileNoise(random, 150, 150);
  const red = srgbToLinear(0x7f4833);
  const brown = srgbToLinear(0x713e2d);
  const pale = srgbToLinear(0x8b573d);
  const mortar = srgbToLinear(0x836e5a);

  const at = (u: number, v: number) => {
    const down = v * courses;
    const course = Math.floor(down) % courses;
    const along = (u * perCourse + (course % 2) / 2) % perCourse;
    const toHead = (Math.min(along % 1, 1 - (along % 1)) / perCourse) * tileM;
    const toBed = (Math.min(down % 1, 1 - (down % 1)) / courses) * tileM;
    const corner = 0.006; // rounded
    const inX = Math.max(0, 0.0055 + corner - toHead);
    const inY = Math.max(0, 0.0055 + corner - toBed);
    const inside = corner - Math.hypot(inX, inY) + 0.004 * (edges(u, v) - 0.5);
    return { inside, brick: bricks[course * perCourse + Math.floor(along)] };
  };
  return {
    tileM,
    slopeQuality: 0.9,
    height(u, v) {
      const { inside } = at(u, v);
      const face = smooth(-0.001, 0.005, inside);
      const rough = 0.0012 * (stains(u, v) + 0.5 * edges(u, v)) - 0.0014 * smooth(0.78, 0.95, pits(u, v));
      return 0.006 * face + rough * (0.4 + 0.6 * face);
    },
    colour(u, v) {
      const { inside, brick } = at(u, v);
      const burnt = mixLight(
        red,
        brick.tone < 0.6 ? brown : pale,
        brick.tone < 0.6 ? brick.light : 0.6 * brick.light,
      );
      const shade =
        (0.78 + 0.3 * stains(u, v)) * (0.9 + 0.2 * grit(u, v)) * (1 - 0.4 * smooth(0.78, 0.95, pits(u, v)));
      const joint = scaleLight(
        mortar,
        (0.75 + 0.3 * grit(u, v)) * (0.72 + 0.28 * smooth(-0.006, 0, -inside)),
      );
      return mixLight(joint, scaleLight(burnt, shade), smooth(-0.0005, 0.0012, inside));
    },
  };
}

function colourPicture({ colour }: Surface): Uint8Array {
  return paintPixels(size, (u, v) => colour(u, v).map((light) => linearToSrgbByte(clamp01(light))));
}

function normalPicture({ height, tileM }: Surface): Uint8Array {
  const pixel = 1 / size;
  const perM = 1 / (2 * pixel * tileM);
  return paintPixels(size, (u, v) => {
    const x = (height(u - pixel + 1, v) - height(u + pixel, v)) * perM;
    const y = (height(u, v + pixel) - height(u, v - pixel + 1)) * perM;
    const length = Math.hypot(x, y, 1);
    return [x, y, 1].map((part) => Math.round(127.5 + (127.5 * part) / length));
  });
}

/**
 * The hall as the table sees it. Most light comes from right above and some from over both ends, where the floor mirrors
 * none of it beside the table. The floor throws light back: that is what metal legs shine with. All four quarters are
 * alike, so that no player faces the darker wall.
 */
function hallLight(width: number, height: number): Uint8Array {
  const rgbe = new Uint8Array(width * height * 4);
  for (let y = 0; y < height; y++) {
    const up = 90 - (180 * (y + 0.5)) / height; // degrees above the horizon
    for (let x = 0; x < width; x++) {
      const turn = ((x + 0.5) / width) % 0.5;
      const offSide = Math.min(turn, 0.5 - turn); // turns away from the nearer side of the hall
      rgbe.set(sharedExponent(lightFrom(offSide, up)), (y * width + x) * 4);
    }
  }
  const header = `#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n-Y ${height} +X ${width}\n`;
  return Buffer.concat([Buffer.from(header), rgbe]);
}

function lightFrom(offSide: number, up: number): LinearColour {
  const floor = scaleLight([1, 0.93, 0.85], 1.5);
  const wall = scaleLight([1, 0.82, 0.66], 0.22 + 0.14 * smooth(0, 35, up));
  const ceiling = scaleLight([1, 0.93, 0.84], 0.4);
  const hall = mixLight(mixLight(floor, wall, smooth(-8, 2, up)), ceiling, smooth(38, 50, up));

  const ends = smooth(0.15, 0.18, offSide) * band(up, 46, 62, 3);
  const above = smooth(74, 79, up);
  const endsLit = mixLight(hall, scaleLight([1, 0.98, 0.95], 2.6), ends);
  return mixLight(endsLit, scaleLight([1, 0.93, 0.82], 17), above);
}

/** 1 between two values, 0 outside them, with soft edges. */
const band = (value: number, from: number, to: number, soft: number) =>
  smooth(from - soft, from + soft, value) * (1 - smooth(to - soft, to + soft, value));

function sharedExponent(light: LinearColour): number[] {
  const exponent = Math.ceil(Math.log2(Math.max(...light)) + 1e-9);
  return [...light.map((part) => Math.min(255, Math.round((part / 2 ** exponent) * 256))), exponent + 128];
}

mkdirSync(folder, { recursive: true });
const save = (name: string, bytes: Uint8Array) => writeFileSync(new URL(name, folder), bytes);
const browser = await chromium.launch({ executablePath: findBrowser() });
const surfaces = { wood_floor: woodFloor(paintRandom(21)), red_brick_03: brickWall(paintRandom(22)) };
for (const [name, surface] of Object.entries(surfaces)) {
  save(`${name}_diff_1k.webp`, await encodeWebp(browser, colourPicture(surface), 0.82));
  save(`${name}_nor_gl_1k.webp`, await encodeWebp(browser, normalPicture(surface), surface.slopeQuality));
}
await browser.close();
save('billiard_hall_256.hdr', hallLight(256, 128));
