/** A bright day on the sea wall: the capitol's dome, the fort with its lighthouse, pastel arcades, old cars. */
import { fillDisc } from '#paint/canvas';
import { cssColour, darken } from '#paint/colours';
import { fade, fill, glow } from '../scenery';
import {
  arcade,
  arch,
  cloud,
  darkHair,
  dome,
  type Light,
  mixed,
  paintPlace,
  palm,
  polygon,
  type Scene,
  shaft,
  solid,
} from './kit';

/**
 * Paints a sunny sea front from back to front, with all positions in the picture's pixels, where y
 * grows downward and heights are subtracted from `line`. The larger buildings go through `solid`,
 * whose first callback fills the silhouette in one light and whose second draws the details on it.
 * `city` passes the whole scene on to its helpers, which share one `random`, so the order of calls
 * settles both what hides what and which numbers each of them gets. Sky and sea come first, then
 * the fort, the palms and the capitol, then the traffic, and at last the houses at both sides.
 */
const limestone: Light = { lit: 0xfff2d8, shade: 0x8c8a94, rim: 'rgba(255,255,246,0.95)', from: -1 };
const pastels = [0xe88a78, 0x6fb8b0, 0xf0c66c, 0x88a8d0, 0xe6a4b4, 0x9cc48a];

/** A long palace of columns; over its middle a drum and a ribbed dome with a lantern. */
function capitol({ pen, line }: Scene, x: number): void {
  // Foot of the drum, from which all of the dome is measured. The dome is painted before the
  // palace, whose drum then covers its lower edge.
  const drum = line - 66;
  solid(
    pen,
    [x - 27, x + 27],
    { ...limestone, lit: 0xf2dcb4, shade: 0x7c6e74 },
    (p) => {
      dome(p, x, drum - 25, 26, 38);
      // Each part starts 1 or 2 px inside the one beneath it, so no sky shows between them: the
      // dome ends at `drum - 63`, the lantern starts at `drum - 61`.
      shaft(p, x, drum - 61, 5.5, 10, 4.5);
      dome(p, x, drum - 70, 5, 7);
      shaft(p, x, drum - 76, 0.9, 8);
    },
    (p) => {
      p.strokeStyle = 'rgba(110,84,70,0.5)';
      p.lineWidth = 1.1;
      // The ribs run from 26 times their share at the foot to 4 times at the top, so they draw
      // together toward the lantern: -0.78 goes from -20.3 to -3.1.
      for (const share of [-0.78, -0.5, -0.22, 0.08, 0.36, 0.64, 0.86]) {
        p.beginPath();
        p.moveTo(x + 26 * share, drum - 25);
        p.quadraticCurveTo(x + 27 * share, drum - 50, x + 4 * share, drum - 63);
        p.stroke();
      }
      p.fillStyle = 'rgba(70,60,76,0.6)';
      for (const px of [-3.4, -0.6, 2.2]) p.fillRect(x + px, drum - 69, 1.4, 6);
    },
  );
  solid(
    pen,
    [x - 92, x + 96],
    limestone,
    (p) => {
      p.fillRect(x - 92, line - 46, 184, 46);
      p.fillRect(x - 94, line - 49, 188, 4);
      for (const side of [-1, 1]) p.fillRect(x + side * 84 - 10, line - 53, 20, 8);
      p.fillRect(x - 31, line - 68, 62, 24);
      p.fillRect(x - 26, drum - 24, 52, 30);
      p.fillRect(x - 29, drum - 27, 58, 4);
      p.fillRect(x - 29, drum - 3, 58, 3);
      polygon(p, [x - 32, line - 50], [x, line - 61], [x + 32, line - 50]);
      p.fillRect(x - 32, line - 51, 64, 51);
    },
    (p) => {
      p.fillStyle = 'rgba(66,66,92,0.62)';
      // What is painted are the dark gaps, 3 wide and 6.1 apart; the stone left between them reads
      // as columns.
      for (let px = -23; px < 24; px += 6.1) p.fillRect(x + px, drum - 21, 3, 17);
      for (let px = -27; px < 28; px += 9) p.fillRect(x + px, line - 45, 5, 46);
      for (const side of [-1, 1]) {
        // Measured outward from the middle and mirrored by `side`, so both wings match. Starting
        // at 38 keeps clear of the portico, which ends at 32.
        for (let px = 38; px < 92; px += 7.4) p.fillRect(x + side * px - 1.7, line - 41, 3.4, 30);
      }
      p.fillStyle = 'rgba(110,90,90,0.32)';
      polygon(p, [x - 22, line - 52], [x, line - 58.5], [x + 22, line - 52]);
      p.fillRect(x - 94, line - 45, 188, 1.3);
    },
  );
}

