/** A monsoon night by the sea: the lit gate, the domed hotel, the bridge of cables, lamps along the bay. */
import { fillDisc } from '#paint/canvas';
import { cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { glow, type Pen, width } from '../scenery';
import { heapedCloud } from './cloudBanks';
import {
  arcade,
  arch,
  blocks,
  dome,
  floodlight,
  type Light,
  mist,
  paintPlace,
  polygon,
  reflection,
  resized,
  type Scene,
  shaft,
  solid,
  spire,
  stroke,
} from './kit';

const rim = 'rgba(255,240,206,0.9)';
/**
 * How far the water's edge lies above the scene's base line. The gate, hotel, lamps and far shore
 * are placed from it, while the bridge is measured from the base line itself.
 */
const shore = 32;

/** A tall pointed arch between two lower ones, and a turret at each corner. */
function seaGate(pen: Pen, x: number, foot: number): void {
  const basalt: Light = { lit: 0xffd488, shade: 0x9c5c48, rim, from: -1, halo: 0.45 };
  const lines = 'rgba(110,56,50,0.55)';
  // The low wide body comes first, the taller middle block over it and the turrets last, so each
  // part hides the join with the one behind.
  solid(
    pen,
    [x - 66, x + 66],
    basalt,
    (p) => {
      p.fillRect(x - 66, foot - 62, 132, 62);
      p.fillRect(x - 69, foot - 64, 138, 5);
      p.fillRect(x - 69, foot - 5, 138, 5);
    },
    (p) => {
      p.fillStyle = lines;
      for (const y of [57, 46]) p.fillRect(x - 70, foot - y, 140, 1.4);
      for (const side of [-1, 1]) {
        p.fillStyle = 'rgba(255,236,190,0.55)';
        // A light arch with a smaller dark one over it leaves a pale frame, 2.5 wide at the sides
        // and 5 at the top. The middle block repeats the trick, with a third, warm arch inside.
        arch(p, x + side * 50, foot - 4, 11.5, 41, 0.4);
        p.fillStyle = '#4c2440';
        arch(p, x + side * 50, foot - 4, 9, 36, 0.4);
        p.fillStyle = lines;
        for (let at = 0; at < 5; at++) p.fillRect(x + side * 50 - 11 + at * 5, foot - 55, 2.4, 7);
      }
      floodlight(p, foot - 30, foot, 0xffa040, 0.35);
    },
  );
  solid(
    pen,
    [x - 36, x + 36],
    basalt,
    (p) => {
      p.fillRect(x - 35, foot - 84, 70, 84);
      p.fillRect(x - 38, foot - 87, 76, 5);
      // Battlements 3.6 wide every 6 units leave gaps of 2.4. They reach from 91 down to 86, 1
      // unit into the ledge below, so they do not float.
      for (let at = -36; at < 36; at += 6) p.fillRect(x + at, foot - 91, 3.6, 5);
    },
    (p) => {
      p.fillStyle = lines;
      p.fillRect(x - 38, foot - 79, 76, 1.4);
      for (let at = -25; at < 25; at += 5) p.fillRect(x + at, foot - 76, 2.6, 5);
      p.fillStyle = 'rgba(255,240,200,0.7)';
      arch(p, x, foot - 4, 21, 64, 0.45);
      p.fillStyle = '#4c2440';
      arch(p, x, foot - 4, 18, 59, 0.45);
      p.fillStyle = 'rgba(255,170,80,0.4)';
      arch(p, x, foot - 4, 11, 40, 0.45);
      floodlight(p, foot - 40, foot, 0xffa040, 0.3);
    },
  );
  // Offset from the middle and height of the turret's wall. The dome and spire come on top of that
  // height: for 104 the dome reaches 114, and the spire starts inside it at 112 and ends at 120.
  for (const [at, up] of [
    [-64, 78],
    [64, 78],
    [-33, 104],
    [33, 104],
  ])
    solid(
      pen,
      [x + at - 6, x + at + 6],
      basalt,
      (p) => {
        shaft(p, x + at, foot, 6.4, up - 12, 5.4);
        p.fillRect(x + at - 7.6, foot - up + 9, 15.2, 3);
        p.fillRect(x + at - 5, foot - up, 10, 12);
        dome(p, x + at, foot - up, 5.8, 10);
        spire(p, x + at, foot - up - 8, 1, 8);
      },
      (p) => {
        p.fillStyle = 'rgba(70,30,56,0.7)';
        for (const side of [-3.2, 1]) p.fillRect(x + at + side, foot - up + 2, 2.2, 7);
        p.fillStyle = lines;
        for (const y of [20, 34, 48, 62]) p.fillRect(x + at - 8, foot - up + y, 16, 1.3);
      },
    );
}

/** Six floors of bay windows; red domes at the corners, the greatest over the stairs. */
function domedHotel(pen: Pen, random: Random, x: number, foot: number): void {
  const stone: Light = { lit: 0xffe8cc, shade: 0x846484, rim, from: -1, halo: 0.3 };
  const tile: Light = { lit: 0xf4684c, shade: 0x84243c, rim, from: -1 };
  // Paints a wall with its own windows; from and to are relative to x. Later calls cover earlier
  // ones, so the taller corner bays and the centre have to follow the long low wall.
  const facade = (from: number, to: number, tall: number) =>
    solid(
      pen,
      [x + from, x + to],
      stone,
      (p) => p.fillRect(x + from, foot - tall, to - from, tall),
      (p) => {
        // Floors are laid from the top down every 10.5 units and stop near the ground. A wall of
        // 62 gets rows at 3, 13.5, 24, 34.5, 45 and 55.5, which is six; walls of 74 and 82 get
        // seven.
        for (let y = 3; y < tall - 6; y += 10.5) {
          p.fillStyle = 'rgba(120,84,110,0.6)';
          p.fillRect(x + from, foot - tall + y - 1, to - from, 1.4);
          for (let at = from + 4; at < to - 4; at += 7) {
            // Every window takes one draw from the shared random sequence, so a change in width or
            // height here also alters the rain, which is drawn from it later.
            p.fillStyle = random() < 0.65 ? cssFaded(0xffb04c, 0.9) : '#5c3c64';
            arch(p, x + at + 1.6, foot - tall + y + 8.6, 2, 7.4);
          }
        }
      },
    );
  facade(-84, 84, 62);
  solid(pen, [x - 84, x + 84], tile, (p) =>
    polygon(p, [x - 86, foot - 61], [x - 78, foot - 71], [x + 78, foot - 71], [x + 86, foot - 61]),
  );
  // The bays rise to 74, above the roof's 71, and are painted after it, so they break through the
  // roof line.
  for (const at of [-78, -40, 40, 78]) {
    facade(at - 9, at + 9, 74);
    solid(pen, [x + at - 9, x + at + 9], tile, (p) => {
      dome(p, x + at, foot - 74, 9.5, 17, 1.08);
      spire(p, x + at, foot - 89, 1.2, 9);
    });
  }
  facade(-22, 22, 82);
  solid(
    pen,
    [x - 20, x + 20],
    stone,
    (p) => {
      p.fillRect(x - 20, foot - 92, 40, 12);
      for (const side of [-1, 1]) {
        p.fillRect(x + side * 20 - 3, foot - 97, 6, 16);
        spire(p, x + side * 20, foot - 96, 3, 9);
      }
    },
    (p) => {
      p.fillStyle = '#6c3c5c';
      arcade(p, [x - 18, x + 18], foot - 82, 2, 8, 6);
    },
  );
  solid(
    pen,
    [x - 20, x + 20],
    tile,
    (p) => dome(p, x, foot - 91, 19, 32, 1.06),
    (p) => {
      p.strokeStyle = 'rgba(255,226,190,0.8)';
      for (const side of [-0.66, -0.25, 0.25, 0.66]) {
        p.lineWidth = 1.3;
        p.beginPath();
        // The ribs start at the dome's top, which is its foot at 91 plus its height of 32. Alter
        // the dome and this 123 needs the same change.
        p.moveTo(x, foot - 123);
        p.quadraticCurveTo(x + side * 24, foot - 116, x + side * 20, foot - 91);
        p.stroke();
      }
    },
  );
  solid(pen, [x - 5, x + 5], stone, (p) => {
    p.fillRect(x - 4, foot - 130, 8, 9);
    dome(p, x, foot - 130, 4.6, 6);
    spire(p, x, foot - 135, 0.9, 9);
  });
}

/** A deck over the sea; each pair of masts leans together and holds it by a harp of cables. */
function cableBridge(pen: Pen, line: number): void {
  const deck = line - 74;
  const white: Light = { lit: 0xf4f0ff, shade: 0x7c84b8, rim: 'rgba(255,255,255,0.9)', from: -1, halo: 0.35 };
  for (const [x, tall, reach] of [
    [246, 156, 118],
    [100, 112, 80],
  ]) {
    // The cables are stroked before the mast so that it covers their upper ends. Cable 15 leaves
    // from the highest point and lands at the full reach, and cable 1 from the lowest and lands a
    // fifteenth of the way out. This pairing keeps the harp from crossing itself.
    const top = deck - tall;
    pen.strokeStyle = 'rgba(206,214,255,0.62)';
    for (const side of [-1, 1])
      for (let i = 1; i <= 15; i++)
        stroke(
          pen,
          0.9,
          [x + side * 2, top + 12 + (15 - i) * tall * 0.04],
          [x + (side * i * reach) / 15, deck],
        );
    solid(pen, [x - 16, x + 16], white, (p) => {
      // One outline for both legs: they are joined above 0.56 of the height and spread to 18 units
      // at the deck. The two polygons after it carry the legs on below the deck, leaning inward
      // again.
      polygon(
        p,
        [x - 3, top],
        [x + 3, top],
        [x + 4.4, top + tall * 0.45],
        [x + 18, deck],
        [x + 12, deck],
        [x, top + tall * 0.56],
        [x - 12, deck],
        [x - 18, deck],
        [x - 4.4, top + tall * 0.45],
      );
      polygon(p, [x - 18, deck], [x - 12, deck], [x - 6, line], [x - 12, line]);
      polygon(p, [x + 18, deck], [x + 12, deck], [x + 6, line], [x + 12, line]);
    });
  }
  // Painted after the masts, so the deck passes in front of them. It starts left of the picture,
  // and its tapered right end is later covered by the gate.
  solid(pen, [0, 366], { lit: 0xb4b8dc, shade: 0x4c5488, rim: 'rgba(255,230,180,0.9)', from: -1 }, (p) => {
    polygon(p, [-10, deck], [366, deck], [392, deck + 6], [366, deck + 6], [-10, deck + 6]);
    for (const x of [34, 172, 330]) p.fillRect(x, deck, 5, 80);
  });
}

/** The curve of the shore road, one lamp after the other. */
function shoreLamps(pen: Pen, random: Random, water: number): void {
  const towers: Light = { lit: 0x5c6498, shade: 0x2c3464, rim: 'rgba(210,220,255,0.35)', from: -1 };
  blocks(pen, random, {
    from: 1206,
    to: 1560,
    foot: water - 12,
    tall: [30, 104],
    wide: [20, 40],
    light: towers,
    panes: { colours: [0xffd08c, 0xc8e0ff], share: 0.4, strength: 0.6 },
  });
  for (let i = 0; i < 17; i++) {
    const t = i / 16;
    // x advances evenly while the drop grows with the square of t, which bends the road toward the
    // viewer. Halfway the lamp has fallen 5.5 units, at the end 22. Glow and bulb grow with t for
    // the same sense of depth.
    const [x, y] = [1216 + 310 * t, water - 14 + 22 * t * t];
    glow(pen, x, y, 12 + 12 * t, 0xffa83c, 0.75);
    pen.fillStyle = '#ffe4a4';
    fillDisc(pen, x, y, 2 + 1.8 * t);
  }
}

function city({ pen, random, line }: Scene): void {
  const water = line - shore;
  glow(pen, 366, line - 60, 380, 0xff9c3c, 0.65);
  glow(pen, 1130, line - 60, 420, 0xff8c58, 0.6);
  const cloud: Light = { lit: 0x8470c0, shade: 0x2c2c7c, rim: 'rgba(220,206,250,0.5)', from: -1 };
  // The last value decides the tint: only clouds more than 300 up take the dark blue. The one at
  // exactly 300 gets the warmer purple, as does the lowest.
  for (const [x, up, half] of [
    [520, 336, 190],
    [930, 400, 240],
    [1120, 300, 150],
    [720, 270, 120],
  ])
    heapedCloud(pen, random, { x, foot: line - up, half, light: cloud, air: up > 300 ? 0x28307c : 0x54408c });
  const far: Light = { lit: 0x5c50a8, shade: 0x302c74, rim: 'rgba(200,210,255,0.25)', from: -1 };
  const panes = { colours: [0xffd08c, 0xc8e0ff], share: 0.3, strength: 0.38 };
  blocks(pen, random, {
    from: 500,
    to: 1040,
    foot: water,
    tall: [22, 108],
    wide: [18, 40],
    light: far,
    panes,
  });
  mist(pen, line - 130, water, 0xc85c88, 0.45);
  cableBridge(pen, line);
  shoreLamps(pen, random, water);
  // This thinner veil falls over the bridge and the lamps. The hotel and gate are painted after it
  // and stay crisp.
  mist(pen, line - 70, water, 0xa04c90, 0.3);
  // The fixed point is also the foot handed to the painter, so the building grows upward and
  // outward while its base stays put. Keep the two equal, or scaling will shift it off the shore.
  // The gate below works the same way.
  resized(pen, [1134, water + 6], 1.14, () => domedHotel(pen, random, 1134, water + 6));
  resized(pen, [362, water + 8], 1.25, () => seaGate(pen, 362, water + 8));
  // The quay strip runs from water + 5 to water + 9 and covers the feet of the hotel at + 6 and
  // the gate at + 8. The reflection begins exactly where it ends.
  solid(pen, [0, width], { lit: 0xb88468, shade: 0x54406c, rim, from: -1 }, (p) =>
    p.fillRect(260, water + 5, 1030, 4),
  );
  reflection(pen, water + 9, line, cssFaded(0x242c58, 0.35));
  // Warm rain, slanting in from the sea
  pen.strokeStyle = 'rgba(190,206,240,0.13)';
  for (let i = 0; i < 260; i++) {
    // Streaks are 16 to 42 long and lean left by 0.24 of that, about 10 units at most. Some
    // therefore start beyond the right edge, so that corner is not left dry.
    const [x, y, long] = [random() * (width + 100), random() * line, 16 + 26 * random()];
    stroke(pen, 1.1, [x, y], [x - long * 0.24, y + long]);
  }
}

globalThis.paintings = paintPlace('mumbai', {
  sky: [0x0c1450, 0x28348c, 0x7c4ca4, 0xff9c60],
  haze: 1.1,
  crowd: { shade: 0x1c2040, rim: 'rgba(255,210,140,0.65)' },
  boards: {
    colour: 0x1c2050,
    trim: '#e08a2a',
    motif: (p) => {
      // Bands 14 high start every 28 units, so the gaps between them are as high as the bands.
      for (const [y, colour] of [
        [-34, '#e08a2a'],
        [-6, '#e8e0d0'],
        [22, '#2a8a4a'],
      ] as const) {
        p.fillStyle = colour;
        p.fillRect(-80, y, 160, 14);
      }
    },
  },
  floor: 0x3c4058,
  city,
});
