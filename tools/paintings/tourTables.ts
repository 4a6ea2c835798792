/**
 * The tables of the six finals: one ornament each, tone on tone, the same from both ends. Lengths are table units, 512
 * across.
 */
import { aboutPoint } from '#paint/canvas';
import { mixLight } from '#paint/colours';
import { clouds, drawn, type Field, light, type Surface, smooth } from './fields';
import { around, line, path } from './inlay';
import { oval, type Pen } from './paddleBrush';
import { tableTemplate } from './tableTops';

const [width, length] = tableTemplate;
const middle = [width / 2, length / 2] as const;

/**
 * Here the origin is the corner of the table; `bothEnds` moves it to the middle and draws twice,
 * half a turn apart.
 */
const shape = (draw: (pen: Pen) => void, soft = 0): Field => drawn(tableTemplate, 1.5, soft, draw);

/** Draws the same toward both ends; the origin is the middle of the table, up is the far end. */
const bothEnds = (draw: (pen: Pen) => void): Field => shape((pen) => around(pen, middle, 2, () => draw(pen)));

/**
 * `share` is how far the wood turns toward `colour` where the field is 1; with 0.5 it stops
 * halfway.
 */
type Ink = readonly [field: Field, colour: number, share: number];

/** Polished wood with an ornament let into it. */
function ornate(seed: number, [dark, bright]: readonly [number, number], inks: readonly Ink[]): Surface {
  const grain = clouds(seed, 180, 5);
  return {
    // Ornaments stand 1.2 above the wood where their field is full. Heights are added up, so two
    // that overlap reach 2.4.
    height: (x, y) => inks.reduce((sum, [field]) => sum + 1.2 * field(x, y), 0),
    colour(x, y) {
      // A pool of light over the middle. It has almost faded at the corners, where the distance is
      // about 1.13 of 1.2.
      const lamp = smooth(1.2, 0, Math.hypot((x / width - 0.5) * 1.5, (y / length - 0.5) * 1.7));
      // Taking y at 0.4 stretches the grain along the table. Under full light a grain of 0.5 gives
      // 0.6 + 0.175, so the wood is about three quarters of the way to `bright`.
      let colour = mixLight(light(dark), light(bright), 0.6 * lamp + 0.7 * (grain(x, y * 0.4) - 0.25));
      // An ink is mixed into the result of those before it, so the later one prevails where two
      // overlap.
      for (const [field, ink, share] of inks) colour = mixLight(colour, light(ink), share * field(x, y));
      return colour;
    },
  };
}

/** A sun of stone, with steps that turn into hooks round it. */
function americas(): Surface {
  const ringAt = (pen: Pen, radius: number, wide: number) => {
    pen.lineWidth = wide;
    pen.beginPath();
    // An end angle of 7 is more than 2π, which canvas draws as one full circle. The other arcs in
    // these tables do the same.
    pen.arc(0, 0, radius, 0, 7);
    pen.stroke();
  };
  // The counts 8, 16 and 24 are even, so the second drawing by `bothEnds` falls exactly on the
  // first. An odd count would double the rays.
  const sun = bothEnds((pen) => {
    for (const [radius, wide] of [
      [44, 5],
      [96, 4],
      [150, 4],
      [206, 6],
    ] as const)
      ringAt(pen, radius, wide);
    // Long and short rays take turns by index. Half a turn is four places on, so long meets long.
    around(pen, [0, 0], 8, (i) =>
      path(pen, i % 2 === 0 ? 'M-20 -98L0 -146L20 -98L0 -108Z' : 'M-12 -98L0 -126L12 -98Z'),
    );
    around(pen, [0, 0], 16, () => path(pen, 'M-9 -50H9V-62H18V-74H4V-86H-4V-74H-18V-62H-9Z'));
    around(pen, [0, 0], 24, () =>
      path(pen, 'M-13 -156H13V-166H5V-176H-5V-186H-13ZM3 -186H13V-198H-13V-193H3Z'),
    );
    around(pen, [0, 0], 16, () => path(pen, 'M-22 -212L0 -246L22 -212L0 -220Z'));
    pen.beginPath();
    pen.arc(0, 0, 26, 0, 7);
    pen.fill();
  });
  const frets = bothEnds((pen) => {
    // Eight hooks 64 apart, centred from -224 to 224, fill the width of 512 between the two border
    // lines.
    for (let i = -4; i < 4; i++) {
      pen.save();
      pen.translate(i * 64 + 32, -400);
      line(pen, 9, 'M-26 30V14H-14V2H-2V-10H10V-26H26V18H10V6');
      pen.restore();
    }
    line(pen, 4, 'M-256 -356H256M-256 -440H256');
  });
  return ornate(
    1101,
    [0x123a24, 0x2a6c46],
    [
      [sun, 0x8c9c3c, 0.5],
      [frets, 0x4c9c5c, 0.55],
    ],
  );
}

