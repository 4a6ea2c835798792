/** A warm night on the ocean: the great minaret with its beam, and a white corner house of the thirties. */
import { fillDisc } from '#paint/canvas';
import { cssFaded } from '#paint/colours';
import { blurred, fade, fill, glow, type Pen, stars } from '../scenery';
import {
  arcade,
  arch,
  beam,
  blocks,
  darkHair,
  eightPointStar,
  floodlight,
  type Light,
  mist,
  paintPlace,
  palm,
  polygon,
  resized,
  type Scene,
  solid,
  stroke,
} from './kit';

/**
 * Spread by the minaret, the corner house and the moon, which override single fields, so a change
 * here shows in all three.
 */
const plaster: Light = { lit: 0xfff0d4, shade: 0x6a6890, rim: 'rgba(255,252,236,0.95)', from: -1, halo: 0.4 };
const jade = '#10a888';

/** Woven arches of stone over green tiles, as on the towers of the west. */
function lattice(pen: Pen, left: number, top: number, across: number, tall: number): void {
  // The clip cuts the strokes off at the panel's edge. It would stay in force for later painting
  // if the pen were not restored.
  pen.save();
  pen.beginPath();
  pen.rect(left, top, across, tall);
  pen.clip();
  fill(pen, jade);
  pen.strokeStyle = 'rgba(255,240,210,0.9)';
  // Three cells fill the width, so the tower's panel of 25 has cells of 8.33.
  const cell = across / 3;
  // Strokes reach up from y by as much as a cell, so the rows continue one cell past the foot to
  // cover it. A panel 34 tall gets six rows, the last at 41.67.
  for (let y = top; y < top + tall + cell; y += cell) {
    // The arches are centred on the cell borders, so three cells need four of them; the outer
    // halves fall to the clip.
    for (let i = 0; i <= 3; i++) {
      const x = left + i * cell;
      // This chevron peaks at 0.8 of the cell and the next one dips to 0.2, so the pair crosses
      // and looks woven.
      stroke(pen, 0.9, [x - cell / 2, y], [x, y - cell * 0.8], [x + cell / 2, y]);
      stroke(pen, 0.9, [x - cell / 2, y - cell], [x, y - cell * 0.2], [x + cell / 2, y - cell]);
    }
  }
  pen.restore();
}

