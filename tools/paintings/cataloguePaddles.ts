/** Paddles that catalogues draw from a file, each with a mask of what glows on it. Lengths are template pixels. */
import { fillDisc } from '#paint/canvas';
import { mixLight, scaleLight } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { clamp01, clouds, type Field, light, noise, ramp, type Surface, smooth } from './fields';
import { oval, type Pen, shape } from './paddleBrush';
import type { PaddleFace } from './paddleFile';
import { hexagonAt } from './tiles';
import { tourFaces } from './tourFaces';

const { cx, cy } = PADDLE_TEMPLATE;

interface GlowingFace extends PaddleFace {
  glow?: Field; // 0 to 1
}

/** A handle doesn't glow. */
const onBlade = (y: number): number => smooth(218, 206, y);

/** Honey in the comb, some cells still empty. */
function hive(): GlowingFace {
  const drift = clouds(401, 50);
  // An id above 0.24 counts as full. `height` and `colour` both ask this function, so the relief
  // of a full cell and its honey colour can't come apart.
  const full = (x: number, y: number) => hexagonAt(x, y, 17).id > 0.24;
  const surface: Surface = {
    height(x, y) {
      const { toEdge } = hexagonAt(x, y, 17);
      // Both branches raise a wall where `toEdge` is small. At 1 a full cell stands 5 high and an
      // empty one 7. At 12 the wall is gone and the honey still bulges by 2.5, while the empty
      // cell is down to 0.
      return full(x, y)
        ? 5 * smooth(3.4, 1.4, toEdge) + 2.5 * smooth(2, 12, toEdge)
        : 7 * smooth(5, 1.4, toEdge);
    },
    colour(x, y) {
      const { toEdge, id } = hexagonAt(x, y, 17);
      // The place on the ramp comes mostly from the id, so neighbouring cells differ, and the
      // drift shades across them. With id 0.6 and drift 0.3 it is 0.2 + 0.3 + 0 = 0.5, the middle
      // colour. `ramp` clamps what runs past either end.
      const honey = ramp(
        [0xb35c06, 0xf29a12, 0xffc93a].map(light),
        0.2 + 0.5 * id + 0.5 * (drift(x, y) - 0.3),
      );
      const cell = full(x, y) ? honey : light(0x5a2e08);
      return mixLight(cell, light(0xffdf86), smooth(3.2, 1.8, toEdge));
    },
    gloss: () => 0.95,
  };
  // The walls glow, not the honey. At `toEdge` 2.3 the wall gives 0.5, and at y = 212, halfway
  // through the fade toward the handle, `onBlade` halves that to 0.25.
  return { surface, overlay: bee, glow: (x, y) => onBlade(y) * smooth(3.4, 1.2, hexagonAt(x, y, 17).toEdge) };
}

/**
 * Drawn about its own middle and turned as a whole, so the numbers below are offsets from the
 * body. Later shapes cover earlier ones: shadow, wings, body, stripes, head, eye. The closing
 * `restore` keeps the shift and the turn from whatever is drawn next.
 */
function bee(pen: Pen): void {
  pen.save();
  pen.translate(150, 92);
  pen.rotate(-0.5);
  pen.fillStyle = 'rgba(40,18,0,0.35)';
  oval(pen, 5, 9, 33, 20);
  pen.fillStyle = 'rgba(240,250,255,0.88)';
  oval(pen, -4, -24, 12, 22, -0.35);
  oval(pen, 13, -23, 11, 20, 0.35);
  pen.fillStyle = '#ffcf24';
  oval(pen, 0, 0, 32, 20);
  pen.fillStyle = '#24160c';
  for (const x of [-17, -1, 15]) {
    pen.beginPath();
    // Stripes get shorter away from the middle to stay inside the rounded body. At x = -17 one
    // runs from -14.26 to 14.26, at x = -1 from -17.78 to 17.78.
    pen.roundRect(x - 4, -18 + Math.abs(x) * 0.22, 8, 36 - Math.abs(x) * 0.44, 4);
    pen.fill();
  }
  fillDisc(pen, 31, 0, 12);
  pen.fillStyle = '#ffffff';
  fillDisc(pen, 35, -4, 3.6);
  pen.restore();
}

