/** Paris at night: over everything the iron tower and its beam, then the white church on its hill, and zinc roofs. */
import { fillDisc } from '#paint/canvas';
import { cssFaded } from '#paint/colours';
import { glow, stars } from '../scenery';
import { beam, cloud, mist, paintPlace, type Scene } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { moon } from './overhead';

/**
 * Paints from back to front; each `raise` lays a finished layer over the ones before, so the order
 * of the calls is the order of depth. `random` is one sequence shared by all that draw from it: a
 * call added or moved changes the houses after it. `tower` and `zinc` are declared further down,
 * which works because `city` is first handed on in the last statement of the file.
 */
function city({ pen, random, line }: Scene): void {
  stars(pen, random, 200, 400);
  moon(pen, [830, line - 420], 36, 0xe8e4f0);
  cloud(pen, random, [720, line - 370], 420, [0x54508c, 0x24245c], 0.9);
  glow(pen, tower, line - 110, 380, 0xffa040, 0.7);
  glow(pen, 1120, line - 84, 260, 0xe0a0c0, 0.3);
  const lamps: Daylight = { from: -1, rim: 'rgba(255,238,200,0.7)' };

  // The haze is filled onto the layer with 'source-atop', so it tints these houses and leaves the
  // sky between them as it was.
  raise(pen, { from: -1, rim: 'rgba(190,190,255,0.2)', air: 'rgba(70,56,120,0.35)' }, (mason) =>
    houses(mason, random, { ...zinc, from: 350, to: 1560, foot: line - 30, tall: 34 }),
  );
  // Before these flies the ball: they are lit, but dimly
  raise(pen, { from: -1, rim: 'rgba(255,220,190,0.35)', air: 'rgba(64,46,104,0.42)' }, (mason) => {
    mason.at(548, line - 30, 1.5, () => triumphalArch(mason));
    mason.at(736, line - 30, 1, () => goldenDome(mason));
    mason.at(916, line - 30, 1, () => cathedral(mason));
  });
  raise(pen, { from: -1, rim: 'rgba(200,200,255,0.3)' }, (mason) => {
    // Drawn outside `at`, so this path is in picture coordinates with y downwards. The pair 960
    // and 1270 sets where the shading starts and ends; it does not cut the shape.
    mason.outline(
      `M960 ${line}C1010 ${line - 20} 1050 ${line - 56} 1080 ${line - 58}H1150C1190 ${line - 56} 1220 ${line - 30} 1270 ${line}z`,
      [960, 1270],
      0x2c4450,
    );
    houses(mason, random, { ...zinc, from: -20, to: 250, foot: line - 34, tall: 74 });
  });
  // Comes before the tower, which then covers this end of the beam. In the tower's own measure the
  // point is (226 - 6) / 0.69, about 319 up, on the mast; a change to the tower's foot or scale
  // has to be carried over here.
  beam(pen, [tower, line - 226], [-40, line - 330], 36, 0xc8d8ff, 0.6);
  raise(pen, { ...lamps, halo: 0.45 }, (mason) => {
    mason.at(1122, line - 50, 1.06, () => whiteChurch(mason));
    mason.at(tower, line - 6, 0.69, () => ironTower(mason));
    mason.at(1340, line - 40, 1.3, () => redMill(mason));
  });
  // Lies over the feet of church, tower and mill, but behind the front row of houses, which is
  // raised after it.
  mist(pen, line - 110, line, 0xd08278, 0.3);
  raise(pen, { from: -1, rim: 'rgba(190,200,255,0.3)' }, (mason) => {
    // The two front rows leave 240 to 384 open for the tower, whose feet reach 62.5 * 1.4 * 0.69,
    // about 60, to each side of 312. A row stops at the first house that reaches its `to`, so it
    // can run past it by up to one house, less than 33 at this height.
    houses(mason, random, { ...zinc, from: -10, to: 240, foot: line - 4, tall: 30 });
    houses(mason, random, { ...zinc, from: 384, to: 1560, foot: line - 4, tall: 30 });
  });
}

/**
 * Glow, beam and iron all take their x from here, but the gap in the front houses is written out
 * in `city` and must be moved by hand.
 */
const tower = 312; // beside the scoreboard, where it may stand at its full height

/**
 * What the rows of houses share; each call adds its own stretch, foot and height. The panes are
 * translucent, so the colour of the wall comes through them.
 */
const zinc = {
  walls: [0xc88c74, 0xb87c70, 0xd8a080],
  roofs: [0x40589c, 0x4c68ac, 0x384c90],
  pane: 'rgba(60,28,72,0.6)',
  lamp: 'rgba(255,226,140,0.95)',
  lit: 0.5,
};

