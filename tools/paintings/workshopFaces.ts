/** Paddles that somebody built: of rubber, cane, steel, brass and gold. Lengths are template pixels. */
import { fillDisc } from '#paint/canvas';
import { mixLight, scaleLight } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { clouds, light, noise, ramp, type Surface, smooth } from './fields';
import { bands, laminate, outline, type Pen, polyline, shape } from './paddleBrush';
import type { PaddleFace } from './paddleFile';
import { stampMark } from './stamp';

/**
 * The dial, the chip, the wreath and the star are placed from this centre. The canes, seams and
 * gears use fixed template coordinates instead, so they would stay behind if the template's centre
 * moved.
 */
const { cx, cy } = PADDLE_TEMPLATE;

/** One colour, with the sign of the game above the handle. */
function proRubber(base: number, print: number): Surface {
  // shape gives back a function of x and y, which the surface reads as the share of print at that
  // pixel.
  const mark = shape((pen) => {
    pen.translate(cx, 168);
    stampMark(pen, 38);
  });
  const drift = clouds(3, 90, 3);
  const sheet = light(base);
  const ink = light(print);
  return {
    // Where the mark is full, 15 parts in 100 of the sheet still come through, so the drift of the
    // rubber also shows in the print.
    colour: (x, y) => mixLight(scaleLight(sheet, 0.9 + 0.25 * drift(x, y)), ink, 0.85 * mark(x, y)),
  };
}

/** Canes side by side under a leafy twig. */
function bamboo(): Surface {
  // Left edge and width of each cane. They must ascend and touch, as 22 + 25 = 47 does, because
  // caneAt takes a cane to reach as far as the next edge.
  const canes = [
    [-8, 30],
    [22, 25],
    [47, 34],
    [81, 27],
    [108, 33],
    [141, 26],
    [167, 35],
    [202, 28],
    [230, 34],
  ] as const;
  // Nodes and tones draw from this one generator in turn. Swapping the two lines, or adding a
  // cane, hands other numbers to the rest.
  const random = paintRandom(31);
  // For each cane, the height of its first node and the distance between nodes. The distance
  // starts at 62, so toNode does not divide by zero.
  const nodes = canes.map(() => [random() * 70, 62 + random() * 22] as const);
  const tones = canes.map(() => random());
  const fibre = clouds(5, 14, 3);
  // Draws from the stem at the origin to a tip at (length, 0). The two edges bulge by 0.17 and
  // 0.15, so the blade is slightly uneven. Restoring the pen keeps one leaf's turn from adding to
  // the next.
  const leaf = (pen: Pen, x: number, y: number, length: number, turn: number) => {
    pen.save();
    pen.translate(x, y);
    pen.rotate(turn);
    pen.beginPath();
    pen.moveTo(0, 0);
    pen.quadraticCurveTo(length * 0.35, -length * 0.17, length, 0);
    pen.quadraticCurveTo(length * 0.35, length * 0.15, 0, 0);
    pen.fill();
    pen.restore();
  };
  // Leaves, shadow and relief are all drawn by this one function, so a leaf moved here moves in
  // all three.
  const spray = (pen: Pen) => {
    polyline(
      pen,
      [
        [34, 176],
        [70, 148],
        [112, 128],
        [158, 116],
      ],
      2.4,
    );
    polyline(
      pen,
      [
        [226, 40],
        [196, 54],
        [170, 60],
      ],
      2,
    );
    // Stem position, length and turn in radians. The y axis points down, so a negative turn lifts
    // the tip. The stems sit on or within two pixels of a joint of the twigs above.
    for (const [x, y, length, turn] of [
      [70, 148, 62, -1.15],
      [72, 148, 52, 0.5],
      [112, 128, 66, -0.95],
      [112, 128, 58, 0.75],
      [158, 116, 64, -0.35],
      [156, 116, 52, 0.45],
      [196, 54, 50, 2.2],
      [170, 60, 56, 2.75],
      [172, 60, 44, 1.7],
    ] as const)
      leaf(pen, x, y, length, turn);
  };
  const leaves = shape(spray);
  // The same twigs, moved 4 right and 6 down. The move has to come before the drawing to have an
  // effect.
  const shadow = shape((pen) => {
    pen.translate(4, 6);
    spray(pen);
  }, 2.5);
  const puffed = shape(spray, 2);
  // Finds the last cane whose left edge is not beyond x. The value across runs from -1 at its left
  // edge to 1 at its right: x = 55.5 lies in the cane at 47, 34 wide, and gives 8.5 / 34 * 2 - 1 =
  // -0.5.
  const caneAt = (x: number) => {
    let index = 0;
    for (const [i, [from]] of canes.entries()) if (x >= from) index = i;
    const [from, width] = canes[index];
    return { index, across: ((x - from) / width) * 2 - 1 };
  };
  const toNode = (y: number, index: number) => {
    const [first, apart] = nodes[index];
    // The remainder keeps the sign of y - first, so apart is added to bring it above zero. With
    // first 50, apart 70 and y 40, -10 becomes 60, and the nearer node is then 10 away.
    const along = (((y - first) % apart) + apart) % apart;
    return Math.min(along, apart - along);
  };
  return {
    height(x, y) {
      const { index, across } = caneAt(x);
      // A half-round profile: 11 high in the middle, 8.8 at across 0.6, and 0 at the edge. Without
      // the maximum, an x past the last cane would give the root of a negative number.
      const cane = 11 * Math.sqrt(Math.max(0, 1 - across * across));
      const node = 1.6 * (1 - smooth(1, 3.6, toNode(y, index)));
      return cane + node + 3 * puffed(x, y);
    },
    colour(x, y) {
      const { index, across } = caneAt(x);
      const leafy = leaves(x, y);
      const cane = mixLight(light(0xc9b755), light(0x8fa04a), tones[index]);
      const ring = 1 - smooth(0.4, 2, toNode(y, index));
      // Squeezing x by 3 and stretching y by 4 draws the clouds out into fibres that run along the
      // cane.
      const grain = 0.85 + 0.3 * fibre(x * 3, y * 0.25);
      // Darkens the outer 14% of each half, down to 0.3 at the edge where two canes meet.
      const gap = 1 - 0.7 * smooth(0.86, 1, Math.abs(across));
      const stalk = scaleLight(
        mixLight(cane, light(0x5a4a1c), 0.7 * ring),
        grain * gap * (1 - 0.5 * shadow(x, y)),
      );
      const blade = scaleLight(light(0x2f7a2c), 0.8 + 0.5 * fibre(x, y * 2));
      // The blade is laid over the finished stalk, so the shadow darkens canes but not the leaves
      // themselves.
      return mixLight(stalk, blade, leafy);
    },
    gloss: () => 0.35,
  };
}

