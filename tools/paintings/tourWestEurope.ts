/** The paddles of the bosses of Western Europe. Lengths are template pixels. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { cssFaded, mixLight, scaleLight, white } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { cells, clouds, light, type Surface, smooth } from './fields';
import { across, around, down, halo, inlay, line, mirrored, path, sky } from './inlay';
import { oval, type Pen, shape } from './paddleBrush';
import type { TourFace } from './tourFaces';

/**
 * The tram and the ship scale about this line, and the lamps of Paris are thrown to either side of
 * it. The path strings carry their own numbers, so they do not follow if the template's centre
 * moves.
 */
const { cx } = PADDLE_TEMPLATE;

/** A tram in a lane of painted tiles. */
function lisbon(): TourFace {
  // Tiles start at -2, so the joints run at -2, 50, 102, 154 and 206, and the last tile ends at
  // 258, past the edge of the picture.
  const size = 52;
  const brush = shape((pen) => {
    for (let x = -2; x < 256; x += size) {
      for (let y = -2; y < 256; y += size) {
        // One quarter of the pattern is drawn about the tile's middle and repeated by turning. The
        // curved lines end 26 from the middle, which is half a tile, at 4 and 12 to either side of
        // the axis, so they run on into the next tile. A new size needs new numbers in these
        // paths.
        around(pen, [x + size / 2, y + size / 2], 4, () => {
          path(pen, 'M0 -3C-8 -10 -7 -18 0 -24C7 -18 8 -10 0 -3Z');
          line(pen, 2, 'M4 -26C8 -18 18 -8 26 -4M12 -26C14 -20 20 -14 26 -12');
        });
        // Starting an eighth of a turn later puts the dots between the petals.
        around(pen, [x + size / 2, y + size / 2], 4, () => fillDisc(pen, 0, -13, 3.4), Math.PI / 4);
      }
    }
  });
  const glaze = clouds(701, 26, 3);
  // Distance to the nearest joint along one axis; the 2 undoes the grid's start at -2. For x = 60
  // the remainder is 10 and the result 10; for x = 49 it is 51, so the result is 1.
  const toJoint = (x: number) => Math.min((x + 2) % size, size - ((x + 2) % size));
  const tiles: Surface = {
    colour(x, y) {
      const ink = mixLight(light(0x3c74f0), light(0x1c48d0), glaze(x, y));
      // The brush decides where ink lies and the glaze how thick: where the glaze is 0, the ink
      // still covers three quarters.
      const tile = mixLight(light(0xf4f8ff), ink, brush(x, y) * (0.75 + 0.25 * glaze(x * 2, y)));
      // The smaller of the two distances counts, so both upright and level joints darken to 0.6
      // and the tile has its full brightness from 1.4 pixels on. The height below uses the same
      // distances, which keeps dark joint and groove together.
      return scaleLight(tile, 0.6 + 0.4 * smooth(0.3, 1.4, Math.min(toJoint(x), toJoint(y))));
    },
    height: (x, y) => 2 * smooth(0, 3, Math.min(toJoint(x), toJoint(y))),
    gloss: () => 0.4,
  };
  return { surface: tiles, overlay: tram };
}

function tram(pen: Pen): void {
  // The three calls bring the point (cx, 200) to (cx, 206) and draw all that follows at 84 percent
  // around it. The pen is not set back here, so whatever is drawn with it afterwards is shifted
  // and scaled too.
  pen.translate(cx, 206);
  pen.scale(0.84, 0.84);
  pen.translate(-cx, -200);
  pen.strokeStyle = '#2c2830';
  line(pen, 3, 'M128 44L146 8');
  // Goes under the body, which reaches down to 206 and covers the top ten rows of this box.
  inlay(pen, 0x2c2830, (piece) => piece.fillRect(80, 196, 96, 34), 2);
  const body = 'M74 92C74 62 88 54 128 54C168 54 182 62 182 92V206H74Z';
  inlay(pen, across(pen, 74, 182, 0xffe070, 0xffc820, 0xe89408), body, 4);
  inlay(pen, 0xfcfcff, 'M76 132V92C77 66 92 58 128 58C164 58 179 66 180 92V132Z', 1.6);
  inlay(pen, down(pen, 40, 62, 0x9c5c34, 0x5c3420), 'M82 60C86 42 170 42 174 60Z', 2);
  // One gradient for all three panes, measured over the pen's height and not per pane, so the
  // reflection runs level across them.
  const glass = down(pen, 78, 126, 0x1c3c5c, 0x5c94b4, 0xc0e0ec);
  // Left edge and width: 82 to 104, 108 to 148 and 152 to 174. The gaps are 4 wide and the row is
  // even about 128; widening one pane means moving its neighbours.
  for (const [x, width] of [
    [82, 22],
    [108, 40],
    [152, 22],
  ] as const) {
    inlay(
      pen,
      glass,
      (piece) => {
        piece.beginPath();
        piece.roundRect(x, 80, width, 44, 5);
        piece.fill();
      },
      -1.6,
    );
  }
  inlay(pen, 0xd8382c, (piece) => piece.fillRect(74, 134, 108, 5), 0.8);
  inlay(pen, 0xc8ccd4, (piece) => fillDisc(piece, cx, 162, 16), 2);
  inlay(pen, down(pen, 150, 174, 0xffffff, 0xffe898), (piece) => fillDisc(piece, cx, 162, 11.5), 1);
  mirrored(pen, () => inlay(pen, 0xd8382c, (piece) => fillDisc(piece, 88, 150, 5), 1));
  inlay(pen, 0x3c3840, (piece) => {
    piece.beginPath();
    piece.roundRect(66, 190, 124, 11, 4);
    piece.fill();
  });
}