/** Stars of laths, as joiners lay them without a nail. */
function africaMideast(): Surface {
  const size = 128;
  const laths = shape((pen) => {
    for (let x = 0; x <= width; x += size) {
      // The first row is chosen so that one row of stars lies on the middle line, which makes both
      // halves alike without `bothEnds`. With a length of 900 the remainder of 450 is 66, and the
      // rows fall on -62, 66, 194, 322 and 450. Starting and ending beyond the table leaves cut
      // stars at the edge and no empty strip.
      for (let y = ((length / 2) % size) - size; y <= length + size; y += size) {
        // The points reach 64, half the grid, so they touch those of the next star.
        around(pen, [x, y], 8, () => line(pen, 6, 'M-19 -46L0 -64L19 -46M-19 -46L-8 -19M19 -46L8 -19'));
        around(
          pen,
          [x + size / 2, y + size / 2],
          4,
          () => line(pen, 6, 'M0 -30L14 -14M0 -30L-14 -14'),
          Math.PI / 4,
        );
      }
    }
  });
  // A field of its own, since these pieces take another colour. The grid has to be the same as
  // that of `laths`, or they would slip out of the stars.
  const inlays = shape((pen) => {
    for (let x = 0; x <= width; x += size) {
      for (let y = ((length / 2) % size) - size; y <= length + size; y += size) {
        around(pen, [x, y], 8, () => path(pen, 'M0 -8L5 -17L0 -26L-5 -17Z'));
        around(pen, [x + size / 2, y + size / 2], 4, () => path(pen, 'M0 0L7 -9L0 -18L-7 -9Z'));
      }
    }
  });
  return ornate(
    1111,
    [0x3a2a10, 0x6c5428],
    [
      [laths, 0xa88848, 0.5],
      [inlays, 0x3c7c78, 0.65],
    ],
  );
}

/** A rose window on either side of the net. */
function westEurope(): Surface {
  // One outline for the lead and for both colours of glass, so the panes fill their frames.
  const petal = 'M0 -62C-30 -84 -32 -130 0 -164C32 -130 30 -84 0 -62Z';
  // Puts the centre 232 from the middle line; `bothEnds` adds the second window. The outer ring
  // ends at 209.5, so about 22 stay free on either side of the net.
  const rose = (draw: (pen: Pen) => void) => bothEnds((pen) => aboutPoint(pen, 0, -232, 0, () => draw(pen)));
  const tracery = rose((pen) => {
    for (const [radius, wide] of [
      [26, 5],
      [58, 5],
      [206, 7],
    ] as const) {
      pen.lineWidth = wide;
      pen.beginPath();
      pen.arc(0, 0, radius, 0, 7);
      pen.stroke();
    }
    around(pen, [0, 0], 12, () => {
      line(pen, 4.4, petal);
      line(pen, 4, 'M0 -26V-58');
    });
    // Round lights between the petals, half a step of the twelve further on.
    around(
      pen,
      [0, 0],
      12,
      () => {
        pen.lineWidth = 4;
        pen.beginPath();
        pen.arc(0, -178, 21, 0, 7);
        pen.stroke();
      },
      Math.PI / 12,
    );
  });
  const panes = rose((pen) => around(pen, [0, 0], 6, () => path(pen, petal)));
  // The six petals that `panes` leaves out, one twelfth of a turn further, so the two colours
  // alternate.
  const others = rose((pen) => {
    around(pen, [0, 0], 6, () => path(pen, petal), Math.PI / 6);
    oval(pen, 0, 0, 24, 24);
  });
  // The radius 19 is that of the ring, 21, less half its line of 4, so the glass just fills it.
  const lights = rose((pen) => around(pen, [0, 0], 12, () => oval(pen, 0, -178, 19, 19), Math.PI / 12));
  return ornate(
    1121,
    [0x12203c, 0x28446c],
    [
      [panes, 0x2c5ca0, 0.6],
      [others, 0x5c3c84, 0.55],
      [lights, 0x2c8c9c, 0.5],
      [tracery, 0x8ca8d0, 0.6],
    ],
  );
}