/** A face of steel plates: two lamps and a grille. */
function robot(): Surface {
  const brushed = clouds(41, 60, 6);
  // The seams mirror across x = 128, as do the rivets, the eyes and the limits in plate. Moving
  // one side alone breaks the symmetry.
  const seams = shape((pen) => {
    polyline(
      pen,
      [
        [0, 66],
        [78, 66],
        [94, 50],
        [162, 50],
        [178, 66],
        [256, 66],
      ],
      2.6,
    );
    polyline(
      pen,
      [
        [0, 148],
        [62, 148],
        [76, 162],
        [180, 162],
        [194, 148],
        [256, 148],
      ],
      2.6,
    );
    polyline(
      pen,
      [
        [128, 0],
        [128, 50],
      ],
      2.6,
    );
    polyline(
      pen,
      [
        [36, 148],
        [36, 240],
      ],
      2.6,
    );
    polyline(
      pen,
      [
        [220, 148],
        [220, 240],
      ],
      2.6,
    );
  }, 0.6);
  const rivetsAt = [
    [64, 54],
    [192, 54],
    [104, 40],
    [152, 40],
    [50, 78],
    [206, 78],
    [50, 136],
    [206, 136],
    [70, 174],
    [186, 174],
    [112, 24],
    [144, 24],
    [48, 176],
    [208, 176],
  ] as const;
  const rivets = shape((pen) => {
    for (const [x, y] of rivetsAt) {
      pen.beginPath();
      // Seven radians is more than a full turn of about 6.28, for which the canvas draws the whole
      // circle.
      pen.arc(x, y, 3.4, 0, 7);
      pen.fill();
    }
  }, 0.8);
  const eyes = [
    [90, 106],
    [166, 106],
  ] as const;
  // Distance to the nearer eye. Height, colour, gloss and glow need only this one number to treat
  // both lamps alike.
  const fromEye = (x: number, y: number) => Math.min(...eyes.map(([ex, ey]) => Math.hypot(x - ex, y - ey)));
  const slots = shape((pen) => {
    for (let i = 0; i < 6; i++) {
      pen.beginPath();
      // Slots 7.4 wide at steps of 12.6 leave bars of 5.2 between them. The last one starts at 92
      // + 5 * 12.6 = 155.
      pen.roundRect(92 + i * 12.6, 172, 7.4, 22, 3.6);
      pen.fill();
    }
  }, 0.7);
  // The limits 58 and 155 lie halfway between the two levels of each bent seam, 50 and 66, and 148
  // and 162. The side strips are a little darker: (20, 40) gets 1.08 - 0.06 = 1.02.
  const plate = (x: number, y: number) =>
    (y < 58 ? 1.08 : y > 155 ? 0.86 : 0.98) + (x < 36 || x > 220 ? -0.06 : 0);
  return {
    height(x, y) {
      const eye = fromEye(x, y);
      // From outside in: 0 beyond 30, a rim of 5 between 27 and 24.5, back to 0 at 22, then a dome
      // that rises to 5 at the centre. The maximum keeps the root valid outside the lens.
      const socket =
        5 * smooth(30, 27, eye) - 5 * smooth(24.5, 22, eye) + 5 * Math.sqrt(Math.max(0, 1 - (eye / 22) ** 2));
      return socket - 2 * seams(x, y) + 2.6 * rivets(x, y) - 3 * slots(x, y);
    },
    colour(x, y) {
      const eye = fromEye(x, y);
      // Stretching x and squeezing y turns the clouds into long horizontal scratches.
      const steel = scaleLight(light(0x8d959e), plate(x, y) * (0.72 + 0.5 * brushed(x * 0.12, y * 5)));
      // The larger of the two, not their sum, so the share of dark stays at 0.94 or less even
      // where a seam meets a slot.
      const dark = Math.max(seams(x, y) * 0.75, slots(x, y) * 0.94);
      const lens = smooth(24.5, 22.5, eye);
      return mixLight(mixLight(steel, light(0x0c0e12), dark), light(0x102c3c), lens);
    },
    gloss: (x, y) => 0.5 + 0.4 * smooth(24, 22, fromEye(x, y)),
    glow(x, y) {
      const eye = fromEye(x, y);
      const iris = smooth(19, 6, eye);
      const around = 0.2 * smooth(48, 22, eye);
      // A bright iris and a faint halo that ends 48 from the eye. At the centre iris is 1 and
      // around 0.2, so blue is 1 + 0.09 = 1.09; at 22 the iris is gone and 0.09 is left.
      return [0.16 * iris + 0.02 * around, 0.85 * iris + 0.35 * around, iris + 0.45 * around];
    },
  };
}