/** Two carp circling in a pond. */
function koi(): GlowingFace {
  const water = clouds(411, 60, 4);
  const rings: Field = (x, y) => {
    // The sine repeats every 2π / 0.42, about 15 pixels, and only its top above 0.75 shows, which
    // leaves thin rings. They are at full strength up to 20 pixels from the middle and gone at 64.
    const ripple = (fromX: number, fromY: number) => {
      const radius = Math.hypot(x - fromX, y - fromY);
      return smooth(0.75, 1, Math.sin(radius * 0.42)) * smooth(64, 20, radius);
    };
    // The stronger ripple wins. A sum could pass 1 where two rings cross, and this field is also
    // the glow mask.
    return Math.max(ripple(58, 60), ripple(200, 176));
  };
  return {
    surface: {
      height: (x, y) => 2 * rings(x, y) + 5 * water(x, y),
      colour: (x, y) =>
        mixLight(
          ramp([0x0c3a48, 0x16707c].map(light), water(x, y) * 1.3 - 0.1),
          light(0xa6e8e4),
          0.4 * rings(x, y),
        ),
      gloss: () => 0.5,
    },
    // The leaves come first, so a carp that reaches one swims over it.
    overlay(pen) {
      lily(pen, 196, 40, 19);
      lily(pen, 58, 178, 16);
      // The two places and turns are half a turn apart about the middle of the template, so the
      // carp chase each other. Move one and the other needs the opposite move.
      carp(pen, cx + 38, cy - 2, 1.25, ['#fff4e6', '#f0521e']);
      carp(pen, cx - 38, cy + 2, 1.25 + Math.PI, ['#f7792a', '#fff4e6']);
    },
    glow: rings,
  };
}

/**
 * The arc leaves out 0.55 radians on the right, and starting the path at the middle turns that gap
 * into a notch. In the flower, `i` is an angle in radians that both places a petal and turns it.
 */
function lily(pen: Pen, x: number, y: number, size: number): void {
  pen.fillStyle = '#3f9a54';
  pen.beginPath();
  pen.moveTo(x, y);
  pen.arc(x, y, size, 0.3, 2 * Math.PI - 0.25);
  pen.fill();
  pen.fillStyle = '#f7b6d0';
  for (let i = 0; i < 6; i++) oval(pen, x + 6 * Math.cos(i), y + 6 * Math.sin(i), 6, 3.2, i);
}

/**
 * The fish lies along its own x axis with the nose at 66 and the tail toward -92, so `turn` is the
 * direction it swims in.
 */
function carp(pen: Pen, x: number, y: number, turn: number, [skin, patch]: readonly [string, string]): void {
  pen.save();
  pen.translate(x, y);
  pen.rotate(turn);
  const body = new Path2D(
    'M66 4C56 -16 20 -24 -14 -14C-34 -8 -48 2 -58 14C-44 14 -24 16 -4 18C28 24 54 20 66 4Z',
  );
  const tail = new Path2D('M-52 12C-70 4 -82 8 -92 -4C-88 14 -90 26 -82 40C-74 26 -62 22 -52 12Z');
  const fins = new Path2D(
    'M22 -18C18 -34 4 -42 -10 -42C0 -34 2 -24 4 -16ZM22 20C20 34 8 44 -6 46C2 38 4 26 4 18Z',
  );
  pen.fillStyle = 'rgba(2,26,34,0.4)';
  pen.translate(6, 8);
  pen.fill(body);
  pen.fill(tail);
  // Takes back the shadow's shift exactly. Without it the fish would lie on top of its own shadow.
  pen.translate(-6, -8);
  pen.fillStyle = skin;
  // Fins and tail let a little water through. The body follows at full strength and hides where
  // they join it.
  pen.globalAlpha = 0.85;
  pen.fill(fins);
  pen.fill(tail);
  pen.globalAlpha = 1;
  pen.fill(body);
  // From here on paint stays inside the body, so patches and scales may be drawn past its outline.
  // The `restore` at the end lifts the clip.
  pen.clip(body);
  pen.fillStyle = patch;
  oval(pen, 34, -8, 17, 13, 0.3);
  oval(pen, -4, 6, 19, 12, -0.4);
  oval(pen, -38, 4, 11, 9);
  pen.strokeStyle = 'rgba(120,40,10,0.25)';
  pen.lineWidth = 1.2;
  for (let i = -5; i < 5; i++) {
    pen.beginPath();
    pen.arc(i * 9, 2, 12, -1, 1);
    pen.stroke();
  }
  pen.fillStyle = '#1b1210';
  fillDisc(pen, 51, -5, 3.4);
  fillDisc(pen, 53, 9, 3.4);
  pen.restore();
}