/** In metres: 330 tall. */
function ironTower(mason: Mason): void {
  const { pen } = mason;
  // Widens all that follows, line widths too. Nothing here undoes it: the `restore` in `at` does,
  // so this must run inside `at`.
  pen.scale(1.4, 1);
  // Half the width at a height, falling steeply at first and then hardly at all: 62.5 at the
  // ground, about 32 at 57, 17 at 115 and under 6 at 276.
  const half = (h: number) => 4 + 58.5 * Math.exp(-h / 78);
  const iron = 0xffb444;
  // One closed shape: up the outer edge to 280, across to the axis, down it to 138, then down the
  // inner edge. The inner edge starts about 3.5 from the axis at 130 and is some 36 from it near
  // the ground, so the legs stand apart below and merge into one shaft above 138.
  const leg = (side: 1 | -1) => {
    const path = new Path2D();
    path.moveTo(side * half(0), 0);
    for (let h = 0; h <= 280; h += 8) path.lineTo(side * half(h), h);
    path.lineTo(0, 280);
    path.lineTo(0, 138);
    for (let h = 130; h >= 0; h -= 8) path.lineTo(side * (half(h) - 9 - 16 * Math.exp(-h / 70)), h);
    path.closePath();
    pen.fill(path);
  };
  // One gradient over the full width serves both legs, so the shade runs on from the left leg to
  // the right one.
  pen.fillStyle = mason.shaded(-62, 62, iron, 0.8);
  leg(-1);
  leg(1);
  // the arch below the first floor
  pen.strokeStyle = mason.shaded(-62, 62, iron);
  pen.lineWidth = 5;
  pen.beginPath();
  // With y upwards these angles run over the top. The crown is at 12 + 38 = 50, just under the
  // platform that starts at 54.
  pen.arc(0, 12, 38, 0.08, Math.PI - 0.08);
  pen.stroke();
  pen.strokeStyle = 'rgba(120,56,16,0.6)';
  pen.lineWidth = 2;
  pen.beginPath();
  for (let h = 4; h < 270; h += 13) {
    const [low, high] = [half(h), half(h + 13)];
    // The lattice is 25 wide in each leg until the tower is narrower than that, at about 80; from
    // there the braces run to the axis.
    const inner = Math.max(0, low - 25);
    for (const side of [-1, 1]) {
      pen.moveTo(side * low, h);
      pen.lineTo(side * Math.max(0, inner - 3), h + 13);
      pen.moveTo(side * inner, h);
      pen.lineTo(side * high, h + 13);
    }
  }
  // All braces are one path with one stroke: stroked singly, the translucent lines would darken
  // where they cross.
  pen.stroke();
  // The platforms come after the lattice to cover it, and take their width from `half`, so they
  // keep jutting out if the curve is changed.
  mason.wall(0, half(57) + 5, [54, 64], 0xffc870);
  mason.wall(0, half(115) + 4, [112, 120], 0xffc870);
  mason.wall(0, 8, [274, 284], 0xffdc9a);
  mason.dome(0, 5, [284, 296], iron);
  mason.wall(0, 1.6, [294, 330], iron);
}

/** A basilica of long white domes, its bell tower behind. */
function whiteChurch(mason: Mason): void {
  const stone = 0xfff0dc;
  const dark = 'rgba(70,50,90,0.6)';
  // Stands 2.6 times its half width high, half drum and half dome. The callers start it 1 or 2
  // below the top of the dome beneath, so that no gap shows beside the rounded crown.
  const lantern = (x: number, from: number, half: number) => {
    mason.wall(x, half, [from, from + half * 1.3], stone);
    mason.dome(x, half, [from + half * 1.3, from + half * 2.6], stone);
  };
  // Later parts cover earlier ones and throw their shadow on them, so the bell tower comes first
  // and the small domes after the great one.
  mason.wall(46, 8, [0, 66], stone);
  mason.windows([39, 53], [48, 62], [2, 1], dark, 1);
  mason.dome(46, 8, [66, 84], stone, 1.05);
  lantern(46, 82, 2);
  mason.wall(0, 38, [-14, 26], stone);
  mason.wall(0, 17, [26, 50], stone);
  mason.windows([-17, 17], [30, 48], [7, 1], dark, 1);
  mason.dome(0, 18, [49, 86], stone, 1.08);
  lantern(0, 84, 4);
  mason.wall(0, 0.8, [92, 101], stone);
  for (const x of [-29, 29]) {
    mason.wall(x, 8, [26, 39], stone);
    mason.windows([x - 8, x + 8], [28, 38], [3, 1], dark, 1);
    mason.dome(x, 8.5, [38, 57], stone, 1.08);
    lantern(x, 56, 1.8);
  }
  mason.taper(0, 15, 0, [26, 36], stone);
  mason.windows([-14, 14], [0, 20], [3, 1], dark, 1);
}