/** The clock tower and a late bus, both half lost in the fog. */
function london(): TourFace {
  return {
    surface: sky(711, [0x1c160c, 0x3e321a, 0x806830, 0x4c3e1e], 0.5),
    overlay(pen) {
      halo(pen, 104, 104, 100, 0xe8e070, 0.2);
      // The tower stands about x = 104, left of the middle, which leaves the right side to the
      // bus.
      const stone = across(pen, 62, 146, 0xc89c54, 0x7c5c30, 0x2c2418);
      inlay(pen, down(pen, 16, 66, 0x5c6c54, 0x2c3828), 'M104 10L107 30L120 44L124 58H84L88 44L101 30Z');
      inlay(pen, stone, (piece) => {
        path(piece, 'M80 56H128V72H80ZM72 72H136V78H140V142H134V240H74V142H68V78H72Z');
        // The corner spikes belong to the same piece as the walls, so they share one edge and one
        // gradient with them.
        for (const x of [72, 136]) path(piece, `M${x - 4} 78L${x} 60L${x + 4} 78Z`);
      });
      pen.fillStyle = 'rgba(50,34,14,0.7)';
      for (let x = 84; x < 126; x += 7) path(pen, `M${x} 71V62L${x + 2} 59L${x + 4} 62V71Z`);
      // Seven grooves, the first at 79; the last starts at 129.4 and ends at 133, one pixel inside
      // the shaft's edge at 134.
      for (let x = 79; x < 130; x += 8.4) pen.fillRect(x, 150, 3.6, 90);
      inlay(pen, 0xd8a840, (piece) => fillDisc(piece, 104, 110, 30), 1.6);
      inlay(pen, down(pen, 84, 138, 0xfffbe4, 0xffe49c), (piece) => fillDisc(piece, 104, 110, 26), -1);
      pen.fillStyle = '#2c2418';
      // Marks reach from 24 to 18 away from the centre, inside the face's radius of 26. Numbers 0,
      // 3, 6 and 9 are a pixel wider, which marks the quarters.
      around(pen, [104, 110], 12, (i) => pen.fillRect(-1, -24, i % 3 === 0 ? 3 : 2, 6));
      pen.strokeStyle = '#2c2418';
      line(pen, 3.4, 'M104 110L92 98');
      line(pen, 2.4, 'M104 110L111 90');
      // Painted over hands and marks, so that the light seems to come out of the face.
      halo(pen, 104, 110, 52, 0xffe090, 0.25);
      bus(pen);
      // The fog comes last because it has to veil both tower and bus. Each wisp takes five numbers
      // from the seeded sequence; taking one more or fewer changes all the wisps after it.
      const random = paintRandom(712);
      for (let i = 0; i < 22; i++) {
        // A single wisp is nearly invisible, with 0.03 to 0.07 opacity. The fog comes from their
        // overlap, and it thickens below y = 150, where their centres lie.
        pen.fillStyle = cssFaded(0xe8d498, 0.03 + 0.04 * random());
        oval(pen, random() * 256, 150 + random() * 80, 40 + 40 * random(), 5 + 8 * random());
      }
    },
  };
}