/** Cut stones that are only painted, like those of an old town house. */
function centralEurope(): Surface {
  const [wide, high] = [width / 6, length / 8];
  const plaster = clouds(1131, 60, 5);
  // Two slanting coordinates whose whole values are the joints; a stone is a diamond one `wide`
  // across and one `high` tall. Taking off the floor keeps the rest between 0 and 1 even where v
  // is negative: -0.3 becomes 0.7, while a remainder would stay -0.3.
  const place = (x: number, y: number) => {
    const u = x / wide + y / high;
    const v = x / wide - y / high;
    return [u - Math.floor(u), v - Math.floor(v)] as const;
  };
  return {
    colour(x, y) {
      const [u, v] = place(x, y);
      const toJoint = Math.min(u, 1 - u, v, 1 - v);
      const [du, dv] = [u - 0.5, v - 0.5];
      // Picks one of four sides by the larger distance from the centre of the stone and gives it a
      // fixed shade, which makes the flat diamond look raised. For u = 0.9 and v = 0.6 the
      // distances are 0.4 and 0.1, so the shade is 0.2; u = 0.1 would give 0.85.
      const side = Math.abs(du) > Math.abs(dv) ? (du > 0 ? 0.2 : 0.85) : dv > 0 ? 0.45 : 0.62;
      const stone = mixLight(light(0x241038), light(0x643c88), side + 0.3 * (plaster(x, y) - 0.5));
      // Joint colour up to 0.022 from the nearest joint and stone from 0.038, with a soft edge
      // between. No height is returned, so the relief is colour alone.
      return mixLight(light(0xb09050), stone, smooth(0.022, 0.038, toJoint));
    },
  };
}

