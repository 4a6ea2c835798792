/** Night by the old docks: the white obelisk, the slanted mast of the footbridge, houses of painted iron. */
import { fillDisc } from '#paint/canvas';
import { cssColour, cssFaded, darken } from '#paint/colours';
import { glow, stars } from '../scenery';
import {
  arch,
  blocks,
  dome,
  floodlight,
  type Light,
  mist,
  mixed,
  paintPlace,
  polygon,
  reflection,
  resized,
  type Scene,
  shaft,
  solid,
  stroke,
  tree,
} from './kit';

const white: Light = { lit: 0xfdf6ea, shade: 0x6c7ea8, rim: 'rgba(255,255,255,1)', from: -1, halo: 0.55 };
/**
 * Holds no `share`; each use adds its own. The distant blocks also set `strength` after the
 * spread, so 0.35 replaces 0.6.
 */
const lamps = { colours: [0xffcf8a, 0xffe0b0, 0xa4c8ff], strength: 0.6 };

function obelisk({ pen, line }: Scene, x: number): void {
  solid(
    pen,
    [x - 10, x + 10],
    white,
    (p) => {
      p.fillRect(x - 18, line - 30, 36, 30);
      shaft(p, x, line - 28, 11.5, 108, 8);
      // The tip starts half a pixel below the shaft's top, at `line - 136`, so no light seam can
      // show between the two shapes.
      polygon(p, [x - 8, line - 135.5], [x, line - 150], [x + 8, line - 135.5]);
    },
    (p) => {
      // Two faces meet at an edge, the far one in the dark
      p.fillStyle = 'rgba(52,66,120,0.45)';
      // The edge between the faces leans from 3.5 right of the middle at the ground to the very
      // tip, which leaves the lit face the wider one.
      polygon(
        p,
        [x + 3.5, line],
        [x + 2.4, line - 136],
        [x, line - 150],
        [x + 9, line - 136],
        [x + 20, line],
      );
      p.fillStyle = 'rgba(30,36,70,0.8)';
      p.fillRect(x - 3.2, line - 132, 2.6, 4);
      p.fillStyle = 'rgba(70,80,120,0.3)';
      for (let y = 40; y < 132; y += 9) p.fillRect(x - 12, line - y, 24, 0.8);
      floodlight(p, line - 90, line - 30, 0xffdca0, 0.5);
    },
  );
}

/** One white needle leans back over the water and holds the deck by its cables. */
function footbridge({ pen, line }: Scene, x: number): void {
  const deck = line - 48;
  const [tipX, tipY] = [x - 56, line - 146];
  const footX = x + 52;
  pen.strokeStyle = 'rgba(226,234,255,0.7)';
  for (let i = 0; i < 17; i++) {
    // `t` is the share of the way from the tip of the mast to its foot, from 0.06 to 0.86. The
    // deck end moves with it, from `x - 137.2` to `x + 6.8`, so the cables spread like a fan and
    // the longest hangs nearest the tip.
    const t = 0.06 + i * 0.05;
    stroke(pen, 0.9, [tipX + (footX - tipX) * t, tipY + (deck - tipY) * t + 3], [x - 148 + 180 * t, deck]);
  }
  solid(
    pen,
    [x - 60, x + 80],
    white,
    (p) => {
      polygon(p, [tipX, tipY], [tipX + 5, tipY - 1], [footX + 24, deck + 2], [footX - 10, deck + 4]);
      polygon(p, [footX - 12, deck], [footX + 22, deck], [footX + 14, line], [footX - 4, line]);
    },
    (p) => {
      p.fillStyle = 'rgba(70,86,140,0.5)';
      polygon(p, [tipX + 3, tipY], [tipX + 5, tipY - 1], [footX + 26, deck + 2], [footX + 7, deck + 4]);
    },
  );
  solid(pen, [x - 240, x + 240], { ...white, lit: 0xf0e8dc, shade: 0x8490b4, halo: 0.3 }, (p) => {
    p.beginPath();
    p.moveTo(x - 300, deck + 7);
    // The curve gets only halfway to its control point, so the top edge rises from `deck + 7` to
    // `deck - 1`. The lower edge bends a little less, and the deck grows from 4 pixels thick at
    // the ends to 6.5 in the middle.
    p.quadraticCurveTo(x + 60, deck - 9, x + 450, deck + 7);
    p.lineTo(x + 450, deck + 11);
    p.quadraticCurveTo(x + 60, deck, x - 300, deck + 11);
    p.fill();
  });
  pen.strokeStyle = 'rgba(214,224,255,0.5)';
  pen.lineWidth = 1;
  pen.beginPath();
  pen.moveTo(x - 300, deck + 1);
  // The deck's upper curve again, moved up by 6 pixels at all three points. Change both together
  // to keep the rail parallel.
  pen.quadraticCurveTo(x + 60, deck - 15, x + 450, deck + 1);
  pen.stroke();
}