function bus(pen: Pen): void {
  halo(pen, 184, 190, 60, 0xffb060, 0.25);
  inlay(
    pen,
    across(pen, 152, 216, 0xf84030, 0xc81c1c, 0x7c0c14),
    (piece) => {
      piece.beginPath();
      piece.roundRect(152, 110, 62, 94, [12, 12, 4, 4]);
      piece.fill();
    },
    3,
  );
  for (const [y, height] of [
    [120, 22],
    [154, 24],
  ] as const) {
    inlay(
      pen,
      down(pen, y, y + height, 0xffe8a8, 0xe8a850),
      (piece) => {
        // Both panes of a deck form one piece. They span 158 to 181 and 185 to 208, even about
        // 183, the middle of the bus; plate, heart and lamps keep to the same middle.
        for (const x of [158, 185]) {
          piece.beginPath();
          piece.roundRect(x, y, 23, height, 4);
          piece.fill();
        }
      },
      -1.2,
    );
  }
  // The plate fills the strip between the decks: the upper windows end at 142, the lower ones
  // begin at 154.
  inlay(pen, 0xfffcf0, (piece) => piece.fillRect(175, 143, 16, 10), 0.8);
  pen.fillStyle = '#c81c1c';
  path(
    pen,
    'M183 152C179 149 178 147 179 145.4C180.4 143.8 182.6 144.4 183 146C183.4 144.4 185.6 143.8 187 145.4C188 147 187 149 183 152Z',
  );
  for (const x of [162, 204]) {
    pen.fillStyle = '#fffbe0';
    fillDisc(pen, x, 190, 5);
    halo(pen, x, 190, 20, 0xfff0b0, 0.9);
  }
}

/** The iron tower with all its lamps lit. */
function paris(): TourFace {
  // The outline serves twice, as the tower's shape and as the clip for its braces, so the two
  // cannot drift apart.
  const legs =
    'M50 224C88 182 110 120 123 34H133C146 120 168 182 206 224H174C168 200 150 188 128 188C106 188 88 200 82 224Z';
  // Made once per call of paris, outside the overlay. Running the same overlay twice would read on
  // in the sequence and place the lamps elsewhere.
  const random = paintRandom(721);
  return {
    surface: sky(722, [0x0c1450, 0x28246c, 0x8c4c64, 0xf49848], 0.15),
    overlay(pen) {
      halo(pen, 184, 74, 66, 0xfff0c8, 0.5);
      inlay(pen, 0xfff2d4, (piece) => fillDisc(piece, 184, 74, 24), 1.6);
      pen.fillStyle = 'rgba(255,240,190,0.35)';
      // The searchlight starts at the tower's tip and is painted before the iron, so the tower
      // covers its root.
      path(pen, 'M128 26L-10 -14V46Z');
      inlay(
        pen,
        0x3c2c50,
        'M16 240V182H30V174H34V182H52V190H74V184H78V190H98V196H160V188H170V180H174V188H198V178H214V170H218V178H240V240Z',
      );
      const iron = across(pen, 60, 196, 0xffe8a0, 0xf4b848, 0xa8642c);
      inlay(
        pen,
        iron,
        (piece) => {
          path(piece, legs);
          // From here on, fills erase: they cut the arch-shaped opening and the slit out of the
          // iron. The mode must go back to source-over before the mast, or the mast would erase as
          // well.
          piece.globalCompositeOperation = 'destination-out';
          path(
            piece,
            'M109 166C114 154 118 142 120 132H136C138 142 142 154 147 166ZM123 118L127 84H129L133 118Z',
          );
          piece.globalCompositeOperation = 'source-over';
          piece.fillRect(126.6, 14, 2.8, 24);
        },
        2.4,
      );
      pen.save();
      // The braces run from x = 40 to 216 and need the clip to stay on the tower. The clip knows
      // the outline without the two openings, so braces cross those too. It must be lifted before
      // the platforms and lamps.
      pen.clip(new Path2D(legs));
      pen.strokeStyle = 'rgba(90,40,20,0.62)';
      // Each step draws a cross that drops 62 pixels over the width. The first one meets at y = 61
      // in the middle, so the tip above stays bare.
      for (let y = 30; y < 236; y += 9) line(pen, 1.3, `M40 ${y}L216 ${y + 62}M216 ${y}L40 ${y + 62}`);
      pen.restore();
      inlay(
        pen,
        0xffe49c,
        (piece) => {
          piece.fillRect(83, 166, 90, 8);
          piece.fillRect(106, 122, 44, 7);
          piece.fillRect(119, 42, 18, 5);
        },
        1.4,
      );
      pen.fillStyle = '#fffdf0';
      for (let i = 0; i < 70; i++) {
        const y = 40 + 184 * random();
        // Follows the curve of the legs: half the width is 4 at y = 34, about 21 at 129 and 78 at
        // 224, where the outline runs from 50 to 206. Since y starts at 40, the base stays
        // positive; a negative one would give NaN with this exponent.
        const half = 4 + 74 * ((y - 34) / 190) ** 2.1;
        // Down to y = 180 a lamp may hang anywhere across the tower. Below that it keeps to the
        // outer quarter, because the space between the feet is open.
        const x = cx + (random() < 0.5 ? -1 : 1) * half * (y > 180 ? 0.75 + 0.25 * random() : random());
        fillDisc(pen, x, y, 0.8 + random());
      }
      halo(pen, cx, 24, 32, 0xfff0b8, 0.9);
    },
  };
}

