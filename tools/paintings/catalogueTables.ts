/**
 * Tables that catalogues draw from a file, some with a mask of what glows on them. The mask may drift along the table,
 * so it continues from one end to the other. Lengths are table units, 512 across.
 */
import { mixLight } from '#paint/colours';
import { cells, clouds, type Field, light, noise, ramp, type Surface, smooth } from './fields';
import { tableTemplate } from './tableTops';
import { hexagonAt, scaleAt } from './tiles';
import { tourTables } from './tourTables';

/**
 * This `glow` is a bare strength kept beside the surface. The `glow` of a `Surface` is something
 * else: a colour that `paintSurface` adds to the picture.
 */
interface GlowingSurface {
  surface: Surface;
  glow?: Field; // 0 to 1
}

const [, length] = tableTemplate;

/** The same field, led over into its own far end. */
function endless(field: Field): Field {
  // At y = 0 the result is the field's value at the far end, at 80 an even mix, and from 160 on
  // the field itself. The two ends therefore meet without a step. Within the seam the field is
  // worked out twice for a point.
  const seam = 160;
  return (x, y) => {
    const here = field(x, y);
    return y >= seam ? here : here + (field(x, y + length) - here) * (1 - smooth(0, seam, y));
  };
}

/** Plates of a ship's deck, light in the joints. */
function reactor(): GlowingSurface {
  const size = length / 30;
  // Wear shades the plates and stays out of the mask, so it needn't meet itself at the ends.
  const wear = clouds(501, 120, 4);
  const joint: Field = (x, y) => smooth(3.2, 1.6, hexagonAt(x, y, size).toEdge);
  return {
    surface: {
      // Joints are sunk: 0 up to 2.5 from the edge, and the full 3 from 6 on.
      height: (x, y) => 3 * smooth(2.5, 6, hexagonAt(x, y, size).toEdge),
      colour(x, y) {
        const { id } = hexagonAt(x, y, size);
        const plate = ramp([0x0e1a2c, 0x1c3350].map(light), 0.55 * id + 0.6 * wear(x, y));
        return mixLight(plate, light(0x2f7c9c), joint(x, y));
      },
      gloss: () => 0.2,
    },
    // The id dims some joints, down to 0.55 for an id of 0, so the net doesn't shine evenly.
    glow: (x, y) => (0.55 + 0.45 * hexagonAt(x, y, size).id) * joint(x, y),
  };
}

/** Irregular cells with bent walls: how far a point is from the nearest wall. */
function bentCells(seed: number, rows: number, bend: number): Field {
  // Rows times row height is exactly the table's length, and `cells` repeats after that many rows,
  // so the net meets itself at the ends. A fixed cell size would break this.
  const net = cells(seed, length / rows, rows);
  // The bend must be endless too, or the two ends would be shifted differently and the walls would
  // miss each other. The two directions take the next two seeds, so a call uses up three.
  const sideways = endless(clouds(seed + 1, 70, 4));
  const along = endless(clouds(seed + 2, 70, 4));
  // The point is moved before the net is asked, by up to half of `bend` either way: a bend of 60
  // shifts it by at most 30 units.
  return (x, y) => net(x + bend * (sideways(x, y) - 0.5), y + bend * (along(x, y) - 0.5)).toEdge;
}

/** Sunlight at the bottom of a pool. */
function lagoon(): GlowingSurface {
  const toWall = bentCells(511, 12, 60);
  // The power thins the soft sides and leaves the core of a line at 1. At 4.75 from the wall, 0.5
  // becomes about 0.33.
  const caustics: Field = (x, y) => smooth(9, 0.5, toWall(x, y)) ** 1.6;
  const depth = endless(clouds(515, 220, 3));
  return {
    surface: {
      colour: (x, y) =>
        mixLight(
          ramp([0x07364a, 0x0e5a68].map(light), depth(x, y) * 1.4 - 0.2),
          light(0x2c8f94),
          0.75 * caustics(x, y),
        ),
    },
    glow: caustics,
  };
}

