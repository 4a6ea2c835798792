/** Prague at dusk: the castle and its cathedral over red roofs, the bridge of statues and its black gate. */
import { fillDisc } from '#paint/canvas';
import { cssColour } from '#paint/colours';
import { fade, fill, glow } from '../scenery';
import { cloud, paintPlace, type Scene, stroke } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { balloon } from './overhead';
import { places } from './places';

/**
 * Read from `places` and not from the scene, because `water` and the bridge need it outside
 * `city`.
 */
const { barrier: line } = places.prague;
/**
 * The far edge of the river, 40 above `line` on the picture. Most of the far bank is placed from
 * it, so the bank moves as one.
 */
const water = line - 40;
const dusk: Daylight = { from: -1, rim: 'rgba(255,224,170,0.65)' };

/**
 * Works from the hazy distance to the near bridge, with one raised layer for each depth and
 * thinner air the nearer it is. The river is painted between the banks and the bridge. The rows of
 * houses draw from one `random` in turn, so reordering them gives every later row other houses.
 */
function city({ pen, random }: Scene): void {
  glow(pen, 690, water - 40, 520, 0xff9c6c, 0.4);
  cloud(pen, random, [900, line - 350], 460, [0xfff0c8, 0xb090b0], 0.9);
  cloud(pen, random, [500, line - 430], 320, [0xffe4c0, 0x8088bc], 0.9);
  raise(pen, { ...dusk, air: 'rgba(190,96,140,0.35)' }, (mason) => {
    // With `lit` at 0 the test `random() < 0` never holds, so no window has a lamp; the number is
    // still drawn for each window.
    houses(mason, random, {
      ...redRoofs,
      lit: 0,
      pane: 'rgba(90,60,74,0.3)',
      from: 540,
      to: 1080,
      foot: water - 6,
      tall: 30,
    });
    mason.at(1388, water, 1, () => twinSpires(mason));
  });
  raise(pen, { ...dusk, air: 'rgba(200,120,110,0.16)' }, (mason) => {
    mason.outline(
      `M-20 ${water}C120 ${water - 10} 220 ${water - 36} 390 ${water - 38}S640 ${water - 6} 760 ${water}z`,
      [-20, 760],
      0x58704c,
    );
    // The foot lies 14 below the crest of the hill, so the castle sits in the slope and not on its
    // very top.
    mason.at(372, water - 24, 1.32, () => castle(mason));
    mason.at(150, water - 10, 1.3, () => greenDome(mason));
  });
  raise(pen, dusk, (mason) => {
    houses(mason, random, { ...redRoofs, from: -20, to: 560, foot: water + 8, tall: 22 });
    houses(mason, random, { ...redRoofs, from: 1150, to: 1560, foot: water + 8, tall: 46 });
    for (const [from, to] of [
      [-20, 566],
      [1136, 1560],
    ] as const)
      mason.wall((from + to) / 2, (to - from) / 2, [water + 6, water + 11], 0xa88c80);
    mason.at(616, line - 300, 1, () => balloon(mason, [0xc83c40, 0xf0dcc0]));
    mason.at(960, line - 420, 1.3, () => balloon(mason, [0x3c6ca8, 0xf0dcc0]));
  });
  // Laid after the banks, so that whatever hangs below `water` goes under it: the walls of
  // `houses` reach 20 below their foot. The bridge comes later and stands in front.
  fill(pen, fade(pen, water, line, '#e89088', '#3c4c9c'), water, line);
  // The bridge needs this layer to itself and the tower: its arches are rubbed out of the layer,
  // and the river already on the picture shows through them. Drawn straight on the picture, they
  // would cut holes in the river too.
  raise(pen, dusk, (mason) => {
    statueBridge(mason);
    mason.at(1130, line - 28, 1.12, () => bridgeTower(mason));
  });
}

/**
 * Shared by all rows of houses; the far one overrides `lit` and `pane`. At 0.25 about one window
 * in four has a lamp.
 */