/** A board of circuits round a chip. */
function cyber(): Surface {
  const random = paintRandom(2077);
  const traces: (readonly [number, number])[][] = [];
  const pads: (readonly [number, number])[] = [];
  const pins = 7;
  for (let side = 0; side < 4; side++) {
    for (let pin = 0; pin < pins; pin++) {
      // Centres the pins on the side: 0 to 6 become -24 to 24 in steps of 8.
      const across = (pin - (pins - 1) / 2) * 8;
      // Outer pins run out further before they bend, 35 against 14 for the middle one, before
      // chance adds its part. The 3 is the middle of seven pins and has to follow a change of that
      // count.
      const bend = 14 + Math.abs(pin - 3) * 7 + random() * 5;
      // Traces lean away from the middle. The middle pin has across 0, whose sign would be 0 and
      // leave it straight, so it counts as 1 and leans to the positive side.
      const slant = Math.sign(across || 1) * (14 + random() * 16);
      // One trace as if it left the chip along positive y: straight out from 32, just past the
      // chip's edge at 30, then at 45 degrees, since x and y change by the same amount, then
      // straight again.
      const local: [number, number][] = [
        [across, 32],
        [across, 32 + bend],
        [across + slant, 32 + bend + Math.abs(slant)],
        [across + slant, 32 + bend + Math.abs(slant) + 8 + random() * 34],
      ];
      // Turns the trace by quarter turns about the chip's middle, 6 above the centre. On side 1,
      // the local point (8, 32) becomes (-32, 8) from that middle.
      const turned = local.map(([x, y]): [number, number] => {
        const [cos, sin] = [
          [1, 0],
          [0, 1],
          [-1, 0],
          [0, -1],
        ][side];
        return [cx + x * cos - y * sin, cy - 6 + x * sin + y * cos];
      });
      traces.push(turned);
      pads.push(turned[3]);
    }
  }
  // Gives a painter for a width, so the sharp wires and their glow follow the same traces. The
  // nodes below work alike.
  const lines = (width: number) => (pen: Pen) => {
    for (const trace of traces) polyline(pen, trace, width);
  };
  const wires = shape(lines(2.2));
  const wiresGlow = shape(lines(2.4), 4);
  const nodes = (radius: number) => (pen: Pen) => {
    for (const [x, y] of pads) {
      pen.beginPath();
      pen.arc(x, y, radius, 0, 7);
      pen.fill();
    }
  };
  const lit = shape(nodes(3.6));
  const litGlow = shape(nodes(6), 5);
  const chip = shape((pen) => {
    pen.beginPath();
    pen.roundRect(cx - 30, cy - 36, 60, 60, 5);
    pen.fill();
  }, 0.8);
  const core = shape((pen) => {
    const hexagon = (radius: number) => {
      // Each hexagon starts a new path, or filling the small one would also fill the large one
      // that was only stroked.
      pen.beginPath();
      for (let i = 0; i < 6; i++)
        pen.lineTo(cx + radius * Math.sin((i * Math.PI) / 3), cy - 6 + radius * Math.cos((i * Math.PI) / 3));
      pen.closePath();
    };
    pen.lineWidth = 3;
    hexagon(19);
    pen.stroke();
    hexagon(10);
    pen.fill();
  });
  const coreGlow = shape((pen) => {
    pen.beginPath();
    pen.arc(cx, cy - 6, 17, 0, 7);
    pen.fill();
  }, 8);
  const weave = (x: number, y: number) => 0.5 + 0.5 * Math.sin(x * 1.6) * Math.sin(y * 1.6);
  return {
    height: (x, y) => 0.9 * wires(x, y) + 4 * chip(x, y) + 1.2 * lit(x, y),
    colour(x, y) {
      const board = scaleLight(
        mixLight(light(0x0d4a54), light(0x08323f), smooth(0, 236, y)),
        0.8 + 0.3 * weave(x, y),
      );
      const copper = mixLight(board, light(0x39d3c8), 0.75 * wires(x, y));
      // The chip goes on last and hides the copper below it.
      return mixLight(copper, light(0x121a22), chip(x, y));
    },
    gloss: () => 0.4,
    glow(x, y) {
      // The three parts can add up to 2.2 where they overlap, hence the limit of 1.
      const cyan = Math.min(1, 0.6 * wiresGlow(x, y) + litGlow(x, y) * 0.8 + 0.8 * coreGlow(x, y));
      const hot = Math.min(1, lit(x, y) + core(x, y));
      return [0.03 * cyan + 0.75 * hot, 0.55 * cyan + 0.95 * hot, 0.6 * cyan + 0.9 * hot];
    },
  };
}