/** Lava under a thin crust. */
function ember(): GlowingSurface {
  const toCrack = bentCells(521, 9, 76);
  // Full within 1 of a crack and gone at 5.5. The same field sinks the crack, reddens it and makes
  // it glow.
  const heat: Field = (x, y) => smooth(5.5, 1, toCrack(x, y));
  const stone = endless(clouds(525, 40, 5));
  return {
    surface: {
      height: (x, y) => 9 * stone(x, y) - 4 * heat(x, y),
      colour: (x, y) =>
        mixLight(ramp([0x170e0d, 0x35211d].map(light), stone(x, y)), light(0xa03c12), heat(x, y)),
    },
    glow: heat,
  };
}

/** Ice that many skates have crossed. */
function rink(): GlowingSurface {
  const frost = clouds(531, 150, 5);
  const grit = noise(532);
  const tracks: Field = (x, y) => {
    let deepest = 0;
    for (let i = 0; i < 9; i++) {
      const turn = (2 * Math.PI * y) / length;
      // Odd tracks make two waves along the table and even ones make one. Whole numbers bring each
      // track back to where it began, so the mask joins up. The outer ones swing past the side:
      // the first is centred on 24 and swings by 60.
      const middle = 256 + (i - 4) * 58 + (60 + 9 * i) * Math.sin(turn * (1 + (i % 2)) + i * 2.1);
      deepest = Math.max(deepest, smooth(2, 0.4, Math.abs(x - middle)));
    }
    return deepest;
  };
  return {
    surface: {
      colour: (x, y) => {
        const ice = ramp([0x3c6580, 0x5f8ba4].map(light), 1.5 * (frost(x, y) - 0.2) + 0.15 * grit(x, y));
        return mixLight(ice, light(0x9cc2d4), 0.7 * tracks(x, y));
      },
    },
    glow: tracks,
  };
}

/** Smooth pebbles under clear water, rings where a drop fell. */
function spring(): GlowingSurface {
  const pebbles = cells(541, 46);
  const water = clouds(542, 130, 3);
  const drops = [
    [150, 190],
    [390, 330],
    [120, 560],
    [330, 780],
  ] as const;
  const rings: Field = (x, y) => {
    let strongest = 0;
    for (const [dx, dy] of drops) {
      const out = Math.hypot(x - dx, y - dy);
      // Rings about 23 units apart that fade between 30 and 112 from where the drop fell. The
      // maximum keeps crossing rings within 1.
      strongest = Math.max(strongest, smooth(0.8, 1, Math.sin(out * 0.27)) * smooth(112, 30, out));
    }
    return strongest;
  };
  return {
    surface: {
      // The root makes a pebble steep at its border and flat on top: halfway, at 8.5, it already
      // stands at about 6.4 of 9.
      height: (x, y) => 9 * Math.sqrt(smooth(0, 17, pebbles(x, y).toEdge)),
      colour(x, y) {
        const { id, toEdge } = pebbles(x, y);
        const stone = ramp([0x2c5054, 0x4a7470, 0x6e8478].map(light), id);
        const wet = mixLight(light(0x143c44), stone, smooth(0.5, 5, toEdge));
        // Water tints the stones first and the rings lie over it, so they stay clear above deep
        // tints.
        return mixLight(
          mixLight(wet, light(0x2c7c80), 0.5 * water(x, y)),
          light(0x8cc4c0),
          0.6 * rings(x, y),
        );
      },
      gloss: () => 0.15,
    },
  };
}