/** Sloping walls on a rock in the surf, and the tower that lights the harbour's mouth. */
function fort({ pen, random, line }: Scene, x: number): void {
  const rock: Light = { lit: 0x9a8468, shade: 0x3c4450, rim: 'rgba(255,240,210,0.5)', from: -1 };
  // The lighthouse comes before rock and walls: its shaft ends at `line - 50`, and the walls, at
  // least 56 high there, hide that end.
  solid(
    pen,
    [x - 20, x + 18],
    { ...limestone, lit: 0xfff6e2, shade: 0x94887e },
    (p) => {
      shaft(p, x, line - 50, 12, 72, 9);
      p.fillRect(x - 12.5, line - 124, 25, 4);
      shaft(p, x, line - 123, 7, 13);
      dome(p, x, line - 136, 7.5, 8);
      shaft(p, x, line - 143, 0.9, 7);
    },
    (p) => {
      p.fillStyle = 'rgba(50,66,92,0.75)';
      for (const px of [-5, -1, 3]) p.fillRect(x + px, line - 134, 2.6, 9);
      for (const y of [108, 92, 76]) p.fillRect(x - 1.5, line - y, 3, 5);
      p.fillStyle = 'rgba(120,96,80,0.25)';
      for (let y = 62; y < 120; y += 6) p.fillRect(x - 14, line - y, 28, 0.8);
    },
  );
  solid(
    pen,
    [x - 110, x + 170],
    rock,
    (p) =>
      polygon(
        p,
        [x - 128, line],
        [x - 112, line - 22],
        [x - 92, line - 30],
        [x - 70, line - 38],
        [x + 20, line - 46],
        [x + 150, line - 44],
        [x + 260, line - 34],
        [x + 330, line],
      ),
    (p) => {
      // Facets of random darkness break up the smooth rock. Each takes four numbers from `random`,
      // so changing the count of 60 also changes the houses painted later.
      for (let i = 0; i < 60; i++) {
        p.fillStyle = `rgba(30,36,44,${0.12 + 0.2 * random()})`;
        const [at, y] = [x - 120 + random() * 400, line - 42 * random()];
        polygon(p, [at, y], [at + 8 + random() * 10, y - 5], [at + 20, y + 9]);
      }
    },
  );
  solid(
    pen,
    [x - 80, x + 130],
    { lit: 0xe8c896, shade: 0x7a6a68, rim: 'rgba(255,246,220,0.9)', from: -1 },
    (p) => {
      polygon(p, [x - 90, line - 30], [x - 76, line - 64], [x - 10, line - 64], [x - 2, line - 34]);
      polygon(p, [x - 14, line - 34], [x - 8, line - 56], [x + 120, line - 56], [x + 134, line - 34]);
      polygon(p, [x + 74, line - 34], [x + 84, line - 70], [x + 150, line - 70], [x + 164, line - 34]);
      // The second number is the height of the wall on which the turret stands. Its box reaches 2
      // px down into that wall, so they must change together.
      for (const [at, y] of [
        [x - 74, 64],
        [x - 12, 64],
        [x + 87, 70],
        [x + 147, 70],
      ] as const) {
        p.fillRect(at - 4, line - y - 8, 8, 10);
        dome(p, at, line - y - 8, 4.6, 5);
      }
      // The battlements overlap the top of the wall by 1 px, here 63 against 64, or a line of
      // light would part them.
      for (let px = -62; px < -20; px += 10) p.fillRect(x + px, line - 68, 6, 5);
      for (let px = 94; px < 140; px += 10) p.fillRect(x + px, line - 74, 6, 5);
    },
    (p) => {
      p.fillStyle = 'rgba(90,66,60,0.25)';
      for (let y = 38; y < 70; y += 5) p.fillRect(x - 92, line - y, 270, 1);
      p.fillStyle = 'rgba(80,70,84,0.35)';
      polygon(p, [x - 22, line - 30], [x - 12, line - 66], [x - 8, line - 66], [x - 2, line - 30]);
      polygon(p, [x + 74, line - 34], [x + 84, line - 70], [x + 90, line - 70], [x + 84, line - 34]);
    },
  );
}

