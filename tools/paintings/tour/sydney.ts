/** A bright day on the harbour: white shells on their podium, the steel arch, sails on the water. */
import { cssColour, cssFaded, darken } from '#paint/colours';
import { glow, type Pen, width } from '../scenery';
import { heapedCloud } from './cloudBanks';
import {
  blocks,
  type Light,
  mist,
  paintPlace,
  polygon,
  reflection,
  type Scene,
  shaft,
  solid,
  spire,
  stroke,
} from './kit';
import { treeLine } from './woods';

const rim = 'rgba(255,255,255,0.9)';
/**
 * The strip between `water` and `line` is this tall, and the boats and glints have to fit in it:
 * the lowest boat stands at water + 14.
 */
const shore = 40; // the water's edge, above the barrier

/** Vaults that open toward the harbour, one behind the other, and a low one that looks back to the city. */
function operaHouse(pen: Pen, x: number, foot: number): void {
  const tiles: Light = { lit: 0xffffff, shade: 0x8ca0bc, rim, from: -1 };
  const base = foot - 15;
  // `front` and `back` are the feet of a vault, and `to` is the side its tip hangs over: 1 for
  // right, -1 for left. For shell(x + 4, 96, x + 58, -1) the tip lies at x + 4 - 24.96, about x -
  // 21, and 96 above `base`.
  const shell = (front: number, tall: number, back: number, to: -1 | 1) => {
    const lean = front + to * tall * 0.26;
    const vault = (p: Pen) => {
      p.beginPath();
      p.moveTo(front, base + 2);
      p.quadraticCurveTo(front + to * tall * 0.06, base - tall * 0.52, lean, base - tall);
      p.bezierCurveTo(
        front - to * tall * 0.22,
        base - tall * 0.93,
        back + to * 6,
        base - tall * 0.5,
        back,
        base + 2,
      );
      p.fill();
    };
    // The span has to run from low to high. A vault leaning left has its tip left of `back`, but
    // the first shell leans right, with its tip near x + 74 and its back at x + 30.
    solid(pen, [Math.min(lean, back), Math.max(lean, back)], tiles, vault, (p) => {
      p.strokeStyle = 'rgba(110,130,165,0.4)';
      p.lineWidth = 0.9;
      // Ribs fan out from the tip. `share` slides the foot from the front edge toward the back one
      // and pulls the control points along, so the last ribs nearly follow the back curve.
      for (const share of [0.18, 0.36, 0.54, 0.72, 0.88]) {
        const end = front + (back - front) * share;
        p.beginPath();
        p.moveTo(lean, base - tall);
        p.bezierCurveTo(
          front - to * tall * 0.2 * share,
          base - tall * 0.93,
          end + to * 6 * share,
          base - tall * 0.5,
          end,
          base + 2,
        );
        p.stroke();
      }
    });
    // The glass below the lip of the vault
    pen.fillStyle = 'rgba(74,52,56,0.85)';
    pen.beginPath();
    pen.moveTo(front, base + 2);
    // The same curve as the vault's front edge, so glass and shell meet without a gap. Change both
    // together.
    pen.quadraticCurveTo(front + to * tall * 0.06, base - tall * 0.52, lean, base - tall);
    pen.quadraticCurveTo(front + to * tall * 0.24, base - tall * 0.5, front + to * tall * 0.2, base + 2);
    pen.fill();
  };
  // Later shells cover earlier ones: the low one facing right goes first, the tallest last.
  shell(x + 62, 46, x + 30, 1);
  shell(x - 56, 44, x - 14, -1);
  shell(x - 34, 74, x + 22, -1);
  shell(x + 4, 96, x + 58, -1);
  // The podium comes after the shells because their feet reach down to base + 2, while its top
  // edge lies at base - 1 and hides them.
  solid(
    pen,
    [x - 84, x + 84],
    { lit: 0xe8c8a4, shade: 0x8c7468, rim, from: -1 },
    (p) => polygon(p, [x - 92, foot + 2], [x - 78, base - 1], [x + 76, base - 1], [x + 90, foot + 2]),
    (p) => {
      p.fillStyle = 'rgba(80,56,60,0.5)';
      p.fillRect(x - 90, base + 6, 180, 2.6);
      for (let at = -70; at < 72; at += 9) p.fillRect(x + at, base + 9, 4, 4);
    },
  );
}

