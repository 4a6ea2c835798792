/** Paddles with one bold picture. Lengths are template pixels. */
import { mixLight, scaleLight, white } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { addLight, clouds, light, noise, ramp, type Surface, smooth } from './fields';
import { laminate, type Pen, polyline, shape } from './paddleBrush';
import type { PaddleFace } from './paddleFile';
import { scaleAt } from './tiles';

/**
 * Paints four paddle faces, each a picture worked out point by point as colour, with relief and
 * gloss on some. Waves, sun, road and eye come from formulas of position, while palms, bolt, drips
 * and crown are drawn with a pen as shapes and then sampled as coverage. The sunset and the
 * painted wall are mixed in layers from back to front, so the order of those steps decides what
 * hides what.
 */
const { cx, cy } = PADDLE_TEMPLATE;

/** A lollipop: cream and pink wound round each other. */
function candy(): Surface {
  // The sign picks the colour, and 0 is the border. Three times the angle makes three bands of
  // each colour and closes without a seam; the distance winds them, repeating about every 74 px
  // along a ray.
  const wound = (x: number, y: number) => {
    const [dx, dy] = [x - cx, y - cy];
    return Math.sin(3 * Math.atan2(dy, dx) - Math.hypot(dx, dy) * 0.085);
  };
  return {
    // The square root rises steeply from 0, so the relief drops into a narrow groove right where
    // the colours meet.
    height: (x, y) => 3.4 * Math.sqrt(Math.abs(wound(x, y))),
    colour: (x, y) => mixLight(light(0xf5517f), light(0xfff0dc), smooth(-0.12, 0.12, wound(x, y))),
    gloss: () => 0.75,
  };
}

function sprinkles(pen: Pen): void {
  const random = paintRandom(8);
  const colours = ['#ffffff', '#49c6e0', '#ffc928', '#e02a68', '#7ac943'];
  for (let i = 0; i < 52; i++) {
    pen.save();
    pen.translate(random() * 256, random() * 236);
    pen.rotate(random() * 3);
    // Shadow, body and shine, from back to front, each shifted in the turned frame of the
    // sprinkle.
    for (const [shift, style] of [
      [1.2, 'rgba(90,10,40,0.35)'],
      [0, colours[i % colours.length]],
      [-0.9, 'rgba(255,255,255,0.5)'],
    ] as const) {
      pen.fillStyle = style;
      pen.beginPath();
      pen.roundRect(-5, -2 + shift, 10, shift < 0 ? 1.4 : 4, 2);
      pen.fill();
    }
    pen.restore();
  }
}

/** Sunset over a road of light. */
function retro(): Surface {
  const horizon = 142;
  const sky = [0x2b0f5a, 0x7a1f86, 0xe0407c, 0xff8a52, 0xffc45c].map(light);
  const stars = noise(9);
  const palms = shape((pen) => {
    for (const [x, base, top, lean, size] of [
      [52, 150, 62, -12, 1],
      [206, 150, 84, 14, 0.8],
    ] as const) {
      pen.lineWidth = 4.4 * size;
      pen.beginPath();
      pen.moveTo(x, base);
      pen.quadraticCurveTo(x + lean * 0.2, (base + top) / 2, x + lean, top);
      pen.stroke();
      for (let i = 0; i < 8; i++) {
        const angle = Math.PI + (i / 7) * Math.PI;
        const [dx, dy] = [Math.cos(angle) * 34 * size, Math.sin(angle) * 17 * size];
        pen.lineWidth = 3.6 * size;
        pen.beginPath();
        pen.moveTo(x + lean, top);
        pen.quadraticCurveTo(x + lean + dx * 0.6, top + dy - 5, x + lean + dx, top + dy + 17 * size);
        pen.stroke();
      }
    }
  });
  return {
    colour(x, y) {
      if (y > horizon) {
        const depth = (y - horizon) / 94;
        // Dividing by the depth crowds the rows towards the horizon: the value runs from 200 there
        // to about 11 at y 236, with a line at each whole number.
        const rows = Math.abs(((((12 / (depth + 0.06)) % 1) + 1) % 1) - 0.5);
        // Columns are about 4 px apart at the horizon and 43 px at y 236. A negative number leaves
        // a negative remainder, so left of the centre 1 is added and the remainder taken again.
        const columns = Math.abs((((((x - cx) / (depth * 1.5 + 0.16) / 26) % 1) + 1) % 1) - 0.5);
        // Rows fade in below the horizon, where they would lie too close together to tell apart.
        const line = Math.max(smooth(0.4, 0.48, rows) * smooth(0, 0.15, depth), smooth(0.44, 0.49, columns));
        const ground = mixLight(light(0x8a2a86), light(0x2a0e4e), smooth(0, 0.7, depth));
        return mixLight(ground, light(0x59f0ff), 0.9 * line);
      }
      let colour = ramp(sky, y / horizon);
      const [dx, dy] = [x - cx, y - 100];
      const stripe = (y - 84) / 8.4;
      // Gaps open in the lower part of the sun, 8.4 px apart and widening: 16% of a step at y 84,
      // about 44% at y 126.
      const cut = y > 84 && stripe % 1 < 0.16 + 0.055 * stripe;
      const sun = (1 - smooth(57, 58, Math.hypot(dx, dy))) * (cut ? 0 : 1);
      colour = addLight(colour, light(0xff9a5a), 0.35 * (1 - smooth(50, 96, Math.hypot(dx, dy))));
      colour = mixLight(
        colour,
        ramp([light(0xfff08a), light(0xffb03c), light(0xff4f7a)], (y - 44) / 100),
        sun,
      );
      if (y < 60 && stars(x * 0.7, y * 0.7) > 0.955) colour = light(0xffffff);
      // The trunks are drawn down to y 150, but points below the horizon have returned by now, so
      // the ground cuts them off at y 142.
      return mixLight(colour, light(0x1c0836), palms(x, y));
    },
  };
}