/** Brick warehouses along the dock, arch beside arch, with iron cranes before them. */
function docks({ pen, random, line }: Scene, from: number, to: number): void {
  // `to` limits where a warehouse may start, not where it ends. From 868 to 1540 there are six,
  // and the last, at 1458, runs on to 1570. Each is 112 wide, which leaves a gap of 6.
  for (let x = from; x < to; x += 118) {
    const top = line - 78;
    solid(
      pen,
      [x, x + 112],
      { lit: 0xa8543c, shade: 0x4c2a44, rim: 'rgba(255,200,150,0.5)', from: -1 },
      (p) => {
        p.fillRect(x, top, 112, 80);
        polygon(p, [x + 34, top + 1], [x + 56, top - 10], [x + 78, top + 1]);
        p.fillRect(x - 1, top, 114, 3);
      },
      (p) => {
        for (let i = 0; i < 8; i++) {
          for (const y of [26, 48]) {
            // One draw for each window lights about six in ten.
            p.fillStyle = random() < 0.6 ? cssFaded(0xffc274, 0.5) : 'rgba(30,16,40,0.6)';
            arch(p, x + 8 + i * 13.8, top + y, 3.8, 15);
          }
        }
        p.fillStyle = 'rgba(255,210,160,0.25)';
        p.fillRect(x, top + 29, 112, 1.4);
      },
    );
  }
}

/** Sheets of corrugated iron in whatever ship's paint was left over. */
function ironHouses({ pen, random, line }: Scene, from: number, to: number, tall: number): void {
  const paints = [0x2a78c0, 0xf0b830, 0xd0443a, 0x38986c, 0xe8743c, 0x58b4c8];
  let pick = Math.floor(random() * paints.length);
  for (let x = from; x < to; ) {
    const across = 44 + random() * 30;
    // The factor runs from 0.72 to just under 1.12, so with `tall` at 172 the houses are about 124
    // to 193 pixels high.
    const top = line - tall * (0.72 + 0.4 * random());
    // Moves on by 1 to 4 places among the six paints, never by 0 or 6, so neighbours cannot share
    // a colour. From 4, a draw of 0.5 gives 7, which wraps to 1. The trim lies two places further
    // and so differs from its wall.
    pick = (pick + 1 + Math.floor(random() * (paints.length - 2))) % paints.length;
    const wall = paints[pick];
    const trim = paints[(pick + 2) % paints.length];
    solid(
      pen,
      [x, x + across],
      {
        lit: mixed(wall, 0x5a3c60, 0.12),
        shade: mixed(wall, 0x1c1a44, 0.66),
        rim: 'rgba(255,226,170,0.7)',
        from: 1,
      },
      (p) => {
        // Chosen inside the callback, so the roof's slope is drawn anew whenever this shape runs.
        // A positive slope lowers the left corner by 10, a negative one the right.
        const slope = random() < 0.5 ? 10 : -10;
        polygon(
          p,
          [x, line],
          [x, top + Math.max(0, slope)],
          [x + across - 1, top + Math.max(0, -slope)],
          [x + across - 1, line],
        );
      },
      (p) => {
        p.fillStyle = 'rgba(20,16,50,0.2)';
        for (let px = 0; px < across; px += 3.4) p.fillRect(x + px, top, 1.4, line - top);
        // A row of windows every 38 pixels, stopping short of the ground: a house 172 high gets
        // four, at 20, 58, 96 and 134 below its top.
        for (let y = top + 20; y < line - 30; y += 38) {
          // Even the narrowest house, 44 wide, has room for both frames: they are 17 wide, around
          // 12.3 and 31.7, and stay 2.4 apart.
          for (const share of [0.28, 0.72]) {
            const middle = x + across * share;
            p.fillStyle = cssColour(trim);
            p.fillRect(middle - 8.5, y - 1.5, 17, 21);
            p.fillStyle = random() < 0.7 ? '#ffcf80' : '#2c2450';
            p.fillRect(middle - 5.5, y + 1, 11, 16);
            p.fillStyle = cssColour(trim);
            p.fillRect(middle - 0.7, y, 1.4, 18);
          }
          p.fillStyle = cssColour(darken(trim, 0.7));
          p.fillRect(x, y + 25, across, 2.6);
        }
      },
    );
    // The only step of the loop. Each house begins where the last ended, so the final one may run
    // past `to`.
    x += across;
  }
}

