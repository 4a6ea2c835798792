/** Budapest at night: the parliament, all needles and gold, mirrored in the river; the bridge of chains. */
import { cssFaded } from '#paint/colours';
import { glow, stars } from '../scenery';
import { cloud, mist, paintPlace, reflection, type Scene, stroke } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { moon } from './overhead';
import { places } from './places';

/**
 * Taken from the table of places and not from the scene, so that `water` and the functions outside
 * `city` can use it too.
 */
const { barrier: line } = places.budapest;
const water = line - 46;
const lamps: Daylight = { from: -1, rim: 'rgba(255,240,200,0.7)' };

/**
 * Works from the sky to the far bank, then the near buildings, the river and last the bridge. The
 * `halo` is given only to the last two groups of buildings.
 */
function city({ pen, random }: Scene): void {
  stars(pen, random, 180, 400);
  moon(pen, [900, line - 410], 34, 0xf0e4d0);
  cloud(pen, random, [960, line - 360], 460, [0x5c4468, 0x2c2048], 0.9);
  cloud(pen, random, [560, line - 300], 360, [0x6c4860, 0x30204c], 0.9);
  glow(pen, 400, water - 30, 360, 0xffa848, 0.5);
  glow(pen, 1240, water - 80, 300, 0xffb060, 0.32);
  raise(pen, { from: -1, rim: 'rgba(255,210,150,0.2)', air: 'rgba(40,24,56,0.45)' }, (mason) => {
    houses(mason, random, { ...town, from: -20, to: 1040, foot: water - 8, tall: 30 });
  });
  raise(pen, { ...lamps, rim: 'rgba(255,220,170,0.35)' }, (mason) => {
    // Outside `mason.at` the coordinates are those of the canvas, with y growing downwards. The
    // flat hilltop lies at `water - 84`, and the palace, with its foot at `water - 78`, sinks a
    // little into it.
    mason.outline(
      `M960 ${water}C1030 ${water - 20} 1060 ${water - 80} 1130 ${water - 84}H1380C1450 ${water - 80} 1500 ${water - 50} 1560 ${water - 44}V${water}z`,
      [960, 1560],
      0x2c3040,
    );
    mason.at(1240, water - 78, 1, () => palace(mason));
    // Comes after the hill and the palace, so that these roofs stand in front of the slope.
    houses(mason, random, { ...town, from: 1180, to: 1560, foot: water, tall: 28 });
  });
  mist(pen, water - 70, water, 0xc87848, 0.22);
  raise(pen, { ...lamps, halo: 0.55 }, (mason) => {
    mason.at(150, water, 1, () => bastion(mason));
    mason.at(396, water, 1, () => parliament(mason));
  });
  // Follows the buildings of the bank, which it mirrors, and comes before the bridge, whose gates
  // stand in the river with their stone reaching down to `water + 12`.
  reflection(pen, water, line, 'rgba(20,12,40,0.35)');
  raise(pen, { ...lamps, halo: 0.4 }, (mason) => chainBridge(mason));
}

const town = {
  walls: [0x8c6450, 0x9c7058, 0x7c5850],
  roofs: [0x443044, 0x4c3440],
  pane: 'rgba(40,24,40,0.6)',
  lamp: 'rgba(255,206,120,0.65)',
  lit: 0.4,
};

const gold = 0xffc870;
const shadow = 'rgba(120,56,20,0.6)';