/** A wall with fresh paint on it, outlined and dripping. */
function graffiti(): Surface {
  const rough = clouds(14, 34);
  const grit = noise(15);
  const random = paintRandom(77);
  const bolt = [
    [62, 30],
    [150, 22],
    [122, 84],
    [188, 78],
    [88, 204],
    [112, 124],
    [48, 132],
  ] as const;
  // Closes the path, unlike the brush helper of the same name, so that a stroke runs all the way
  // round.
  const outline = (pen: Pen, points: readonly (readonly [number, number])[]) => {
    pen.beginPath();
    for (const [x, y] of points) pen.lineTo(x, y);
    pen.closePath();
  };
  const fill = shape((pen) => {
    outline(pen, bolt);
    pen.fill();
  });
  const rim = shape((pen) => {
    outline(pen, bolt);
    pen.lineWidth = 9;
    pen.stroke();
  });
  const halo = shape((pen) => {
    pen.translate(7, 8);
    outline(pen, bolt);
    pen.lineWidth = 16;
    pen.stroke();
    pen.fill();
  });
  const drips = shape((pen) => {
    for (const [x, y, length] of [
      [60, 128, 52],
      [78, 126, 30],
      [98, 196, 34],
      [176, 80, 44],
      [160, 80, 22],
    ] as const) {
      pen.lineWidth = 4.6;
      pen.beginPath();
      pen.moveTo(x, y);
      pen.lineTo(x, y + length);
      pen.stroke();
      pen.beginPath();
      // An angle of 7 is past a full turn, which canvas draws as a whole circle.
      pen.arc(x, y + length, 3.4, 0, 7);
      pen.fill();
    }
  });
  const spray = shape((pen) => {
    for (const [x, y, radius] of [
      [42, 66, 40],
      [206, 150, 46],
      [198, 38, 28],
    ] as const) {
      const glow = pen.createRadialGradient(x, y, 0, x, y, radius);
      glow.addColorStop(0, white(0.95));
      glow.addColorStop(0.55, white(0.7));
      glow.addColorStop(1, white(0));
      pen.fillStyle = glow;
      pen.fillRect(0, 0, 256, 240);
      pen.fillStyle = white(0.8);
      for (let i = 0; i < 60; i++) {
        const [angle, reach] = [random() * 7, radius * (0.6 + random() * 0.8)];
        pen.beginPath();
        pen.arc(x + Math.cos(angle) * reach, y + Math.sin(angle) * reach, 0.5 + random(), 0, 7);
        pen.fill();
      }
    }
  });
  const crown = shape((pen) => {
    polyline(
      pen,
      [
        [170, 196],
        [166, 166],
        [182, 180],
        [192, 158],
        [203, 179],
        [219, 163],
        [214, 194],
        [170, 196],
      ],
      5,
    );
  });
  return {
    height: (x, y) => 1.6 * rough(x, y) + 0.5 * grit(x, y),
    colour(x, y) {
      const wall = scaleLight(light(0xa39c8c), 0.55 + 0.7 * rough(x, y));
      // The spray field holds coverage but no colour, so position picks it. Move a spot and these
      // borders must still run between the three.
      const sprayed = x < 120 ? light(0x18b6c9) : y > 90 ? light(0xf0368a) : light(0x7ad13a);
      let colour = mixLight(wall, sprayed, spray(x, y));
      colour = mixLight(colour, light(0x14121c), halo(x, y));
      colour = mixLight(
        colour,
        ramp([light(0xfff04a), light(0xff9d1e), light(0xff4a2a)], (y - 20) / 180),
        Math.max(fill(x, y), drips(x, y)),
      );
      colour = mixLight(colour, light(0xffffff), rim(x, y));
      return mixLight(colour, light(0xffffff), crown(x, y));
    },
  };
}