/** Gables on the quay, and a ship for which the bridge is up. */
function copenhagen(): TourFace {
  // Left edge, width, top of the wall and colour. Each house begins where the one before ends, as
  // 22 + 36 = 58, so a new width shifts all houses to its right.
  const fronts = [
    [22, 36, 96, 0xf0785c],
    [58, 34, 78, 0xffcc5c],
    [92, 38, 90, 0xfff2dc],
    [130, 34, 72, 0x6cacd8],
    [164, 36, 92, 0xf8a070],
    [200, 36, 82, 0xb8d0a8],
  ] as const;
  return {
    surface: sky(731, [0xe4f0fc, 0xfff8f4, 0xfff0e4, 0xffffff], 0.1),
    overlay(pen) {
      for (const [x, width, top, colour] of fronts) {
        // Red tiles for the first, second and fourth house, whose tops are 96, 78 and 72; the rest
        // are brown. The first needs its own test, as 96 is not under 80.
        const roof = top < 80 || x === 22;
        inlay(
          pen,
          roof ? 0xb8503c : 0x7c5048,
          `M${x - 2} ${top + 4}L${x + width / 2} ${top - 30}L${x + width + 2} ${top + 4}Z`,
        );
        // The wall hides the roof's lowest rows, and the gable, in the wall's colour, then covers
        // the wall's upper edge by 3 pixels so that no seam shows. Its foot at 178 disappears
        // behind the quay, which starts at 172.
        inlay(pen, colour, (piece) => piece.fillRect(x, top, width, 178 - top), 1.8);
        inlay(
          pen,
          colour,
          `M${x + 8} ${top + 3}V${top - 10}L${x + width / 2} ${top - 20}L${x + width - 8} ${top - 10}V${top + 3}Z`,
          1,
        );
        // Rows start below 156, so the lowest frame ends before 170 and clear of the quay. A top
        // of 96 gives three rows, at 104, 126 and 148; a top of 72 gives four.
        for (let y = top + 8; y < 156; y += 22) {
          for (const at of [0.24, 0.5, 0.76]) {
            const left = x + width * at - 4;
            pen.fillStyle = '#ffffff';
            pen.fillRect(left - 1, y - 1, 9, 15);
            pen.fillStyle = '#4c6478';
            pen.fillRect(left + 0.6, y + 0.6, 5.8, 11.8);
          }
        }
      }
      inlay(pen, 0xc8b8a8, (piece) => piece.fillRect(0, 172, 256, 8), 1.2);
      inlay(pen, down(pen, 180, 230, 0xdcf0f8, 0xb0d4e8), (piece) => piece.fillRect(0, 180, 256, 60), 0);
      // Reflections use the same list, without the tops, so each colour lies beneath its house.
      // The sine shifts every strip by up to 4 pixels, which breaks the edges into ripples.
      for (const [x, width, , colour] of fronts) {
        pen.fillStyle = cssFaded(colour, 0.5);
        for (let y = 183; y < 226; y += 7) pen.fillRect(x + 4 * Math.sin(y), y, width - 6, 3.4);
      }
      mirrored(pen, () => {
        inlay(pen, 0x3c8070, 'M34 196H66V240H34ZM52 192L88 136L95 140L64 196Z', 1.6);
        pen.strokeStyle = white(0.7);
        line(pen, 1.4, 'M60 186L68 182M67 175L75 171M74 164L82 160M81 153L89 149');
      });
      // Has to stay last: ship leaves the pen moved and scaled.
      ship(pen);
    },
  };
}