/** The parliament's tall green dome, far down the avenue. */
function congress({ pen, line }: Scene, x: number): void {
  const copper: Light = { lit: 0x5c9a9c, shade: 0x2c4470, rim: 'rgba(190,230,230,0.5)', from: -1 };
  // The dome is painted before the building, whose middle block reaches 2 pixels above the dome's
  // foot and covers the join.
  solid(pen, [x - 20, x + 20], copper, (p) => {
    dome(p, x, line - 78, 18, 36);
    shaft(p, x, line - 112, 3.5, 8);
    shaft(p, x, line - 118, 0.9, 12);
  });
  solid(
    pen,
    [x - 70, x + 70],
    { lit: 0x9c88a0, shade: 0x443c70, rim: 'rgba(255,230,210,0.45)', from: -1 },
    (p) => {
      p.fillRect(x - 66, line - 52, 132, 52);
      p.fillRect(x - 20, line - 80, 40, 30);
      polygon(p, [x - 26, line - 51], [x, line - 62], [x + 26, line - 51]);
    },
    (p) => {
      p.fillStyle = 'rgba(40,30,80,0.5)';
      for (let px = -62; px < 62; px += 8) p.fillRect(x + px, line - 46, 4, 46);
      for (let px = -16; px < 16; px += 6) p.fillRect(x + px, line - 76, 3, 16);
    },
  );
}

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  const water = line - 40;
  stars(pen, random, 170, 320);
  glow(pen, 880, 176, 150, 0xcfe0ff, 0.45);
  // The moon is placed by fixed canvas coordinates, so unlike the city it does not move with
  // `line`.
  pen.fillStyle = '#d8e4f6';
  fillDisc(pen, 880, 176, 40);
  pen.fillStyle = 'rgba(140,160,200,0.35)';
  for (const [dx, dy, r] of [
    [-12, -10, 9],
    [10, 6, 12],
    [-8, 16, 6],
  ] as const)
    fillDisc(pen, 880 + dx, 176 + dy, r);
  glow(pen, 352, line - 60, 420, 0xff8c5c, 0.5);
  glow(pen, 1140, line - 30, 420, 0xff9c50, 0.5);
  const far: Light = { lit: 0x6058ac, shade: 0x30307c, rim: 'rgba(180,210,255,0.25)', from: -1 };
  const panes = { ...lamps, share: 0.3, strength: 0.35 };
  blocks(pen, random, {
    from: -20,
    to: 1560,
    foot: line,
    tall: [44, 104],
    wide: [28, 60],
    light: far,
    panes,
  });
  blocks(pen, random, {
    from: 1180,
    to: 1560,
    foot: line,
    tall: [90, 196],
    wide: [28, 44],
    light: far,
    panes,
  });
  mist(pen, line - 120, line, 0x5cb4e0, 0.4);
  congress(scene, 690);
  docks(scene, 868, 1540);
  const near: Light = { lit: 0x4c4a80, shade: 0x1a1c44, rim: 'rgba(255,220,180,0.4)', from: 1 };
  const lit = { ...lamps, share: 0.5 };
  blocks(pen, random, {
    from: 300,
    to: 392,
    foot: line,
    tall: [70, 96],
    wide: [28, 46],
    light: near,
    panes: lit,
  });
  // The mirror of the group before: its light has the opposite `from`, so the two rows face each
  // other across the opening between 392 and 462.
  blocks(pen, random, {
    from: 462,
    to: 600,
    foot: line,
    tall: [60, 92],
    wide: [28, 46],
    light: { ...near, from: -1 },
    panes: lit,
  });
  // The distant city must be finished by now, since the river is laid over its lowest 40 pixels.
  // The trees, obelisk, footbridge and iron houses come later and stand in front of the water.
  reflection(pen, water, line, 'rgba(14,22,62,0.45)');
  // `tree` is passed no colour, so the fill is set here, before the loop.
  pen.fillStyle = '#1c2a4a';
  for (const x of [412, 432, 456, 476, 504, 540, 580, 618, 770, 806])
    tree(pen, random, x, line, 52 + random() * 14);
  // Scaled about its own foot, so it still stands on `line` and its height grows from 150 to 165.
  resized(pen, [378, line], 1.1, () => obelisk(scene, 378));
  resized(pen, [1130, line], 1.1, () => footbridge(scene, 1130));
  ironHouses(scene, -10, 318, 172);
  ironHouses(scene, 1330, 1560, 150);
}

globalThis.paintings = paintPlace('buenos-aires', {
  sky: [0x041040, 0x08388c, 0x1c7cc4, 0x80d0e8],
  crowd: { shade: 0x1a2046, rim: 'rgba(255,220,170,0.6)' },
  boards: {
    colour: 0x1d1f24,
    trim: '#6aa6d8',
    motif: (p) => {
      // Sets the width of the stroke but not its colour, which stays whatever `p` already holds.
      p.lineWidth = 5;
      for (const side of [-1, 1]) {
        p.beginPath();
        p.moveTo(0, 0);
        p.bezierCurveTo(side * 20, side * -52, side * 66, side * -40, side * 62, 0);
        p.stroke();
        p.beginPath();
        // The second scroll is the first turned by half a circle, so its angles are shifted by pi.
        // Both start where the curve ended, at 62 from the middle, and sweep three quarters of a
        // circle.
        p.arc(side * 49, 0, 13, side > 0 ? 0 : Math.PI, (side > 0 ? 1.5 : 2.5) * Math.PI);
        p.stroke();
      }
      p.fillStyle = '#c9a54a';
      p.beginPath();
      p.ellipse(0, 0, 7, 14, 0.6, 0, 2 * Math.PI);
      p.fill();
    },
  },
  floor: 0x3a3c50,
  quality: 0.75,
  city,
});