function minaret(scene: Scene, x: number): void {
  const { pen, line } = scene;
  // Top of the main shaft, from which the lantern and ornaments are measured.
  const top = line - 122;
  // The beam is painted first, so that the tower covers its root. It starts at line - 146, which
  // is top - 24, the lantern's tip, and has to move with it.
  blurred(pen, 3, (p) => beam(p, [x, line - 146], [x + 620, line - 430], 30, 0x9cffd8, 0.8));
  // The hall, under a roof of green tiles that opens to the sky
  solid(
    pen,
    [x - 20, x + 190],
    { ...plaster, lit: 0xf6e2c0, halo: 0.25 },
    (p) => {
      p.fillRect(x - 84, line - 50, 262, 50);
      p.fillRect(x + 12, line - 62, 142, 14);
      for (let px = x - 84; px < x + 176; px += 6) p.fillRect(px, line - 53, 3.4, 4);
    },
    (p) => {
      p.fillStyle = 'rgba(60,52,96,0.6)';
      // The two rows leave x - 22 to x + 24 free, where the tower's shaft, 17 to either side, will
      // stand.
      arcade(p, [x - 82, x - 22], line, 5.4, 38, 15);
      arcade(p, [x + 24, x + 176], line, 5.4, 38, 15.2);
      p.fillStyle = 'rgba(255,196,110,0.8)';
      // The same ends and spacing as the dark arches, but 2 narrower on each side and 5 lower, so
      // a dark frame remains. The dark row has to come first.
      arcade(p, [x - 82, x - 22], line, 3.4, 33, 15);
      arcade(p, [x + 24, x + 176], line, 3.4, 33, 15.2);
      p.fillStyle = jade;
      p.fillRect(x - 90, line - 47, 280, 3);
    },
  );
  solid(
    pen,
    [x + 10, x + 160],
    { lit: 0x3cb898, shade: 0x14505c, rim: 'rgba(210,255,236,0.9)', from: -1 },
    (p) => polygon(p, [x + 10, line - 60], [x + 26, line - 80], [x + 140, line - 80], [x + 156, line - 60]),
    (p) => {
      p.fillStyle = 'rgba(8,50,60,0.35)';
      // The ribs are 20 long from line - 80, the exact height of the roof.
      for (let px = x + 10; px < x + 160; px += 5) p.fillRect(px, line - 80, 1.6, 20);
    },
  );
  solid(
    pen,
    [x - 18, x + 20],
    { ...plaster, halo: 0.6 },
    (p) => {
      // The tower comes after the hall and its roof, so it stands before them.
      p.fillRect(x - 17, top, 34, line - top);
      p.fillRect(x - 18.5, top - 1, 37, 4);
      for (let px = -18; px < 18; px += 5.3)
        polygon(p, [x + px, top], [x + px + 2.2, top - 5], [x + px + 4.4, top]);
      p.fillRect(x - 7.5, top - 17, 15, 18);
      polygon(p, [x - 8.5, top - 16.5], [x, top - 24], [x + 8.5, top - 16.5]);
      stroke(p, 1.2, [x, top - 22], [x, top - 34]);
      // The balls shrink upward and nearly touch. The highest ends at 32 + 1.3 = 33.3, just under
      // the rod's tip at 34.
      for (const [y, r] of [
        [24.5, 2.5],
        [28.6, 1.9],
        [32, 1.3],
      ] as const)
        fillDisc(p, x, top - y, r);
    },
    (p) => {
      // A panel 25 wide, centred on a shaft 34 wide, leaves 4.5 of plain wall on each side.
      lattice(p, x - 12.5, top + 9, 25, 34);
      p.fillStyle = jade;
      p.fillRect(x - 17, top + 3, 34, 2.4);
      polygon(p, [x - 8, top - 17], [x, top - 24], [x + 8, top - 17]);
      p.fillStyle = 'rgba(56,50,98,0.65)';
      for (const px of [-8, 0, 8]) arch(p, x + px, top + 64, 2.9, 15);
      arch(p, x, top + 96, 7, 24);
      arch(p, x, top - 2, 2.8, 11);
      p.fillStyle = 'rgba(255,190,100,0.85)';
      // Lies inside the dark arch painted before it and leaves 2.6 at the sides and 5 above as its
      // frame.
      arch(p, x, top + 96, 4.4, 19);
      p.fillStyle = 'rgba(50,44,92,0.4)';
      p.fillRect(x + 12.5, top, 5, 130);
      floodlight(p, top + 30, line - 30, 0xffc070, 0.4);
    },
  );
}

