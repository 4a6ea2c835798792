/** London at the blue hour: the clock tower and its palace in lamplight, the bridge that opens, a red bus on its way across. */
import { fillDisc } from '#paint/canvas';
import { glow, stars } from '../scenery';
import { cloud, mist, paintPlace, type Scene } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { places } from './places';

const { barrier: line } = places.london;
const bank = line - 30;
const lamps: Daylight = { from: 1, rim: 'rgba(255,240,200,0.75)' };

function city({ pen, random }: Scene): void {
  stars(pen, random, 70, 240);
  glow(pen, 790, bank - 10, 560, 0xf05cb0, 0.6);
  glow(pen, 330, bank - 10, 380, 0xff8c5c, 0.5);
  for (const [x, up, wide] of [
    [640, 232, 520],
    [1090, 286, 460],
    [440, 356, 420],
    [860, 420, 560],
  ] as const)
    cloud(pen, random, [x, line - up], wide, [0xff94a4, 0x4c4cac], 0.9);
  raise(pen, { from: 1, rim: 'rgba(255,200,180,0.35)', air: 'rgba(70,74,150,0.42)' }, (mason) => {
    mason.at(1390, bank, 1.12, () => shard(mason));
    mason.at(676, bank, 1.2, () => cathedral(mason));
    mason.at(900, bank, 1.15, () => gherkin(mason));
    houses(mason, random, { ...brick, from: 480, to: 1560, foot: bank, tall: 34 });
  });
  mist(pen, bank - 80, bank, 0xc85cb8, 0.35);
  glow(pen, 146, line - 140, 190, 0xff3c78, 0.42);
  raise(pen, { from: 1, rim: 'rgba(255,220,230,0.7)', halo: 0.7 }, (mason) =>
    mason.at(146, line - 142, 1.12, () => wheel(mason)),
  );
  glow(pen, 330, bank - 50, 300, 0xffa040, 0.5);
  glow(pen, 1170, bank - 50, 280, 0xffb060, 0.4);
  raise(pen, { ...lamps, halo: 0.5 }, (mason) => mason.at(340, bank, 1.08, () => parliament(mason)));
  raise(pen, { ...lamps, halo: 0.3 }, (mason) => {
    mason.at(520, line - 26, 1.3, () => busOnBridge(mason));
    mason.at(402, line, 0.85, () => phoneBox(mason));
    mason.at(1166, line - 34, 1.2, () => towerBridge(mason));
  });
}

const brick = {
  walls: [0x5c4c84, 0x6c5480, 0x504878],
  roofs: [0x30305c, 0x383460],
  pane: 'rgba(30,26,70,0.5)',
  lamp: 'rgba(255,206,120,0.75)',
  lit: 0.4,
};

const gold = 0xffc870;

/** The clock tower stands at the origin, the palace runs off to the left. */
function parliament(mason: Mason): void {
  const { pen } = mason;
  const dark = 'rgba(110,44,30,0.6)';
  const lamp = 'rgba(255,240,180,0.9)';
  const pinnacle = (x: number, foot: number, tall: number) => {
    mason.wall(x, 1.7, [foot - 6, foot + tall * 0.4], gold);
    mason.cone(x, 2, [foot + tall * 0.4, foot + tall], gold);
  };
  const front = 0xe8984c;
  mason.wall(-92, 84, [0, 60], front);
  mason.taper(-92, 82, 76, [60, 72], 0x4c4c7c);
  for (let x = -172; x < -12; x += 13.2) {
    mason.wall(x, 1.4, [0, 62], gold);
    pinnacle(x, 60, 13);
  }
  for (let x = -172; x < -20; x += 13.2)
    mason.windows([x + 1, x + 12], [26, 58], [2, 2], curtainsOpen(x) ? lamp : dark, 1);
  // the slim tower in the middle and the square one at the far end
  mason.wall(-88, 8, [66, 82], gold);
  mason.cone(-88, 8.5, [82, 116], 0xe8a860);
  mason.wall(-168, 19, [0, 116], 0xf0a858);
  mason.windows([-184, -152], [70, 108], [3, 1], dark, 1);
  mason.windows([-184, -152], [40, 66], [3, 1], dark, 1);
  for (const x of [-186, -150]) {
    mason.wall(x, 3.4, [0, 122], gold);
    mason.cone(x, 4, [122, 136], gold);
  }
  mason.wall(-168, 0.9, [116, 152], 0x887868);
  pen.fillStyle = '#b03440';
  pen.fillRect(-168, 142, 17, 10);

  pen.scale(1.16, 1.16);
  mason.wall(0, 12, [0, 84], 0xf4ac54);
  for (const x of [-11.4, -4, 4, 11.4]) mason.wall(x, 1, [0, 84], 0xffdc98);
  mason.windows([-10.5, 10.5], [10, 82], [3, 4], dark);
  mason.wall(0, 14.6, [82, 110], 0xffc468);
  pen.fillStyle = '#3c2c38';
  fillDisc(pen, 0, 96, 11.6);
  pen.fillStyle = '#fff2cc';
  fillDisc(pen, 0, 96, 10);
  pen.strokeStyle = '#2c2430';
  pen.lineWidth = 1.7;
  pen.beginPath();
  pen.moveTo(-4.4, 100.5);
  pen.lineTo(0, 96);
  pen.lineTo(2, 104.4);
  pen.stroke();
  for (const x of [-13.4, 13.4]) mason.cone(x, 1.7, [110, 119], gold);
  mason.taper(0, 13, 7.6, [110, 120], 0x5c6070);
  mason.wall(0, 7, [120, 125], 0xe8c07c);
  mason.windows([-6, 6], [119.6, 125.6], [4, 1], dark);
  mason.cone(0, 8, [125, 141], 0x5c6070);
  mason.wall(0, 0.8, [139, 146], gold);
}