const redRoofs = {
  walls: [0xf0d8b0, 0xe8c8a0, 0xf4e0c4, 0xe0bc98, 0xd8c4a8],
  roofs: [0xe8502c, 0xd84428, 0xf06038],
  pane: 'rgba(90,60,74,0.55)',
  lamp: 'rgba(255,240,180,0.75)',
  lit: 0.25,
};

/** A long palace, and the cathedral that rises out of its courtyard. */
function castle(mason: Mason): void {
  const stone = 0xa87c88;
  const green = 0x48b098;
  const dark = 'rgba(40,28,48,0.6)';
  // A pinnacle: the shaft starts 10 below `from`, so that it stands against the wall, and the cone
  // is a little wider than the shaft.
  const needle = (x: number, half: number, from: number, to: number) => {
    mason.wall(x, half, [from - 10, from], stone);
    mason.cone(x, half + 0.4, [from, to], 0x54485c);
  };
  // choir and nave with their buttresses, the great tower at the side
  mason.wall(20, 46, [8, 30], stone);
  mason.taper(20, 46, 42, [30, 44], 0x4c5c68);
  // Steps from -18 to exactly 66 (8 * 10.5 = 84), so a needle stands at the right-hand end of the
  // wall too.
  for (let x = -18; x <= 66; x += 10.5) needle(x, 1.4, 30, 42);
  mason.windows([-22, 64], [14, 29], [10, 1], dark, 1);
  for (const x of [-39, -22]) {
    mason.wall(x, 7, [8, 42], 0xb88c90);
    mason.windows([x - 5, x + 5], [24, 40], [2, 1], dark, 1);
    mason.taper(x, 7, 0.4, [42, 72], 0x54485c, 1);
    for (const side of [-6.5, 6.5]) needle(x + side, 1.2, 42, 52);
  }
  mason.wall(6, 10, [8, 46], 0xb88c90);
  mason.windows([-1, 13], [26, 43], [2, 1], dark, 1);
  mason.wall(6, 11.5, [45, 48], 0x8c7c80);
  // From here up the parts either touch or overlap by 1, so that no sky shows between them; to
  // raise one, raise all above it.
  mason.dome(6, 10.5, [48, 57], green, 1.1);
  mason.wall(6, 5, [56, 62], green);
  mason.dome(6, 6, [62, 68], green, 1.15);
  mason.cone(6, 2, [67, 82], green);
  mason.wall(20, 0.8, [44, 60], green);
  // the palace lies before it, window beside window
  for (const [x, half, tall] of [
    [-104, 38, 17],
    [-30, 40, 20],
    [46, 38, 17],
    [114, 32, 19],
  ] as const) {
    // Neighbouring wings overlap by 2 or 4, so each throws its shadow on the one before. The walls
    // go 12 below the foot because the hill falls away to both sides and would leave the outer
    // wings hanging in the air.
    mason.wall(x, half, [-12, tall], 0xf4dcb4);
    // The number of columns follows the width, which keeps the windows evenly spaced: half 38
    // gives 11 columns of about 6.5, half 32 gives 9 of about 6.7.
    mason.windows(
      [x - half + 2, x + half - 2],
      [-4, tall - 1],
      [Math.round(half / 3.6), 2],
      'rgba(130,84,86,0.5)',
    );
    mason.taper(x, half + 1, half - 5, [tall, tall + 8], 0xb84c30);
  }
  for (const [x, tall] of [
    [150, 30],
    [164, 26],
  ] as const) {
    mason.wall(x, 5, [-16, tall], 0xf0e0c8);
    mason.cone(x, 6, [tall, tall + 20], 0xb84c30);
  }
}