/** Two wings meet in a round tower; balconies run along them in white bands, as on a liner. */
function cornerHouse({ pen, random, line }: Scene, x: number): void {
  // Wall top of the wings. The tower in the middle rises past it to 126.
  const roof = line - 94;
  solid(
    pen,
    [x - 70, x + 84],
    { ...plaster, halo: 0.35 },
    (p) => {
      p.beginPath();
      // The four radii run clockwise from the top left, so the upper corners are round and the
      // lower ones square.
      p.roundRect(x - 84, roof, 168, 100, [16, 16, 0, 0]);
      p.fill();
      p.beginPath();
      p.roundRect(x - 64, roof - 16, 128, 20, [10, 10, 0, 0]);
      p.fill();
      for (const y of [24, 48, 72]) {
        for (const side of [-1, 1]) {
          p.beginPath();
          // Each balcony begins at x ± 23, the flank of the tower, and ends at 89, 5 beyond the
          // wall. A radius of 4.5, half its height, makes the ends full half circles.
          p.roundRect(x + side * 56 - 33, line - y - 5, 66, 9, 4.5);
          p.fill();
        }
      }
      p.beginPath();
      p.roundRect(x - 23, line - 126, 46, 126, [9, 9, 0, 0]);
      p.fill();
      p.fillRect(x - 15, line - 133, 30, 10);
      p.fillRect(x - 8, line - 139, 16, 8);
      stroke(p, 1.3, [x, line - 138], [x, line - 152]);
    },
    (p) => {
      // Sets the colour alone and takes one random value; the caller draws the pane. As it
      // overwrites fillStyle, the shadow below must set its own colour again after the panes.
      const pane = () => {
        p.fillStyle = random() < 0.5 ? cssFaded(0xffc878, 0.95) : 'rgba(64,62,112,0.85)';
      };
      for (const foot of [4, 28, 52, 76]) {
        for (const side of [-1, 1]) {
          for (let px = 30; px < 80; px += 12) {
            pane();
            // Rectangles grow to the right, so the left wing steps back by the pane's width to
            // mirror the other: 30 to 38 there becomes -38 to -30.
            p.fillRect(x + side * px - (side < 0 ? 8 : 0), line - foot - 15, 8, 12);
          }
          // A balcony throws its shadow on the wall below
          p.fillStyle = 'rgba(60,52,100,0.35)';
          // For foot 4 the strip starts 20.5 up, right at the underside of the balcony at 24,
          // which lies 20 up.
          p.fillRect(x + side * 56 - 33, line - foot - 16.5, 66, 1.8);
        }
      }
      // The tower: shafts of glass between fins
      p.fillStyle = 'rgba(60,52,100,0.28)';
      p.fillRect(x + 13, line - 126, 10, 126);
      p.fillRect(x + 23, line - 92, 4, 92);
      // Three columns 7 wide with gaps of 3.5, from -14 to 14, so they sit evenly about the
      // tower's middle.
      for (const px of [-14, -3.5, 7]) {
        for (let y = 14; y < 112; y += 12) {
          pane();
          p.fillRect(x + px, line - y - 4, 7, 9.5);
        }
      }
      p.fillStyle = 'rgba(60,52,100,0.4)';
      for (const y of [118, 122, 125]) p.fillRect(x - 23, line - y, 46, 1);
      p.fillRect(x - 84, roof + 4, 60, 1);
      p.fillRect(x + 24, roof + 4, 60, 1);
    },
  );
}

/** A gate in the old wall, its arch drawn in like a horseshoe. */
function gate({ pen, line }: Scene, x: number): void {
  const clay: Light = {
    lit: 0xf08c50,
    shade: 0x803c54,
    rim: 'rgba(255,220,170,0.85)',
    from: x < 768 ? 1 : -1,
  };
  solid(
    pen,
    [x - 96, x + 96],
    clay,
    (p) => {
      p.fillRect(x - 180, line - 92, 360, 92);
      for (let px = x - 180; px < x + 176; px += 15) p.fillRect(px, line - 101, 9, 10);
      p.fillRect(x - 70, line - 150, 140, 150);
      for (let px = x - 70; px < x + 66; px += 15.6) {
        p.fillRect(px, line - 160, 9, 11);
        polygon(p, [px, line - 159], [px + 4.5, line - 166], [px + 9, line - 159]);
      }
    },
    (p) => {
      const horseshoe = (radius: number, colour: string) => {
        p.fillStyle = colour;
        p.beginPath();
        // The arc runs clockwise over the top and ends below its centre, where it has already
        // narrowed to 0.81 of the radius. The legs go on to 0.78, so radius 35 pinches from 35 to
        // about 28 and stands on 27.3.
        p.arc(x, line - 82, radius, Math.PI * 0.8, Math.PI * 0.2);
        p.lineTo(x + radius * 0.78, line);
        p.lineTo(x - radius * 0.78, line);
        p.fill();
      };
      p.fillStyle = jade;
      p.fillRect(x - 56, line - 138, 112, 6);
      // The radii must go from large to small, since each fill covers the middle of the last and
      // leaves a ring, 5 wide at first, then 6, 4 and 7.
      horseshoe(50, '#f0d8ac');
      horseshoe(45, jade);
      horseshoe(39, '#f0d8ac');
      horseshoe(35, '#2c2048');
      horseshoe(28, '#c8744c');
      glow(p, x, line - 84, 40, 0xffd890, 0.95);
      p.fillStyle = 'rgba(60,30,50,0.3)';
      for (let y = 14; y < 92; y += 13) p.fillRect(x - 180, line - y, 360, 1.2);
    },
  );
}