/** Scales like roof tiles, and an eye that looks at you. */
function dragon(): Surface {
  const shimmer = clouds(71, 60);
  const [eyeX, eyeY] = [cx, cy - 6];
  // Above 0 inside the eye, up to 30 at its centre, and below 0 outside. Height and colour both
  // branch on it, so relief and paint share one edge.
  const eyeReach = (x: number, y: number) => {
    const across = (x - eyeX) / 58;
    if (Math.abs(across) > 1) return 58 - Math.hypot(x - eyeX, 3 * (y - eyeY));
    const opening = 30 * Math.max(0, 1 - across * across) ** 0.85;
    return opening - Math.abs(y - eyeY - 3 * across);
  };
  return {
    height(x, y) {
      const lid = eyeReach(x, y);
      if (lid > 0) return 9 * smooth(0, 30, lid);
      const { out, along } = scaleAt(x, y, 25, 15);
      // A ridge round the eye: it starts 17 outside the lid, is full from -5 to -3, and sinks away
      // at the edge.
      const brow = 8 * smooth(-17, -5, lid) * smooth(0.2, -3, lid);
      return 5 * along + 2.4 * (1 - out ** 3) + brow;
    },
    colour(x, y) {
      const lid = eyeReach(x, y);
      if (lid > 0) {
        const fromPupil = Math.hypot((x - eyeX) * 1.05, y - eyeY);
        const angle = Math.atan2(y - eyeY, x - eyeX);
        // Both waves use whole numbers, so the fibres meet without a seam where atan2 jumps. The
        // result stays between 0.5 and 1.
        const fibres = 0.75 + 0.25 * Math.sin(angle * 37 + Math.sin(angle * 11) * 2);
        const iris = ramp([0xfff27a, 0xffb41e, 0xe0500e, 0x6a1206].map(light), fromPupil / 42);
        // A slit with a half height of 31, just over the eye's opening of 30, so it runs from lid
        // to lid.
        const pupil = smooth(1, 0.75, Math.hypot((x - eyeX) / 6.5, (y - eyeY) / 31));
        const glint = smooth(6, 4, Math.hypot(x - eyeX + 12, y - eyeY + 12));
        const eye = mixLight(scaleLight(iris, fibres * smooth(0, 7, lid)), light(0x080303), pupil);
        return mixLight(eye, light(0xffffff), 0.9 * glint);
      }
      const { out, along, id } = scaleAt(x, y, 25, 15);
      const metal = ramp(
        [0x6a1f14, 0xb0512a, 0xe09a3e].map(light),
        0.25 + 0.5 * along + 0.35 * Math.abs(id) * shimmer(x, y),
      );
      const seam = 1 - 0.85 * smooth(0.84, 1, out);
      return scaleLight(metal, seam * (1 - 0.7 * smooth(-9, -1, lid)));
    },
    gloss: () => 0.65,
  };
}

export const posterFaces: Record<string, () => PaddleFace> = {
  'paddle-candy': () => ({
    surface: candy(),
    overlay: sprinkles,
    inlay: laminate([
      [112, 5, '#f0a0b4'],
      [124, 8, '#f0a0b4'],
      [139, 5, '#f0a0b4'],
    ]),
  }),
  'paddle-retro': () => ({ surface: retro() }),
  'paddle-graffiti': () => ({ surface: graffiti() }),
  'paddle-dragon': () => ({ surface: dragon() }),
};