const curtainsOpen = (x: number) => Math.abs(Math.round(x * 7.3)) % 3 === 0;

/** Low green arches, and a red bus with two decks. */
function busOnBridge(mason: Mason): void {
  const { pen } = mason;
  mason.wall(0, 124, [0, 19], 0x5c7c70);
  pen.globalCompositeOperation = 'destination-out';
  for (let x = -99; x < 124; x += 50) {
    pen.beginPath();
    pen.ellipse(x, -2, 21, 15, 0, 0, Math.PI);
    pen.fill();
  }
  pen.globalCompositeOperation = 'source-over';
  mason.wall(0, 124, [18, 21], 0x8cac98);
  mason.wall(-46, 21, [23, 49], 0xe81c28);
  for (const h of [27, 38]) mason.windows([-66, -26], [h, h + 9], [6, 1], 'rgba(255,232,190,0.7)');
  pen.fillStyle = '#2c2430';
  for (const x of [-59, -33]) fillDisc(pen, x, 23, 3.6);
}

function phoneBox(mason: Mason): void {
  const red = 0xf02430;
  mason.wall(0, 17, [0, 5], 0xa81424);
  mason.wall(0, 15, [4, 70], red);
  mason.windows([-13, 13], [12, 56], [3, 6], 'rgba(255,236,170,0.95)');
  mason.wall(0, 16.5, [58, 66], red);
  mason.wall(0, 11, [60, 64], 0xfff4dc);
  mason.dome(0, 15.5, [66, 75], red, 1.15);
}

function towerBridge(mason: Mason): void {
  const { pen } = mason;
  const stone = 0xf8d49c;
  const steel = 0x3c9ce8;
  const dark = 'rgba(110,60,60,0.65)';
  const [apart, deck] = [47, 20];
  for (const side of [-1, 1]) {
    // chains of the side spans
    pen.strokeStyle = '#54b4ff';
    pen.lineWidth = 3.4;
    pen.beginPath();
    pen.moveTo(side * (apart + 13), 62);
    pen.quadraticCurveTo(side * (apart + 58), deck + 2, side * (apart + 104), 42);
    pen.stroke();
    pen.lineWidth = 1.1;
    pen.beginPath();
    for (let t = 0.08; t < 1; t += 0.09) {
      const x = side * (apart + 13 + 91 * t);
      const h = (1 - t) ** 2 * 62 + 2 * t * (1 - t) * (deck + 2) + t * t * 42;
      pen.moveTo(x, h);
      pen.lineTo(x, deck);
    }
    pen.stroke();
    mason.wall(side * (apart + 107), 7, [-6, 44], stone);
    mason.cone(side * (apart + 107), 7, [44, 54], 0x4c6498);
  }
  for (const side of [-1, 1])
    mason.outline(`M${side * 105} -8V${deck}L${side * 190} 2V-8z`, [-190, 190], 0x786c80);
  mason.wall(0, 107, [deck - 5, deck], steel);
  pen.fillStyle = '#d8e4e8';
  pen.fillRect(-107, deck - 1, 214, 1.6);
  // the walkways high above the road
  for (const h of [66, 76]) mason.wall(0, apart, [h, h + 3], steel);
  pen.strokeStyle = '#90d4ff';
  pen.lineWidth = 1.3;
  pen.beginPath();
  for (let x = -apart; x <= apart; x += 5) pen.lineTo(x, Math.round((x + apart) / 5) % 2 ? 68 : 77);
  pen.stroke();
  for (const x of [-apart, apart]) {
    mason.wall(x, 21, [-10, 8], 0xa8988c);
    mason.wall(x, 15, [0, 84], stone);
    pen.fillStyle = '#6c5068';
    pen.beginPath();
    pen.roundRect(x - 7.5, deck, 15, 21, [0, 0, 7, 7]);
    pen.fill();
    mason.windows([x - 12, x + 12], [44, 60], [3, 1], dark, 1);
    mason.windows([x - 12, x + 12], [64, 80], [3, 1], dark, 1);
    mason.taper(x, 14, 3.5, [84, 104], 0x4c6498);
    mason.taper(x, 5, 0, [82, 96], stone);
    mason.cone(x, 2.4, [103, 111], 0xd8b060);
    for (const corner of [-14, 14]) {
      mason.drum(x + corner, 3.6, [0, 88], 0xffdcac);
      mason.cone(x + corner, 4.2, [88, 101], 0x4c6498);
    }
  }
}