/** A lotus that opens over the net, the sea on either side of it. */
function indoPacific(): Surface {
  const lotus = bothEnds((pen) => {
    // Number of petals, shift in parts of a petal, inner and outer radius. The rings overlap, and
    // the shift of 0.5 sets the middle ring between the petals of the others.
    for (const [count, turn, inner, outer] of [
      [8, 0, 24, 92],
      [16, 0.5, 74, 150],
      [16, 0, 128, 206],
    ] as const) {
      // Half of a petal's share of the circle at its middle radius, less 14 percent for a gap. For
      // the inner ring that is 0.86 * π * 58 / 8 ≈ 19.6. More petals become narrower by
      // themselves.
      const half = (Math.PI * 0.86 * (inner + outer)) / 2 / count;
      const petal = `M0 ${-inner}C${-half} ${-inner - 8} ${-half * 1.2} ${-outer + 26} 0 ${-outer}C${half * 1.2} ${-outer + 26} ${half} ${-inner - 8} 0 ${-inner}Z`;
      around(
        pen,
        [0, 0],
        count,
        () => {
          line(pen, 3.6, petal);
          line(pen, 2, `M0 ${-inner - 12}V${-outer + 18}`);
        },
        (2 * Math.PI * turn) / count,
      );
    }
    around(pen, [0, 0], 32, () => oval(pen, 0, -222, 4.6, 4.6));
    oval(pen, 0, 0, 17, 17);
  });
  const sea = bothEnds((pen) => {
    // Seven waves from 282 to 450 off the middle, thinner the farther out. They swing by at most
    // 16, so the nearest stays clear of the beads at 222. The phases change with the row, so the
    // lines do not run parallel.
    for (let row = 0; row < 7; row++) {
      pen.lineWidth = 5 - 0.3 * row;
      pen.beginPath();
      // The first lineTo after beginPath just sets the starting point, so no moveTo is needed.
      for (let x = -260; x <= 260; x += 4)
        pen.lineTo(x, -282 - 28 * row + 11 * Math.sin(x / 26 + row * 1.3) + 5 * Math.sin(x / 11 + row));
      pen.stroke();
    }
  });
  return ornate(
    1141,
    [0x0e3836, 0x2a706c],
    [
      [lotus, 0x9cc8a8, 0.5],
      [sea, 0x3ca8a4, 0.5],
    ],
  );
}

/** Cranes over banks of cloud. */
function eastAsia(): Surface {
  const scroll =
    'M-6 0C-6 -14 14 -14 14 4C14 24 -24 24 -24 -2C-24 -34 32 -34 34 0C46 -10 58 -2 56 14M-24 8C-44 2 -62 10 -84 24M56 14C76 12 92 20 104 30M-40 34H64';
  const banks = bothEnds((pen) => {
    // Places for one half of the table, with y negative toward the far end; `bothEnds` supplies
    // the other half.
    for (const [x, y, size] of [
      [-150, -60, 1],
      [120, -100, 1.15],
      [-40, -190, 1.1],
      [190, -236, 0.9],
      [-190, -300, 1.1],
      [70, -330, 1.2],
      [-90, -420, 1],
      [190, -424, 0.9],
    ] as const) {
      aboutPoint(pen, x, y, 0, () => {
        // Scaling before the stroke widens the line as well: 6 becomes 7.2 at size 1.2.
        pen.scale(size, size);
        line(pen, 6, scroll);
      });
    }
  });
  // The cranes follow the clouds in the list of inks, so their tint prevails where they cross a
  // bank.
  const cranes = bothEnds((pen) => {
    for (const [x, y, turn, size] of [
      [-20, -330, 0.45, 1.05],
      [-160, -170, 0.2, 0.75],
      [140, -200, 0.7, 0.75],
    ] as const) {
      aboutPoint(pen, x, y, turn, () => {
        pen.scale(size, size);
        path(
          pen,
          'M0 -64C3 -40 6 -26 9 -16C34 -34 62 -38 92 -22C66 -20 40 -4 14 12L6 30L8 62L2 36L-2 62L-5 30L-14 12C-40 -4 -66 -20 -92 -22C-62 -38 -34 -34 -9 -16C-6 -26 -3 -40 0 -64Z',
        );
      });
    }
  });
  return ornate(
    1151,
    [0x3c1410, 0x742c24],
    [
      [banks, 0xb87838, 0.5],
      [cranes, 0xd8b89c, 0.42],
    ],
  );
}

/**
 * Calling an entry draws the ornament and builds the surface anew, since nothing is kept here
 * between calls.
 */
export const tourTables: Record<string, () => { surface: Surface }> = {
  'table-tour-americas': () => ({ surface: americas() }),
  'table-tour-africa-mideast': () => ({ surface: africaMideast() }),
  'table-tour-west-europe': () => ({ surface: westEurope() }),
  'table-tour-central-europe': () => ({ surface: centralEurope() }),
  'table-tour-indo-pacific': () => ({ surface: indoPacific() }),
  'table-tour-east-asia': () => ({ surface: eastAsia() }),
};