/** Gears behind a pressure gauge, on riveted brass. */
function steampunk(): Surface {
  const worn = clouds(61, 44);
  // Centre, radius, number of teeth and colour. The order counts: where two gears cover a pixel
  // equally, gearAt shows the later one.
  const gearsAt = [
    [72, 66, 44, 12, 0xb8722e],
    [186, 62, 36, 10, 0xd9a441],
    [196, 146, 46, 12, 0x9a5a2c],
    [64, 162, 40, 10, 0xd0a050],
    [122, 24, 22, 8, 0x8a6a3a],
  ] as const;
  const gears = gearsAt.map(([x, y, radius, teeth, colour]) => ({
    colour: light(colour),
    cover: shape((pen) => {
      pen.beginPath();
      // Four points to a tooth: the second and third lie on the full radius, the others at 0.82 of
      // it. Twelve teeth make 48 points, 7.5 degrees apart.
      for (let i = 0; i < teeth * 4; i++) {
        const angle = (i / (teeth * 4)) * 2 * Math.PI;
        const reach = i % 4 === 1 || i % 4 === 2 ? radius : radius * 0.82;
        pen.lineTo(x + reach * Math.cos(angle), y + reach * Math.sin(angle));
      }
      pen.closePath();
      pen.fill();
      // From here on, drawing erases. The five holes and the axle must therefore come after the
      // fill.
      pen.globalCompositeOperation = 'destination-out';
      for (let i = 0; i < 5; i++) {
        // Adding the radius as an angle turns the holes differently in gears of different size.
        const angle = (i / 5) * 2 * Math.PI + radius;
        fillDisc(
          pen,
          x + radius * 0.48 * Math.cos(angle),
          y + radius * 0.48 * Math.sin(angle),
          radius * 0.17,
        );
      }
      fillDisc(pen, x, y, radius * 0.12);
    }, 0.6),
  }));
  const rivets = shape((pen) => {
    for (let i = 0; i < 22; i++) {
      const angle = (i / 22) * 2 * Math.PI;
      fillDisc(pen, cx + 92 * Math.cos(angle), cy + 98 * Math.sin(angle), 3.4);
    }
  }, 0.8);
  const dialAt = [cx, cy + 2] as const;
  const marks = shape((pen) => {
    for (let i = 0; i <= 20; i++) {
      // The scale sweeps 270 degrees, from 135 at the lower left over the top to 405 at the lower
      // right. Mark 10 stands at 270, which is straight up since y points down. Every fifth mark
      // is longer and thicker.
      const angle = Math.PI * (0.75 + (1.5 * i) / 20);
      const inner = i % 5 === 0 ? 21 : 25;
      pen.lineWidth = i % 5 === 0 ? 2.4 : 1.2;
      outline(pen, [
        [dialAt[0] + inner * Math.cos(angle), dialAt[1] + inner * Math.sin(angle)],
        [dialAt[0] + 30 * Math.cos(angle), dialAt[1] + 30 * Math.sin(angle)],
      ]);
      pen.stroke();
    }
  });
  const needle = shape((pen) => {
    // Moving to the dial first makes it the pivot of the turn. At 0.75 radians the needle stops
    // just short of the last mark, at about 0.785.
    pen.translate(...dialAt);
    pen.rotate(0.75);
    outline(pen, [
      [-8, -2.6],
      [27, 0],
      [-8, 2.6],
    ]);
    pen.fill();
    fillDisc(pen, 0, 0, 4.4);
  });
  const toDial = (x: number, y: number) => Math.hypot(x - dialAt[0], y - dialAt[1]);
  const gearAt = (x: number, y: number) => {
    let cover = 0;
    let colour = gears[0].colour;
    for (const gear of gears) {
      const here = gear.cover(x, y);
      // With no gear at the pixel this ends on the last gear's colour, which does no harm because
      // a cover of 0 gives it no weight.
      if (here >= cover) [cover, colour] = [here, gear.colour];
    }
    return { cover, colour };
  };
  return {
    height(x, y) {
      const dial = toDial(x, y);
      // Going inwards, the ring rises to 7 between 42 and 39, then drops to 1 between 35 and 32.
      // Gears and rivets fade out by 41, so they do not bulge through the dial.
      const bezel = 7 * smooth(42, 39, dial) - 6 * smooth(35, 32, dial);
      return (
        4 * gearAt(x, y).cover * smooth(41, 43, dial) + bezel + 2.6 * rivets(x, y) * smooth(41, 43, dial)
      );
    },
    colour(x, y) {
      const dial = toDial(x, y);
      const { cover, colour } = gearAt(x, y);
      const patina = 0.55 + 0.75 * worn(x, y);
      const plate = scaleLight(light(0x4a3420), patina);
      const machine = mixLight(
        mixLight(plate, scaleLight(colour, patina), cover),
        light(0xe8bc62),
        rivets(x, y),
      );
      // Beyond 42 both mixes below would have a share of 0, so leaving here gives the same colour
      // without the work for the dial.
      if (dial > 42) return machine;
      const bezel = mixLight(machine, light(0xe2b04e), smooth(42, 41, dial));
      let face = mixLight(light(0xf4e6c4), light(0xc9a66a), smooth(10, 34, dial));
      face = mixLight(face, light(0x2c1a10), marks(x, y));
      face = mixLight(face, light(0xb3261a), needle(x, y));
      return mixLight(bezel, face, smooth(34, 33, dial));
    },
    gloss: (x, y) => (toDial(x, y) < 33 ? 0.2 : 0.7),
  };
}