function greenDome(mason: Mason): void {
  const wall = 0xf4e0bc;
  const green = 0x48b898;
  mason.wall(0, 28, [0, 44], wall);
  mason.windows([-24, 24], [16, 38], [5, 1], 'rgba(100,70,80,0.6)', 1);
  mason.wall(0, 30, [42, 45], 0xfff0d4);
  mason.drum(0, 19, [44, 64], wall);
  mason.windows([-18, 18], [46, 62], [6, 1], 'rgba(100,70,80,0.6)', 1);
  mason.dome(0, 21, [64, 92], green, 1.05);
  mason.drum(0, 4, [90, 100], wall);
  mason.cone(0, 5, [100, 116], green);
  // The side tower comes last because it overlaps the wall from 24 to 28 and has to stand in front
  // of it.
  mason.wall(32, 8, [0, 78], wall);
  mason.windows([26, 38], [56, 74], [2, 1], 'rgba(100,70,80,0.6)', 1);
  mason.dome(32, 9, [78, 90], green, 1.1);
  mason.cone(32, 3, [88, 108], green);
}

/** Two black spires, each with eight small ones about it. */
function twinSpires(mason: Mason): void {
  const roof = 0x3c344c;
  const wall = 0x9c8088;
  mason.wall(0, 20, [0, 68], wall);
  mason.windows([-8, 8], [30, 62], [1, 1], 'rgba(50,36,60,0.6)', 1);
  mason.taper(0, 20, 0, [66, 112], wall);
  for (const x of [-30, 30]) {
    mason.wall(x, 14, [0, 122], wall);
    mason.windows([x - 10, x + 10], [92, 114], [2, 1], 'rgba(50,36,60,0.6)', 1);
    // Ends in a blunt tip 1.4 wide at 196, which carries the gold ball.
    mason.taper(x, 12, 0.7, [122, 196], roof, 1);
    for (const side of [-12, 12]) {
      mason.wall(x + side, 2.4, [116, 132], roof);
      mason.cone(x + side, 3.4, [130, 152], roof);
    }
    // At 150 the big spire is still about 7.7 to each side, so these grow out of its flanks. They
    // come after the lower pair and lie over it.
    for (const side of [-6.5, 6.5]) {
      mason.wall(x + side, 1.6, [140, 152], roof);
      mason.cone(x + side, 2.5, [150, 168], roof);
    }
    mason.pen.fillStyle = '#f0c060';
    fillDisc(mason.pen, x, 197, 2);
  }
}

/** A gate tower of black stone under a roof as steep as a wedge. */
function bridgeTower(mason: Mason): void {
  const { pen } = mason;
  const stone = 0x84685c;
  const roof = 0x40384c;
  mason.wall(0, 25, [-6, 82], stone);
  // Thin translucent lines, 7 apart, for the courses of stone; the wall's shading stays visible
  // through them.
  for (let h = 4; h < 82; h += 7) {
    pen.fillStyle = 'rgba(50,32,40,0.22)';
    pen.fillRect(-25, h, 50, 1);
  }
  pen.fillStyle = '#f0b080';
  // The passage is painted in a bright tone, not cut out as the arches of the bridge are.
  pen.fill(new Path2D('M-12 -6V32Q-11 44 0 51Q11 44 12 32V-6z'));
  // the kings and saints in their niches
  for (const x of [-13, 0, 13]) {
    // One opening in a 14 wide field is 7 wide and reaches from about 59.8 to 73.2, so the figure
    // from 60 to 70 stands inside it.
    mason.windows([x - 7, x + 7], [56, 77], [1, 1], 'rgba(40,26,40,0.65)', 1);
    mason.wall(x, 1.7, [60, 70], 0xe0c098);
  }
  mason.wall(0, 28, [80, 85], 0xa08470);
  mason.taper(0, 22, 12, [85, 114], roof);
  for (const x of [-12, 12]) mason.cone(x, 1.2, [113, 122], 0xf0c060);
  for (const x of [-25, 25]) {
    mason.drum(x, 4.6, [72, 92], stone);
    mason.cone(x, 5.8, [92, 112], roof);
  }
  mason.wall(0, 4, [88, 99], stone);
  mason.cone(0, 5.5, [99, 109], roof);
}