/** House fronts with an arcade below and tall shutters above, each in its own faded colour. */
function arcadeHouses({ pen, random, line }: Scene, from: number, to: number, tall: number): void {
  let pick = Math.floor(random() * pastels.length);
  // Has no step of its own, as the widths are random and `x` moves on at the end. The last house
  // may reach past `to`, by less than 92 px.
  for (let x = from; x < to; ) {
    const across = 58 + random() * 34;
    const top = line - tall * (0.82 + 0.3 * random());
    // Moves on by 1 to 5 places among six colours, never by 0 or 6, so neighbours always differ.
    // From 2 with a draw of 0.5 it goes 2 + 1 + 2 = 5.
    pick = (pick + 1 + Math.floor(random() * (pastels.length - 1))) % pastels.length;
    const wall = pastels[pick];
    const light: Light = {
      lit: wall,
      shade: mixed(wall, 0x4c5878, 0.5),
      rim: 'rgba(255,255,240,0.8)',
      from: -1,
    };
    // Whole bays of about 20 px, stretched to fill the front: a width of 58 gives 3 bays of 19.3,
    // one of 90 gives 5 of 18.
    const bays = Math.round(across / 20);
    const bay = across / bays;
    solid(
      pen,
      [x, x + across],
      light,
      (p) => {
        p.fillRect(x, top, across - 1, line - top);
        p.fillRect(x - 2, top + 5, across + 3, 4);
        if (across > 76)
          polygon(p, [x + across * 0.3, top], [x + across * 0.5, top - 11], [x + across * 0.7, top]);
      },
      (p) => {
        for (let i = 0; i < bays; i++) {
          const middle = x + (i + 0.5) * bay;
          // Rows are counted from the roof down, 36 apart. A house 158 tall has them at 140, 104
          // and 68 above `line`.
          for (let y = top + 18; y < line - 62; y += 36) {
            p.fillStyle = 'rgba(255,250,236,0.85)';
            // The pale arch is wider than the shutters painted on it, which leaves a frame of 1.8
            // px at the sides.
            arch(p, middle, y + 25, 6.4, 26);
            p.fillStyle = cssColour(darken(mixed(wall, 0x1c5a60, 0.7), 0.7));
            arch(p, middle, y + 25, 4.6, 23);
            p.fillStyle = 'rgba(30,34,50,0.75)';
            p.fillRect(middle - 8, y + 24, 16, 1.6);
            for (let bar = -7; bar < 8; bar += 2.6) p.fillRect(middle + bar, y + 18, 0.9, 7);
          }
        }
        p.fillStyle = 'rgba(40,40,62,0.6)';
        // Uses the same `bay` as the windows, so that arches and windows can share their rhythm.
        arcade(p, [x, x + across], line, bay * 0.36, 48, bay);
        p.fillStyle = 'rgba(255,252,240,0.6)';
        p.fillRect(x, top + 9, across, 1.5);
        p.fillRect(x, line - 56, across, 2.5);
      },
    );
    x += across;
  }
}