/** Two pylons of granite at each end of an arch that carries its road. */
function harbourBridge(pen: Pen, x: number, foot: number): void {
  const steel: Light = { lit: 0x74869a, shade: 0x3a4a60, rim: 'rgba(255,255,255,0.55)', from: -1 };
  const [half, deck] = [134, foot - 44];
  // Both chords are parabolas over t from 0 to 1, and a smaller y is higher. The upper one climbs
  // from deck - 6 at the ends to deck - 68 at the crown, the lower from deck + 22 to deck - 52, so
  // the truss is 28 deep at the ends and 16 in the middle.
  const upper = (t: number) => deck - 6 - 62 * (1 - (2 * t - 1) ** 2);
  const lower = (t: number) => deck + 22 - 74 * (1 - (2 * t - 1) ** 2);
  const at = (t: number) => x - half + 2 * half * t;
  solid(pen, [x - half, x + half], steel, (p) => {
    const chord = (height: (t: number) => number, thick: number) => {
      const points: [number, number][] = [];
      // The bound sits just above 1 because repeated adding of 0.025 can round past it, which
      // would drop the last point and leave the chord short.
      for (let t = 0; t <= 1.001; t += 0.025) points.push([at(t), height(t)]);
      stroke(p, thick, ...points);
    };
    chord(upper, 3.6);
    chord(lower, 4);
    for (let i = 0; i < 28; i++) {
      const [t, next] = [i / 28, (i + 1) / 28];
      stroke(p, 1.5, [at(t), upper(t)], [at(t), Math.max(lower(t), upper(t))]);
      // Diagonals fall to the right in the first half and rise in the second, so the halves mirror
      // each other and meet on the lower chord at t = 0.5.
      stroke(
        p,
        1.3,
        i < 14 ? [at(t), upper(t)] : [at(t), lower(t)],
        i < 14 ? [at(next), lower(next)] : [at(next), upper(next)],
      );
      // Hangers belong where the lower chord is above the road. It crosses the deck near t = 0.08
      // and 0.92, so posts 3 to 25 get one.
      if (lower(t) < deck) stroke(p, 1, [at(t), lower(t)], [at(t), deck]);
    }
    p.fillRect(x - half - 60, deck, 700, 6);
    // 1540 is a fixed place in the picture, not relative to `x`. With x = 1204 the piers start at
    // 1362 and seven fit; moving the bridge changes that count.
    for (let px = x + half + 24; px < 1540; px += 26) p.fillRect(px, deck, 4, 60);
    for (const px of [x - half - 50, x - half - 28]) p.fillRect(px, deck, 4, 60);
  });
  const granite: Light = { lit: 0xf6e2c4, shade: 0x9c8878, rim, from: -1 };
  for (const px of [x - half - 5, x + half + 5])
    solid(
      pen,
      [px - 11, px + 11],
      granite,
      (p) => {
        shaft(p, px, foot + 4, 13, 90, 9.5);
        p.fillRect(px - 11.5, foot - 88, 23, 4);
        p.fillRect(px - 8, foot - 91, 16, 4);
      },
      (p) => {
        p.fillStyle = 'rgba(90,74,80,0.45)';
        p.fillRect(px - 1.6, foot - 80, 3.2, 26);
        p.fillRect(px - 14, deck - 1, 28, 1.6);
        p.fillRect(px - 14, deck + 7, 28, 1.4);
      },
    );
}

/** A golden turret on a thin stem. */
function goldenTurret(pen: Pen, x: number, foot: number): void {
  solid(pen, [x - 14, x + 14], { lit: 0xd8dce4, shade: 0x8490a4, rim, from: -1 }, (p) =>
    shaft(p, x, foot, 4, 130, 3),
  );
  solid(
    pen,
    [x - 14, x + 14],
    { lit: 0xffd460, shade: 0xa06c2c, rim, from: -1 },
    (p) => {
      // The head starts at foot - 122 although the stem reaches foot - 130, which hides the joint
      // inside it.
      shaft(p, x, foot - 122, 7, 8, 13);
      p.fillRect(x - 13, foot - 141, 26, 12);
      shaft(p, x, foot - 141, 11, 7, 6);
      spire(p, x, foot - 147, 1.8, 32);
    },
    (p) => {
      p.fillStyle = 'rgba(90,60,40,0.55)';
      for (const y of [139, 134]) p.fillRect(x - 14, foot - y, 28, 1.8);
    },
  );
}

/** White sails only at the sides: in the middle they would hide the ball. */
function sailingBoat(pen: Pen, x: number, foot: number, size: number, sail: number): void {
  pen.fillStyle = cssColour(sail);
  polygon(pen, [x + 1, foot - size * 0.16], [x + 1, foot - size], [x + size * 0.42, foot - size * 0.16]);
  pen.fillStyle = cssColour(darken(sail, 0.66));
  polygon(
    pen,
    [x - 1, foot - size * 0.16],
    [x - 1, foot - size * 0.86],
    [x - size * 0.34, foot - size * 0.16],
  );
  pen.fillStyle = '#24406c';
  polygon(
    pen,
    [x - size * 0.4, foot - size * 0.12],
    [x + size * 0.46, foot - size * 0.12],
    [x + size * 0.34, foot],
    [x - size * 0.3, foot],
  );
}