/** A friend. */
function panda(): GlowingFace {
  const fur = noise(421);
  // The mask has its own discs and doesn't follow the eyes painted in the overlay. Moving the eyes
  // means changing both.
  const eyes = shape((pen) => {
    fillDisc(pen, 94, 112, 7);
    fillDisc(pen, 162, 112, 7);
  });
  return {
    surface: {
      // The noise is squeezed across and stretched down, about 1.1 by 2.9 pixels a bump, which
      // reads as short upright hairs. Brightness stays between 0.9 and 1.02.
      colour: (x, y) => scaleLight(light(0xf4f1ea), 0.9 + 0.12 * fur(x * 0.9, y * 0.35)),
    },
    overlay(pen) {
      pen.fillStyle = '#1d1d24';
      fillDisc(pen, 46, 36, 33);
      fillDisc(pen, 210, 36, 33);
      oval(pen, 92, 112, 27, 33, 0.55);
      oval(pen, 164, 112, 27, 33, -0.55);
      pen.fillStyle = '#ffffff';
      fillDisc(pen, 95, 112, 14);
      fillDisc(pen, 161, 112, 14);
      pen.fillStyle = '#15151a';
      fillDisc(pen, 97, 113, 9.5);
      fillDisc(pen, 159, 113, 9.5);
      pen.fillStyle = '#ffffff';
      fillDisc(pen, 93, 109, 3.6);
      fillDisc(pen, 155, 109, 3.6);
      pen.fillStyle = 'rgba(255,140,160,0.6)';
      oval(pen, 66, 154, 15, 9);
      oval(pen, 190, 154, 15, 9);
      pen.fillStyle = '#15151a';
      oval(pen, cx, 147, 14, 9);
      pen.strokeStyle = '#15151a';
      pen.lineWidth = 4.5;
      for (const side of [-1, 1]) {
        pen.beginPath();
        pen.moveTo(cx, 155);
        pen.quadraticCurveTo(cx + side * 2, 172, cx + side * 20, 168);
        pen.stroke();
      }
    },
    glow: eyes,
  };
}

/** Straight from the oven. */
function pizza(): GlowingFace {
  const bubbles = clouds(431, 24, 4);
  const browned = clouds(432, 16, 3);
  // Distance from the middle, slightly squashed and pushed up to 3 pixels either way by the
  // browning, so the crust has an uneven inner border. A distance of 84 with browning 0.5 gives
  // 0.5.
  const rim = (x: number, y: number) =>
    smooth(80, 88, Math.hypot((x - cx) * 1.02, (y - cy) * 0.96) + 6 * (browned(x, y) - 0.5));
  const slices = [
    [86, 66],
    [160, 58],
    [192, 122],
    [66, 134],
    [128, 122],
    [166, 176],
    [104, 186],
  ] as const;
  // One mask lifts the slices, colours them and makes them glow, so the three stay on the same
  // spots.
  const sausage = shape((pen) => {
    for (const [x, y] of slices) fillDisc(pen, x, y, 20);
  }, 0.8);
  return {
    surface: {
      height: (x, y) => 11 * rim(x, y) + 6 * bubbles(x, y) + 4 * sausage(x, y),
      colour(x, y) {
        const cheese = ramp([0xf08a1c, 0xffc23c, 0xffe690].map(light), 1.9 * (bubbles(x, y) - 0.25));
        const crust = ramp([0x8a4414, 0xd68f3e, 0xf0bd72].map(light), 1.8 * (browned(x, y) - 0.2));
        // Sampling at doubled coordinates halves the size of the spots, so the meat doesn't repeat
        // the crust's pattern. This share doesn't pass through `ramp`, which would clamp it, and
        // 1.6 * (0.2 - 0.3) would be negative.
        const meat = mixLight(light(0xb8281a), light(0x7a120e), clamp01(1.6 * (browned(x * 2, y * 2) - 0.3)));
        // The crust goes on last and covers a slice that reaches the rim.
        return mixLight(mixLight(cheese, meat, sausage(x, y)), crust, rim(x, y));
      },
      gloss: (x, y) => 0.7 - 0.5 * rim(x, y),
    },
    overlay(pen) {
      for (const [x, y, turn] of [
        [124, 84, 0.4],
        [156, 96, 2.2],
        [98, 154, 3.6],
        [140, 154, 1.2],
        [58, 100, 5.2],
      ] as const) {
        pen.save();
        pen.translate(x, y);
        pen.rotate(turn);
        pen.fillStyle = '#2f7d2c';
        oval(pen, 0, 0, 13, 6.4);
        pen.strokeStyle = '#79bd5a';
        pen.lineWidth = 1.4;
        pen.beginPath();
        pen.moveTo(-12, 0);
        pen.lineTo(12, 0);
        pen.stroke();
        pen.restore();
      }
    },
    glow: sausage,
  };
}