function triumphalArch(mason: Mason): void {
  const stone = 0xe0b884;
  mason.wall(0, 22, [0, 49], stone);
  mason.wall(0, 23.5, [36, 39], 0xf0cc9a);
  mason.wall(0, 23.5, [47, 50], 0xf0cc9a);
  mason.pen.fillStyle = '#4a2c50';
  mason.pen.beginPath();
  // In the mason's frame y grows upwards, so the last two radii round the head, not the foot. 7.3
  // is half the width, which makes it a full half circle.
  mason.pen.roundRect(-7.3, 0, 14.6, 29, [0, 0, 7.3, 7.3]);
  mason.pen.fill();
  mason.windows([-20, -9], [8, 24], [1, 1], 'rgba(110,60,50,0.4)');
  mason.windows([9, 20], [8, 24], [1, 1], 'rgba(110,60,50,0.4)');
}

/** Two square towers, a rose window between them and a slim spire behind. */
function cathedral(mason: Mason): void {
  const stone = 0xc8a890;
  const dark = 'rgba(60,40,84,0.65)';
  // Starts at 50, below the top of the wall at 52, which is painted over its foot.
  mason.cone(0, 3, [50, 104], 0x54506c);
  mason.wall(0, 33, [0, 52], stone);
  for (const x of [-23, 23]) {
    mason.wall(x, 11, [0, 76], stone);
    mason.windows([x - 10, x + 10], [52, 74], [2, 1], dark, 1);
  }
  for (const h of [22, 50]) mason.wall(0, 35, [h, h + 3], 0xe0c4a4);
  mason.pen.fillStyle = dark;
  // The rose reaches from 28 to 46 and 9 to each side: clear of the ledges at 22 and 50, and of
  // the towers, which begin at 12.
  fillDisc(mason.pen, 0, 37, 9);
  mason.windows([-33, 33], [0, 20], [3, 1], dark, 1);
}

/** Over the tomb of an emperor. */
function goldenDome(mason: Mason): void {
  const stone = 0xc0a490;
  mason.wall(0, 62, [0, 30], stone);
  mason.windows([-60, 60], [4, 24], [13, 1], 'rgba(60,40,84,0.5)', 1);
  mason.drum(0, 22, [30, 56], stone);
  mason.windows([-21, 21], [34, 52], [6, 1], 'rgba(60,40,84,0.6)', 1);
  mason.dome(0, 22, [56, 88], 0xcc9848, 1.05);
  mason.drum(0, 4.5, [86, 96], 0xcc9848);
  mason.cone(0, 3.5, [96, 114], 0xcc9848);
}

function redMill(mason: Mason): void {
  const { pen } = mason;
  mason.taper(0, 22, 15, [0, 62], 0xe82030);
  mason.windows([-14, 14], [14, 50], [3, 2], cssFaded(0xffc060, 0.8), 1);
  mason.dome(0, 19, [62, 84], 0x8a1a30);
  pen.strokeStyle = pen.fillStyle = '#ff5a48';
  // Each wing is a frame to one side of its arm, with slats every 7. Saving and restoring for each
  // one keeps the turns from adding up, so the wings stay a quarter turn apart.
  for (let wing = 0; wing < 4; wing++) {
    pen.save();
    pen.translate(0, 66);
    pen.rotate(0.5 + (wing * Math.PI) / 2);
    pen.lineWidth = 2.4;
    pen.strokeRect(3, 0, 49, 12);
    pen.lineWidth = 1.2;
    for (let x = 10; x < 50; x += 7) pen.strokeRect(x, 0, 0.1, 12);
    pen.restore();
  }
}

globalThis.paintings = paintPlace('paris', {
  sky: [0x060c3c, 0x142c8c, 0x4850b8, 0xf89c78],
  crowd: { shade: 0x1c1a3c, rim: 'rgba(255,214,150,0.6)' },
  boards: {
    colour: 0x1a2244,
    trim: '#cdb27a',
    // Drawn about the origin, and with no colour set: it takes the stroke style the pen arrives
    // with.
    motif: (p) => {
      p.lineWidth = 6;
      p.stroke(new Path2D('M-44 54Q-8 20 0 -64Q8 20 44 54M-24 22H24M-10 -16H10'));
    },
  },
  floor: 0x4a4468,
  city,
});