function ship(pen: Pen): void {
  // Brings (cx, 206) to (cx, 212) at 68 percent, so the hull, 152 wide in these numbers, comes out
  // about 103 wide.
  pen.translate(cx, 212);
  pen.scale(0.68, 0.68);
  pen.translate(-cx, -206);
  // Masts, then sails, then hull: the sails cover the masts, and the hull hides the mast feet at
  // 190.
  inlay(
    pen,
    0x5c3828,
    (piece) => line(piece, 4, 'M110 190V42M152 190V60M152 182L206 168M110 184L62 170'),
    1.4,
  );
  inlay(pen, across(pen, 60, 200, 0xffffff, 0xf4e8dc, 0xd8c4b8), (piece) => {
    path(piece, 'M106 58V166H66C88 140 102 104 106 58Z');
    path(piece, 'M114 54C140 74 146 120 144 164H114Z');
    path(piece, 'M156 74C178 96 190 132 192 162H156Z');
  });
  inlay(pen, 0xd83c38, 'M110 42L134 48L110 56Z', 1);
  inlay(
    pen,
    down(pen, 176, 210, 0xe0503c, 0x8c2c28),
    'M54 174C84 184 170 184 206 172C204 192 194 206 182 210H84C68 206 58 192 54 174Z',
    3,
  );
  pen.strokeStyle = white(0.9);
  line(pen, 2.4, 'M60 184C96 194 166 194 201 182');
}

/** Three crowns frozen into a lake. */
function stockholm(): TourFace {
  const facet = cells(741, 58);
  const frost = clouds(742, 44, 5);
  // Middles of the crowns, shared by the glow and the overlay, so the light stays under the gold.
  const places = [
    [80, 76],
    [176, 76],
    [128, 156],
  ] as const;
  const gold = shape((pen) => {
    for (const [x, y] of places) aboutPoint(pen, x, y, 0, () => path(pen, crown));
  }, 1);
  return {
    accent: 0xe8b03c,
    surface: {
      height(x, y) {
        const { id, x: mx, y: my, toEdge } = facet(x, y);
        // Each plate of ice leans its own way, the direction taken from its id. With id 0 it rises
        // to the right: 10 pixels from the plate's point the next line adds 0.16 * 10 = 1.6.
        const tilt = (x - mx) * Math.cos(id * 40) + (y - my) * Math.sin(id * 40);
        // The lean fades out over the last 6 pixels, so neighbouring plates meet at height 0 in
        // the crack and not in a step.
        return 0.16 * tilt * smooth(0, 6, toEdge) + 2 * smooth(0, 2.6, toEdge);
      },
      colour(x, y) {
        const { id, toEdge } = facet(x, y);
        const depth = mixLight(light(0x143c68), light(0x5c98bc), 0.5 * id + 0.9 * (frost(x, y) - 0.25));
        // The edges run backwards on purpose: full frost up to 0.3 pixels from a crack, none from
        // 2.2 on.
        return mixLight(depth, light(0xe8faff), 0.85 * smooth(2.2, 0.3, toEdge));
      },
      gloss: () => 0.7,
    },
    overlay(pen) {
      for (const [i, [middle, height]] of places.entries()) {
        aboutPoint(pen, middle, height, 0, () => {
          const metal = across(pen, -46, 46, 0xfff4b0, 0xf8c83c, 0xd8941c, 0x9c5c10);
          inlay(
            pen,
            metal,
            (piece) => {
              path(piece, crown);
              // Balls on the five tips, in the same piece as the crown so that they share its
              // metal and edge. Moving a tip in the path means moving its ball here.
              for (const [x, y] of [
                [-43, -18],
                [-22, -30],
                [0, -36],
                [22, -30],
                [43, -18],
              ] as const)
                fillDisc(piece, x, y, 5);
            },
            3.4,
          );
          inlay(pen, 0xffe27a, 'M-35 14C-14 20 14 20 35 14V28C14 34 -14 34 -35 28Z', 1.6);
          for (const [j, x] of [-24, 0, 24].entries()) {
            // Colours alternate along a crown and from one crown to the next: blue, red, blue on
            // the first, red, blue, red on the second.
            const jewel = (i + j) % 2 === 0 ? 0x2c7ce0 : 0xe03c4c;
            inlay(pen, jewel, (piece) => oval(piece, x, 23 - Math.abs(x) / 12, 5, 4.4), 1.2);
          }
        });
      }
    },
    glow: gold,
  };
}

/**
 * Drawn about its own origin, so aboutPoint can set it anywhere. It is declared after stockholm,
 * which works because that function is not called while the module loads.
 */
const crown = 'M-35 30L-44 -16L-27 2L-22 -28L-9 -2L0 -34L9 -2L22 -28L27 2L44 -16L35 30C14 36 -14 36 -35 30Z';

/**
 * The values are the functions themselves. Importing this map builds no masks or noise; that
 * happens when an entry is called.
 */
export const tourWestEurope: Record<string, () => TourFace> = {
  'paddle-tour-lisbon': lisbon,
  'paddle-tour-london': london,
  'paddle-tour-paris': paris,
  'paddle-tour-copenhagen': copenhagen,
  'paddle-tour-stockholm': stockholm,
};