function wheel(mason: Mason): void {
  const { pen } = mason;
  pen.strokeStyle = '#ff9cb8';
  pen.lineWidth = 4;
  pen.beginPath();
  pen.moveTo(-26, -128);
  pen.lineTo(0, 0);
  pen.lineTo(26, -128);
  pen.stroke();
  pen.lineWidth = 0.7;
  pen.beginPath();
  for (let i = 0; i < 32; i++) {
    pen.moveTo(0, 0);
    pen.lineTo(88 * Math.cos((i * Math.PI) / 16), 88 * Math.sin((i * Math.PI) / 16));
  }
  pen.stroke();
  for (const [radius, wide] of [
    [88, 2.4],
    [82, 1.4],
  ] as const) {
    pen.lineWidth = wide;
    pen.beginPath();
    pen.arc(0, 0, radius, 0, 2 * Math.PI);
    pen.stroke();
  }
  for (let i = 0; i < 28; i++) {
    const angle = (i * Math.PI) / 14;
    pen.fillStyle = i % 2 ? '#ffe4f0' : '#ff74a4';
    pen.beginPath();
    pen.ellipse(94 * Math.cos(angle), 94 * Math.sin(angle), 4.4, 3.2, 0, 0, 2 * Math.PI);
    pen.fill();
  }
  pen.fillStyle = '#ffe4f0';
  fillDisc(pen, 0, 0, 5);
}

function shard(mason: Mason): void {
  mason.outline('M-30 0L-3 218L0 206L4 226L32 0z', [-30, 32], 0x9cacc8, 1);
  mason.pen.strokeStyle = 'rgba(60,60,90,0.35)';
  mason.pen.lineWidth = 1;
  mason.pen.beginPath();
  for (let h = 8; h < 190; h += 7) {
    mason.pen.moveTo(-30 + 0.124 * h, h);
    mason.pen.lineTo(32 - 0.124 * h, h);
  }
  mason.pen.stroke();
}

function gherkin(mason: Mason): void {
  mason.outline('M-15 0C-25 40 -20 84 0 104C20 84 25 40 15 0z', [-22, 22], 0x7c8cac, 1);
}

function cathedral(mason: Mason): void {
  const stone = 0xd0b8a8;
  mason.wall(0, 52, [0, 34], stone);
  mason.drum(0, 22, [34, 56], stone);
  mason.windows([-22, 22], [36, 54], [9, 1], 'rgba(70,50,80,0.5)');
  mason.dome(0, 20, [56, 84], 0x8c90a8);
  mason.wall(0, 3.5, [82, 94], stone);
  mason.cone(0, 3, [94, 104], 0xd8b070);
  for (const x of [-46, 46]) {
    mason.wall(x, 7, [30, 54], stone);
    mason.cone(x, 7, [54, 70], stone);
  }
}

globalThis.paintings = paintPlace('london', {
  sky: [0x0a1450, 0x183c98, 0x4c60c8, 0xe878a0],
  haze: 0.6,
  crowd: { shade: 0x1c2450, rim: 'rgba(255,214,170,0.6)' },
  boards: {
    colour: 0x173a28,
    trim: '#b08a3a',
    motif: (p) => {
      p.lineWidth = 7;
      p.stroke(
        new Path2D(
          'M-70 0C-60 -70 -10 -60 0 0S60 70 70 0M-34 -14a14 14 0 1 0 14 -14M34 14a14 14 0 1 0 -14 14',
        ),
      );
    },
  },
  floor: 0x4c4450,
  quality: 0.75,
  city,
});