/** The full moon. */
function moon(): GlowingFace {
  const random = paintRandom(441);
  const dust = clouds(442, 60, 6);
  const seas = clouds(443, 74, 4);
  // Cubing makes small craters common: a draw of 0.5 gives radius 6.1, and 0.9 gives 16.4. The
  // draws are taken in the order x, y, radius, so one more call in between would move the craters
  // after it.
  const craters = Array.from(
    { length: 46 },
    () => [random() * 230 + 13, random() * 220 + 8, 4 + 17 * random() ** 3] as const,
  );
  const surface: Surface = {
    height(x, y) {
      let height = 8 * dust(x, y);
      for (const [mx, my, radius] of craters) {
        const out = Math.hypot(x - mx, y - my) / radius;
        // `out` is the distance in radii. For a radius of 10 the floor lies 1.8 below the ground
        // and the rim about 2.3 above. Both terms are 0 from 1.5 on, so the test saves work
        // without cutting off a slope.
        if (out < 1.5) height += radius * (0.24 * smooth(1.5, 1, out) - 0.42 * smooth(1.05, 0.6, out));
      }
      return height;
    },
    colour: (x, y) =>
      scaleLight(
        mixLight(light(0xe9e6dc), light(0x8e96a8), smooth(0.45, 0.62, seas(x, y))),
        0.75 + 0.4 * dust(x, y),
      ),
  };
  const rim = (x: number, y: number) =>
    craters.reduce((light, [mx, my, radius]) => {
      const out = Math.hypot(x - mx, y - my) / radius;
      // A band about the rim, full from 1 to 1.04 radii and gone at 0.82 and 1.22. Here `light` is
      // the strongest value so far, not the imported colour function, and taking the maximum keeps
      // overlapping craters within 1.
      return Math.max(light, smooth(0.82, 1, out) * smooth(1.22, 1.04, out));
    }, 0);
  return { surface, glow: (x, y) => onBlade(y) * rim(x, y) };
}

/** Half a melon, with its pips. */
function melon(): GlowingFace {
  const flesh = clouds(451, 18, 4);
  // 1 lies 100 pixels to the side or 106 up or down, so the rind follows an oval.
  const out = (x: number, y: number) => Math.hypot((x - cx) / 100, (y - cy) / 106);
  const pips = shape((pen) => {
    for (const [count, reach] of [
      [7, 0.32],
      [13, 0.6],
    ] as const) {
      for (let i = 0; i < count; i++) {
        // `reach` serves twice: as the part of a step by which the ring starts turned, and as its
        // distance from the middle. The first of the 7 pips sits at 0.32 / 7 of a turn, about 16
        // degrees, and 32% of the way out.
        const angle = ((i + reach) / count) * 2 * Math.PI;
        oval(pen, cx + Math.cos(angle) * 100 * reach, cy + Math.sin(angle) * 106 * reach, 7.4, 4, angle);
      }
    }
  });
  return {
    surface: {
      height: (x, y) => 3 * flesh(x, y) + 2.4 * pips(x, y),
      colour(x, y) {
        const from = out(x, y);
        const red = mixLight(light(0xff4a56), light(0xe02440), flesh(x, y));
        // Each mix covers the one before it further out, so the order matters. At 0.9 the pale
        // layer is complete, light green covers about 84% of it and dark green hasn't begun.
        let colour = mixLight(red, light(0xffe9d2), smooth(0.8, 0.87, from));
        colour = mixLight(colour, light(0x9bd86a), smooth(0.87, 0.91, from));
        colour = mixLight(colour, light(0x1e7a34), smooth(0.92, 0.94, from));
        return mixLight(colour, light(0x24120e), pips(x, y));
      },
      gloss: () => 0.6,
    },
    glow: pips,
  };
}

/**
 * Holds the painters themselves, so the noise and masks of a face made here are built when its
 * function is called. The tour's faces are spread last and would replace one with the same key.
 */
export const cataloguePaddles: Record<string, () => GlowingFace> = {
  'paddle-hive': hive,
  'paddle-koi': koi,
  'paddle-panda': panda,
  'paddle-pizza': pizza,
  'paddle-moon': moon,
  'paddle-melon': melon,
  ...tourFaces,
};