/** A dome of sixteen ribs between two long wings that bristle with pinnacles. */
function parliament(mason: Mason): void {
  const { pen } = mason;
  const roof = 0x8c3c34;
  // The stem starts 8 units below `foot`, so the needle looks rooted in the roof, and takes 35
  // percent of the height above it. With a foot of 32 and a height of 13, the stem ends at 36.55
  // and the cone at 45.
  const needle = (x: number, foot: number, tall: number, half = 1.3) => {
    mason.wall(x, half, [foot - 8, foot + tall * 0.35], 0xffdc98);
    mason.cone(x, half + 0.5, [foot + tall * 0.35, foot + tall], 0xffdc98);
  };
  mason.wall(0, 172, [0, 32], 0xf0a850);
  mason.taper(0, 170, 164, [32, 46], roof);
  mason.windows([-170, 170], [0, 12], [42, 1], shadow, 1);
  mason.windows([-170, 170], [14, 30], [42, 1], shadow, 1);
  mason.wall(0, 173, [12, 13.4], 0xffe0a0);
  // Set before the pavilions, halls and middle block, which then cover the needles that fall
  // behind them.
  for (let x = -168; x <= 168; x += 12) needle(x, 32, 13);
  for (const side of [-1, 1]) {
    // the pavilions at the ends and the halls of the two chambers
    mason.wall(side * 160, 14, [0, 44], gold);
    // Only the centre is multiplied by `side`, so the range still runs from left to right on the
    // mirrored half: -172 to -148.
    mason.windows([side * 160 - 12, side * 160 + 12], [20, 40], [4, 1], shadow, 1);
    mason.taper(side * 160, 14, 8, [44, 60], roof);
    for (const x of [147, 173]) needle(side * x, 44, 24, 1.9);
    mason.wall(side * 84, 20, [0, 46], gold);
    mason.windows([side * 84 - 18, side * 84 + 18], [18, 42], [5, 1], shadow, 1);
    mason.taper(side * 84, 21, 9, [46, 66], roof);
    for (const x of [64, 104]) needle(side * x, 46, 32, 2.1);
    needle(side * 38, 40, 48, 2.8);
    // The middle block is drawn later and hides this stem up to 46. The taller needle at 38 stands
    // just clear of that block, which ends at 34.
    needle(side * 28, 40, 30, 1.8);
  }
  mason.wall(0, 34, [0, 46], gold);
  mason.windows([-30, 30], [10, 40], [7, 1], shadow, 1);
  mason.taper(0, 14, 0, [46, 62], gold);
  mason.drum(0, 24, [44, 62], gold);
  mason.windows([-23, 23], [46, 60], [9, 1], shadow, 1);
  for (const x of [-24, -15, -5, 5, 15, 24]) needle(x, 60, 12, 1.2);
  mason.dome(0, 22, [62, 90], 0xa84c38, 1.08);
  pen.strokeStyle = '#ffd890';
  pen.lineWidth = 1.2;
  for (const out of [-20, -12, -4, 4, 12, 20])
    pen.stroke(new Path2D(`M${out} 62C${out * 1.08} 77 ${out * 0.6} 89 0 90`));
  mason.drum(0, 3.6, [88, 94], gold);
  mason.cone(0, 4, [94, 106], 0xffdc98);
}

/** Turrets with pointed hats of stone, arcades between them. */
function bastion(mason: Mason): void {
  const stone = 0xf0d8a8;
  mason.wall(0, 64, [0, 34], 0xe0b878);
  mason.windows([-62, 62], [6, 28], [9, 1], shadow, 1);
  for (const [x, half, tall] of [
    [-54, 10, 46],
    [44, 11, 50],
    [-8, 15, 66],
  ] as const) {
    mason.drum(x, half, [0, tall], stone);
    mason.windows([x - half, x + half], [tall - 17, tall - 4], [4, 1], shadow, 1);
    mason.drum(x, half + 2, [tall - 3, tall], 0xffecc4);
    // The hat's height follows the turret's width: the middle one, with a half width of 15, rises
    // 39 units, from 66 to 105.
    mason.cone(x, half + 1, [tall, tall + half * 2.6], stone);
  }
}