/** What is left of the fire: ash on top, a little red below. */
function coals(): GlowingSurface {
  const lumps = cells(551, 62);
  const ash = clouds(552, 46, 5);
  return {
    surface: {
      height: (x, y) => 12 * Math.sqrt(smooth(0, 22, lumps(x, y).toEdge)) + 6 * ash(x, y),
      colour(x, y) {
        const { id, toEdge } = lumps(x, y);
        // The id moves the ash by up to 0.1 either way, so whole lumps come out paler or darker
        // than their neighbours.
        const crust = mixLight(
          light(0x1c1a1c),
          light(0x524e52),
          smooth(0.42, 0.7, ash(x, y) + 0.2 * (id - 0.5)),
        );
        // The gap takes its colour from the nearest lump, so it can be red on one side and dark on
        // the other. The crust has closed over it 6 units in.
        return mixLight(light(id > 0.55 ? 0x9c2c10 : 0x1a0c0a), crust, smooth(0, 6, toEdge));
      },
    },
  };
}

/** A screen that looks for the ball. */
function radar(): GlowingSurface {
  const middle = [256, length / 2] as const;
  const coast = clouds(561, 190, 5);
  return {
    surface: {
      colour(x, y) {
        const [dx, dy] = [x - middle[0], y - middle[1]];
        const out = Math.hypot(dx, dy);
        // The place within a step of 10 degrees, 0 to 1. Adding 36 keeps the number positive,
        // since `%` keeps the sign of a negative one. At 25 degrees it is 2.5 + 36, which leaves
        // 0.5, the middle of a tick.
        const angle = ((Math.atan2(dy, dx) * 18) / Math.PI + 36) % 1;
        const ring = smooth(2, 0.8, Math.abs((out % 76) - 38));
        // Distance to the nearest of the upright, the level and the two diagonals. Dividing by
        // 1.4, about √2, turns the difference into a true distance, so the slanting spokes are as
        // thin as the straight ones.
        const spoke = smooth(
          2,
          0.8,
          Math.min(Math.abs(dx), Math.abs(dy), Math.abs(Math.abs(dx) - Math.abs(dy)) / 1.4),
        );
        const tick = out % 76 > 33 && out % 76 < 43 ? smooth(0.06, 0.03, Math.abs(angle - 0.5)) : 0;
        // A thin line where the clouds pass 0.52, like a contour on a map. `land` faintly fills
        // the side above it.
        const shore = smooth(0.012, 0.004, Math.abs(coast(x, y) - 0.52));
        const land = 0.16 * smooth(0.515, 0.525, coast(x, y));
        // The strongest mark wins, so crossings of rings and spokes don't turn into bright dots.
        return mixLight(
          light(0x06201a),
          light(0x2c9c6c),
          Math.max(0.6 * ring, 0.4 * spoke, 0.8 * tick, 0.75 * shore, land),
        );
      },
    },
  };
}

/** The back of something that sleeps under the table. */
function hearth(): GlowingSurface {
  const heat = clouds(571, 170, 4);
  return {
    surface: {
      height(x, y) {
        const { out, along } = scaleAt(x, y, 64, 40);
        // The cube keeps the scale nearly level and drops it late: an `out` of 0.5 still gives
        // 5.25 of 6, and 1 gives 0.
        return 9 * along + 6 * (1 - out ** 3);
      },
      colour(x, y) {
        const { out, along, id } = scaleAt(x, y, 64, 40);
        const armour = ramp([0x1c0f12, 0x3a1a1c, 0x5c2420].map(light), 0.3 * id + 0.6 * along);
        // Red needs both a high `out` and a warm patch in the clouds, so it comes and goes over
        // the back.
        return mixLight(armour, light(0xc8481a), smooth(0.86, 0.98, out) * smooth(0.36, 0.62, heat(x, y)));
      },
      gloss: () => 0.2,
    },
  };
}

/**
 * A table whose painter returns no `glow`, such as the radar, has no mask. The tour's tables are
 * spread last and would replace one with the same key.
 */
export const catalogueTables: Record<string, () => GlowingSurface> = {
  'table-reactor': reactor,
  'table-lagoon': lagoon,
  'table-ember': ember,
  'table-rink': rink,
  'table-spring': spring,
  'table-coals': coals,
  'table-radar': radar,
  'table-hearth': hearth,
  ...tourTables,
};