/**
 * Works forward from the sky through sea and town to the palms, so later calls cover earlier ones.
 * The waves, both rows of houses and the corner house's panes share one random, and their order
 * affects its values.
 */
function city(scene: Scene): void {
  const { pen, random, line } = scene;
  const shore = line - 56;
  stars(pen, random, 210, 380);
  glow(pen, 380, line - 50, 400, 0xffac50, 0.55);
  glow(pen, 1130, line - 50, 400, 0xffa868, 0.5);
  solid(pen, [600, 680], { ...plaster, shade: 0xd8c8b0, halo: 0.5 }, (p) => {
    fillDisc(p, 640, 150, 34);
    // The second disc rubs out instead of painting. Its centre is 14 to the right and 8 higher, so
    // a crescent remains at the lower left.
    p.globalCompositeOperation = 'destination-out';
    fillDisc(p, 654, 142, 30);
  });
  // Rollers come in from the open sea
  fill(pen, fade(pen, shore, line, '#1c80a4', '#0c3c74'), shore, line);
  for (let i = 0; i < 9; i++) {
    // The square spreads the rollers as they come nearer: 2, 2.62 and 4.48 below the horizon at
    // first, 41.68 for the ninth. Opacity and width grow with them.
    const y = shore + 2 + i * i * 0.62;
    pen.strokeStyle = `rgba(196,232,236,${0.16 + 0.05 * i})`;
    pen.lineWidth = 1 + 0.28 * i;
    // Starts are 70 to 190 apart and crests 40 to 130 long, so some run together and others leave
    // gaps.
    for (let x = random() * 60; x < 1536; x += 70 + random() * 120) {
      const long = 40 + random() * 90;
      pen.beginPath();
      pen.moveTo(x, y);
      pen.quadraticCurveTo(x + long / 2, y - 2 - 0.4 * i, x + long, y);
      pen.stroke();
    }
  }
  const low: Light = { lit: 0xb8a8b4, shade: 0x48487c, rim: 'rgba(255,240,210,0.5)', from: -1 };
  const panes = { colours: [0xffce8a], share: 0.4, strength: 0.55 };
  blocks(pen, random, { from: 860, to: 1320, foot: line, tall: [44, 84], wide: [30, 58], light: low, panes });
  mist(pen, line - 84, line, 0x3a3c78, 0.35);
  resized(pen, [340, line], 1.32, () => minaret(scene, 340));
  resized(pen, [1134, line], 1.1, () => cornerHouse(scene, 1134));
  // The wall reaches to 130 + 180 = 310 and is painted after the minaret, so it covers the left
  // end of the hall.
  gate(scene, 130);
  const white: Light = { lit: 0xd8c8c4, shade: 0x50507e, rim: 'rgba(255,244,216,0.7)', from: -1 };
  // This row follows the corner house and stands before the low one, which it overlaps from 1240
  // to 1320. Its houses are taller and their panes get sizes of their own.
  blocks(pen, random, {
    from: 1240,
    to: 1560,
    foot: line,
    tall: [70, 128],
    wide: [44, 70],
    light: white,
    panes: { ...panes, step: [12, 15], size: [6, 8.5] },
  });
  pen.fillStyle = pen.strokeStyle = '#12243c';
  for (const [x, tall, lean] of [
    [276, 116, 0.05],
    [1010, 92, -0.06],
    [1222, 148, -0.04],
    [1394, 196, 0.05],
  ] as const)
    palm(pen, x, line, tall, lean);
}

globalThis.paintings = paintPlace('casablanca', {
  sky: [0x040c40, 0x0c3490, 0x2c80b8, 0xf8b080],
  crowd: { shade: 0x1c2448, rim: 'rgba(255,222,166,0.65)', hairs: darkHair },
  boards: {
    colour: 0x1f3d52,
    trim: '#cfc6ad',
    motif: (p) => {
      for (const x of [-58, 0, 58]) {
        p.fillStyle = x === 0 ? '#cfc6ad' : '#2f8a6a';
        eightPointStar(p, x, 0, 19);
        // The same colour as the board, so the disc looks like a hole through the star.
        p.fillStyle = '#1f3d52';
        fillDisc(p, x, 0, 8.5);
      }
    },
  },
  floor: 0x5c5a68,
  city,
});