/** Two gates of stone; the chains between them are bars of iron, as thick as an arm. */
function chainBridge(mason: Mason): void {
  const { pen } = mason;
  const [left, right, deck, top] = [1104, 1330, water - 22, water - 84];
  // Gives the canvas y of the chain at x. Between the gates it is a parabola that equals `top` at
  // both gates and hangs to `deck - 5` halfway, at 1217. Outside, it falls to `deck - 2` over 130
  // pixels, and `Math.min` keeps it there instead of letting it drop through the deck.
  const chain = (x: number) => {
    if (x < left) return top + (deck - 2 - top) * Math.min(1, (left - x) / 130) ** 0.8;
    if (x > right) return top + (deck - 2 - top) * Math.min(1, (x - right) / 130) ** 0.8;
    return deck - 5 - (deck - 5 - top) * ((2 * (x - left)) / (right - left) - 1) ** 2;
  };
  pen.strokeStyle = 'rgba(255,226,160,0.75)';
  // Hangers go first, so the chain and the deck cover their ends.
  for (let x = 980; x < 1460; x += 8) stroke(pen, 1, [x, chain(x)], [x, deck]);
  pen.strokeStyle = '#ffe0a0';
  pen.lineWidth = 3.6;
  pen.beginPath();
  // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
  // The 4 pixel steps pass over the peak at 1104, but the gate hides that.
  for (let x = 974; x <= 1460; x += 4) pen.lineTo(x, chain(x));
  pen.stroke();
  pen.fillStyle = '#c88840';
  pen.fillRect(950, deck, 610, 6);
  pen.fillStyle = '#ffd890';
  pen.fillRect(950, deck, 610, 1.6);
  for (const x of [left, right])
    mason.at(x, water + 8, 1, () => {
      mason.wall(0, 25, [-4, 24], 0xb88450);
      mason.wall(0, 19, [20, 92], gold);
      mason.wall(0, 22, [76, 80], 0xffe4b0);
      mason.wall(0, 23, [90, 96], 0xffe4b0);
      mason.wall(0, 16, [96, 99], gold);
      pen.fillStyle = '#4c2c40';
      pen.beginPath();
      pen.roundRect(-8.5, 31, 17, 38, [0, 0, 8.5, 8.5]);
      pen.fill();
      for (const side of [-14, 14]) mason.wall(side, 1, [32, 74], 0xe0a058);
      for (let h = 26; h < 90; h += 6) {
        pen.fillStyle = cssFaded(0x8c5020, 0.25);
        pen.fillRect(-19, h, 38, 1);
      }
    });
}

function palace(mason: Mason): void {
  const copper = 0x6ca088;
  const wall = 0xe8ac60;
  // Starts 12 units below the foot, so the base is set into the hill.
  mason.wall(0, 130, [-12, 28], wall);
  mason.windows([-128, 128], [2, 24], [34, 2], shadow);
  mason.taper(0, 131, 126, [28, 36], copper);
  for (const x of [-118, -62, 62, 118]) {
    mason.wall(x, 13, [-12, 34], 0xf4bc70);
    mason.windows([x - 11, x + 11], [6, 30], [3, 2], shadow);
    mason.taper(x, 14, 9, [34, 44], copper);
  }
  mason.wall(0, 26, [-12, 36], 0xf4bc70);
  mason.windows([-22, 22], [4, 32], [5, 1], shadow, 1);
  mason.drum(0, 17, [36, 50], 0xf4bc70);
  mason.windows([-16, 16], [38, 49], [6, 1], shadow, 1);
  mason.dome(0, 18, [50, 74], copper, 1.05);
  // Begins 2 units below the top of the dome, to leave no gap under the lantern.
  mason.drum(0, 4, [72, 80], 0xf4bc70);
  mason.cone(0, 4, [80, 90], copper);
}

globalThis.paintings = paintPlace('budapest', {
  sky: [0x080820, 0x18143c, 0x38244c, 0x7c4448],
  crowd: { shade: 0x241830, rim: 'rgba(255,210,140,0.65)' },
  boards: {
    colour: 0x4a1416,
    trim: '#e6e0d4',
    motif: (p) => {
      for (const [row, colour] of ['#b02a2a', '#e6e0d4', '#2a7a3e'].entries()) {
        p.fillStyle = colour;
        // Bars of 22 at steps of 30 leave 8 of the board between them and fill -42 to 40, almost
        // centred on the origin.
        p.fillRect(-96, -42 + row * 30, 192, 22);
      }
    },
  },
  floor: 0x543038,
  city,
});