/** Turned on a lathe, a wreath engraved round a star. */
function gold(): Surface {
  const lathe = noise(111);
  const leaves = shape((pen) => {
    const count = 34;
    for (let i = 0; i < count; i++) {
      const angle = (i / count) * 2 * Math.PI;
      for (const side of [-1, 1]) {
        pen.save();
        pen.translate(cx + 80 * Math.cos(angle), cy + 85 * Math.sin(angle));
        // A quarter turn past the angle points along the wreath, and 0.62 to either side spreads
        // the pair. Each leaf reaches from -1 to 19, so the two meet at the stem.
        pen.rotate(angle + Math.PI / 2 + side * 0.62);
        pen.beginPath();
        pen.ellipse(9, 0, 10, 3.7, 0, 0, 7);
        pen.fill();
        pen.restore();
      }
    }
  }, 0.7);
  const rings = (radius: number) =>
    smooth(1.5, 0.5, Math.abs(radius - 62)) + smooth(1.5, 0.5, Math.abs(radius - 57));
  const star = (x: number, y: number) => {
    const radius = Math.hypot(x - cx, y - cy);
    const angle = Math.atan2(x - cx, cy - y);
    const fold = Math.abs((((angle / (2 * Math.PI)) * 5 + 10.5) % 1) - 0.5) * 2; // 1 on a point, 0 in a notch
    // How far the star extends in this direction: 19 at fold 0 and 19 / 0.4 = 47.5 at fold 1,
    // which stays inside the inner ring at 57.
    const reach = 19 / (1 - 0.6 * fold);
    return { inside: smooth(1, -1, radius - reach), ridge: Math.max(0, reach - radius) * 0.34 };
  };
  return {
    height(x, y) {
      // Shrinking y makes the rings slightly taller than wide, as the wreath is with 80 by 85. The
      // colour below uses the same radius, so the lathe's grooves run along with them.
      const radius = Math.hypot(x - cx, (y - cy) * 0.95);
      return 2.6 * leaves(x, y) - 1.6 * rings(radius) + star(x, y).ridge;
    },
    colour(x, y) {
      const [dx, dy] = [x - cx, y - cy];
      const radius = Math.hypot(dx, dy * 0.95);
      const angle = Math.atan2(dy, dx);
      // Doubling the angle gives two bright wedges on opposite sides, as on turned metal. The
      // power of 2.2 below narrows them.
      const sheen = 0.5 + 0.5 * Math.cos(2 * (angle + 0.75));
      // Only the radius varies here, so the tone is the same all the way along a ring.
      const turned = 0.85 + 0.3 * lathe(radius * 1.6, 3);
      const metal = ramp([0x5e430f, 0xb8862b, 0xffe08a].map(light), 0.1 + 0.85 * sheen ** 2.2);
      const raised = Math.max(leaves(x, y), star(x, y).inside);
      return mixLight(scaleLight(metal, turned), light(0xf2c14e), 0.6 * raised);
    },
    gloss: () => 0.85,
  };
}