/**
 * Works in picture coordinates, so `deck` is the smaller y and the top edge. It must run on a
 * layer of its own, because the arches erase whatever is already there.
 */
function statueBridge(mason: Mason): void {
  const { pen } = mason;
  const [deck, from, to] = [line - 60, 560, 1096];
  const stone = 0x9c7c74;
  const apart = 76;
  mason.wall((from + to) / 2, (to - from) / 2, [deck, line], stone);
  pen.globalCompositeOperation = 'destination-out';
  // Arches stand at 598, 674 and so on to 1054. Each is 60.8 wide, which leaves piers of 15.2.
  for (let x = from + apart / 2; x < to; x += apart) {
    pen.beginPath();
    // From half a turn round to 0 with y downwards is the upper half of the ellipse. The crown
    // comes to 8 below the deck, and the stone below `line - 20` stays.
    pen.ellipse(x, line - 20, apart * 0.4, 32, 0, Math.PI, 0);
    pen.fill();
  }
  // Has to be set back before anything else is built: `outline` fills with the mode it finds, so
  // the parapet would be cut away and not painted.
  pen.globalCompositeOperation = 'source-over';
  mason.wall((from + to) / 2, (to - from) / 2, [deck - 2, deck + 1.5], 0xc8a48c);
  // The same spacing as the arches, but starting near the edge, so the figures stand within 4 of
  // the middle of a pier. The index picks the attitude.
  for (let i = 0, x = from + 4; x < to - 20; i++, x += apart)
    mason.at(x, deck - 1, 1, () => statue(mason, i));
}

/** Saints, each with an attitude of his own. */
function statue({ pen }: Mason, which: number): void {
  const dark = cssColour(0x4c3c48);
  // Both styles are set, since bodies are filled and arms and staffs are stroked.
  pen.fillStyle = pen.strokeStyle = dark;
  pen.fillRect(-5, 0, 10, 8);
  pen.fill(new Path2D('M-5 8L-3.5 22H3.5L5 8z'));
  fillDisc(pen, 0, 25, 2.6);
  // The remainder by 3 chooses: an arm raised, a staff with a crossbar, or a small figure at the
  // side. Seven statues give 0, 1, 2, 0, 1, 2, 0.
  if (which % 3 === 0) stroke(pen, 1.6, [3, 20], [9, 28]);
  if (which % 3 === 1) {
    stroke(pen, 1.6, [7, 8], [7, 32]);
    stroke(pen, 1.6, [3.5, 28], [10.5, 28]);
  }
  if (which % 3 === 2) {
    pen.fill(new Path2D('M5 8L6 17H10L11 8z'));
    fillDisc(pen, 8, 19, 2);
  }
}

globalThis.paintings = paintPlace('prague', {
  sky: [0x2c5cb4, 0x9c80cc, 0xfc9c90, 0xffb850],
  crowd: { shade: 0x342c50, rim: 'rgba(255,220,160,0.6)' },
  boards: {
    colour: 0x0e1a34,
    trim: '#c0963a',
    motif: (p) => {
      p.lineWidth = 5;
      p.beginPath();
      p.arc(0, 0, 56, 0, 2 * Math.PI);
      p.stroke();
      // The turns add up: four quarters bring the pen back to where it began, so the hands below
      // are drawn unturned. Another number of marks must still make a full turn.
      for (let hour = 0; hour < 12; hour += 3) {
        p.rotate(Math.PI / 2);
        p.fillRect(-3, -48, 6, 12);
      }
      stroke(p, 5, [0, 0], [16, -38]);
      p.strokeStyle = '#8a2a2a';
      stroke(p, 5, [0, 0], [-26, 10]);
    },
  },
  floor: 0x3c4468,
  city,
});