/** A car of the fifties, seen from its side: long bonnet, round roof, fins. */
function car({ pen }: Scene, x: number, foot: number, paint: number, facing: -1 | 1): void {
  pen.save();
  pen.translate(x, foot);
  // The path below has its bonnet on the right; -1 mirrors it. The shading runs from top to bottom
  // and so stays right in both directions.
  pen.scale(facing, 1);
  pen.fillStyle = 'rgba(20,30,40,0.4)';
  pen.fillRect(-38, -2, 76, 4);
  pen.fillStyle = fade(pen, -24, 0, cssColour(mixed(paint, 0xffffff, 0.25)), cssColour(darken(paint, 0.6)));
  pen.beginPath();
  pen.moveTo(-40, -5);
  // The fin: this corner is higher than the boot beside it, which lies at about -15.5.
  pen.lineTo(-41, -17);
  pen.quadraticCurveTo(-30, -15, -22, -15.5);
  pen.quadraticCurveTo(-16, -26, -6, -26);
  pen.quadraticCurveTo(8, -26.5, 13, -15.5);
  pen.quadraticCurveTo(34, -15, 39, -10);
  pen.lineTo(39, -4);
  pen.fill();
  pen.fillStyle = 'rgba(36,58,76,0.85)';
  polygon(pen, [-17, -16], [-12, -23.5], [-4, -23.5], [-4, -16]);
  polygon(pen, [-2, -16], [-2, -23.5], [4, -23], [10, -16]);
  pen.fillStyle = 'rgba(226,232,230,0.75)';
  pen.fillRect(-40, -10, 78, 1.5);
  for (const wheel of [-23, 24]) {
    pen.fillStyle = '#1c222c';
    // The wheels reach 2 below the origin, as far as the shadow does.
    fillDisc(pen, wheel, -4, 6);
    pen.fillStyle = '#b8bcb8';
    fillDisc(pen, wheel, -4, 3);
  }
  pen.restore();
}

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  const horizon = line - 62;
  glow(pen, 200, 150, 520, 0xfff2c8, 0.5);
  for (const [x, y, across] of [
    [560, 130, 380],
    [980, 230, 260],
    [1260, 110, 340],
    [720, 372, 190],
    [190, 330, 240],
    [1230, 318, 170],
  ] as const)
    cloud(pen, random, [x, y], across, [0xfff6e4, 0x9cbcc8], 0.7);
  fill(pen, fade(pen, horizon, line, '#3a86a0', '#1d5c78'), horizon, line);
  fill(pen, 'rgba(226,240,232,0.4)', horizon, horizon + 1.5);
  // Glints on the water, kept to a band from 3 to 33 px below the horizon.
  for (let i = 0; i < 90; i++) {
    const y = horizon + 3 + random() * 30;
    pen.fillStyle = `rgba(190,226,226,${0.1 + 0.2 * random()})`;
    pen.fillRect(random() * 1536, y, 14 + random() * 44, 1.4);
  }
  fort(scene, 1100);
  // Surf at the foot of the rock
  pen.fillStyle = 'rgba(236,246,240,0.75)';
  for (let i = 0; i < 26; i++) fillDisc(pen, 962 + random() * 70, line - 25 + random() * 8, 2 + 4 * random());
  // `palm` is given no colour, so both styles of the pen have to be set before it is called.
  pen.fillStyle = pen.strokeStyle = '#3f6a4c';
  for (const [x, tall] of [
    [322, 122],
    [350, 104],
    [504, 110],
    [530, 128],
    [556, 96],
  ] as const)
    palm(pen, x, line, tall, 0.03);
  capitol(scene, 425);
  // The sea wall, with the traffic before it
  const wall: Light = { lit: 0xc8b898, shade: 0x8c8680, rim: 'rgba(255,250,230,0.8)', from: -1 };
  solid(pen, [540, 1000], wall, (p) => p.fillRect(548, line - 44, 440, 44));
  // The road covers the lower 32 px of the sea wall and leaves 12 in sight. The cars stand 5 px
  // below its upper edge, so their roofs rise above the wall.
  pen.fillStyle = '#5c6068';
  pen.fillRect(548, line - 32, 440, 32);
  car(scene, 628, line - 27, 0x2c9a98, 1);
  car(scene, 764, line - 27, 0xc8483c, -1);
  car(scene, 906, line - 27, 0xd07c98, 1);
  arcadeHouses(scene, -16, 300, 158);
  arcadeHouses(scene, 1292, 1560, 158);
  // These two palms come last and stand before the inner ends of the rows of houses, leaning by
  // opposite signs.
  pen.fillStyle = pen.strokeStyle = '#2c5a40';
  palm(pen, 312, line, 176, 0.06);
  palm(pen, 1276, line, 168, -0.05);
}

globalThis.paintings = paintPlace('havana', {
  sky: [0x1c5c9c, 0x3f88b8, 0x78aebc, 0xb4bca8],
  crowd: { shade: 0x2c4a58, rim: 'rgba(255,252,228,0.85)', hairs: darkHair },
  boards: {
    colour: 0x1c4a4a,
    trim: '#d8735e',
    motif: (p) => {
      p.lineWidth = 11;
      for (const y of [-26, 6, 38]) {
        p.beginPath();
        // The first `lineTo` after `beginPath` only sets the start. From -72 to 72 the sine runs
        // through two full waves.
        for (let x = -72; x <= 72; x += 4) p.lineTo(x, y + 9 * Math.sin((x / 72) * 2 * Math.PI));
        p.stroke();
      }
    },
  },
  floor: 0x8c9488,
  quality: 0.7,
  city,
});