/** Two decks in green and cream. */
function ferry(pen: Pen, x: number, foot: number): void {
  solid(
    pen,
    [x - 40, x + 40],
    { lit: 0xf4e4b4, shade: 0xb09c7c, rim, from: -1 },
    (p) => {
      p.fillRect(x - 36, foot - 17, 72, 12);
      p.fillRect(x - 24, foot - 25, 48, 9);
      p.fillRect(x - 4, foot - 34, 8, 10);
    },
    (p) => {
      p.fillStyle = 'rgba(40,70,80,0.65)';
      for (let at = -33; at < 34; at += 7) p.fillRect(x + at, foot - 14, 4.4, 4);
      for (let at = -20; at < 20; at += 7) p.fillRect(x + at, foot - 23, 4.4, 3.6);
    },
  );
  pen.fillStyle = '#1e6a4c';
  // The hull is painted over the cabin, whose lower deck reaches down to foot - 5, so its top at
  // foot - 8 hides that edge.
  polygon(pen, [x - 46, foot - 8], [x + 46, foot - 8], [x + 40, foot], [x - 40, foot]);
}

function city({ pen, random, line }: Scene): void {
  // Painting goes broadly from far to near, and later things cover earlier ones. The helpers share
  // one `random`, so an added or moved call changes the numbers that later calls get.
  const water = line - shore;
  glow(pen, 200, line - 330, 560, 0xfff4d0, 0.4);
  const cloud: Light = { lit: 0xf4f6f2, shade: 0x9cc0dc, rim: 'rgba(255,255,255,0.8)', from: -1 };
  for (const [x, up, half] of [
    [690, 262, 104],
    [1040, 350, 150],
    [450, 400, 120],
    [1352, 186, 76],
    [130, 214, 60],
  ])
    heapedCloud(pen, random, { x, foot: line - up, half, light: cloud, air: up > 300 ? 0x4c94cc : 0x88bcd8 });
  mist(pen, line - 190, water, 0xb4d4e4, 0.6);
  const glass: Light = { lit: 0xc4d8e6, shade: 0x86a4c0, rim: 'rgba(255,255,255,0.6)', from: -1 };
  const panes = { colours: [0x4c7494], share: 0.75, strength: 0.3, step: [6, 6], size: [3.4, 3] } as const;
  blocks(pen, random, {
    from: 96,
    to: 330,
    foot: water,
    tall: [46, 112],
    wide: [20, 36],
    light: glass,
    panes,
  });
  goldenTurret(pen, 232, water);
  // The two rows of blocks leave 330 to 540 free for the opera house, whose podium reaches from
  // 332 to 514.
  blocks(pen, random, {
    from: 540,
    to: 930,
    foot: water,
    tall: [16, 66],
    wide: [18, 34],
    light: glass,
    panes,
  });
  const green: Light = { lit: 0x6c9c74, shade: 0x3c6c6c, rim: 'rgba(230,255,220,0.5)', from: -1 };
  solid(pen, [0, width], green, (p) => {
    // The squared sine lies between 0 and 1, so this line stays 1 to 7 pixels above the water.
    treeLine(p, random, [-10, 1560], 9, (x) => water - 1 - 6 * Math.sin(x / 70) ** 2);
  });
  harbourBridge(pen, 1204, water);
  operaHouse(pen, 424, water);
  // This works on the strip from water + 2 to `line`, so what stands on the shore goes before it
  // and the boats after.
  reflection(pen, water + 2, line, cssFaded(0x1c74a8, 0.6));
  for (let i = 0; i < 90; i++) {
    pen.fillStyle = cssFaded(0xdcf0f8, 0.1 + 0.2 * random());
    pen.fillRect(random() * width, water + 4 + random() * 30, 14 + random() * 40, 1.4);
  }
  ferry(pen, 720, water + 14);
  sailingBoat(pen, 604, water + 10, 40, 0xe0705c);
  sailingBoat(pen, 880, water + 9, 34, 0x3c7cac);
  sailingBoat(pen, 972, water + 13, 48, 0xd8644c);
  sailingBoat(pen, 150, water + 12, 46, 0xf4f6f8);
  sailingBoat(pen, 1236, water + 12, 36, 0xf4f6f8);
}

globalThis.paintings = paintPlace('sydney', {
  sky: [0x1c64b4, 0x3c8ccc, 0x74b0d8, 0x9cc4dc],
  haze: 0.3,
  crowd: { shade: 0x1c3c60, rim: 'rgba(255,255,255,0.65)' },
  boards: {
    colour: 0x123e66,
    trim: '#e8e2d4',
    motif: (p) => {
      for (const [x, tall] of [
        [-36, 56],
        [-4, 72],
        [28, 50],
      ]) {
        // The sails take the fill colour that the caller has set, while the strip beneath sets its
        // own. For x = -36 and tall = 56 the tip lies at (-20, -18).
        p.beginPath();
        p.moveTo(x - 14, 38);
        p.quadraticCurveTo(x - 14, 38 - tall * 0.7, x + 16, 38 - tall);
        p.quadraticCurveTo(x + 24, 38 - tall * 0.4, x + 16, 38);
        p.fill();
      }
      p.fillStyle = '#d8783a';
      p.fillRect(-58, 44, 112, 5);
    },
  },
  floor: 0x7c98ac,
  city,
});