/**
 * Each entry is a function, so importing the table paints nothing, and each call builds its
 * surface anew.
 */
export const workshopFaces: Record<string, () => PaddleFace> = {
  'paddle-pro-red': () => ({
    accent: 0x17181b,
    surface: proRubber(0xd02326, 0xf3e9dc),
    inlay: laminate([
      [108, 7, '#7a4438'],
      [141, 7, '#7a4438'],
      [121, 2, '#b04030'],
      [133, 2, '#b04030'],
    ]),
  }),
  'paddle-pro-black': () => ({
    accent: 0xc4161c,
    surface: proRubber(0x2a2a2c, 0xd8b878),
    inlay: laminate([
      [106, 9, '#5c5652'],
      [141, 9, '#5c5652'],
    ]),
  }),
  'paddle-bamboo': () => ({ surface: bamboo() }),
  'paddle-cyber': () => ({ accent: 0x2fe0d4, surface: cyber() }),
  'paddle-robot': () => ({ surface: robot() }),
  'paddle-steampunk': () => ({
    surface: steampunk(),
    inlay: bands(0x7a5a34, [
      [250, 6],
      [308, 6],
    ]),
  }),
  'paddle-gold': () => ({
    surface: gold(),
    inlay: bands(0xc8963c, [
      [244, 4],
      [252, 4],
      [316, 4],
    ]),
  }),
};
