/** Zagreb at dusk: the two spires of the cathedral, the church with coats of arms on its roof, a blue tram. */
import { fillDisc } from '#paint/canvas';
import { black, cssColour, darken } from '#paint/colours';
import { glow } from '../scenery';
import { cloud, mist, paintPlace, ridge, type Scene, stroke } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';

const dusk: Daylight = { from: -1, rim: 'rgba(255,228,190,0.65)' };

function city({ pen, random, line }: Scene): void {
  glow(pen, 240, line - 60, 460, 0xffb050, 0.7);
  cloud(pen, random, [560, line - 330], 420, [0xf09c90, 0x7c4c84], 0.9);
  cloud(pen, random, [1010, line - 400], 340, [0xc07890, 0x604480], 0.9);
  raise(pen, { ...dusk, rim: 'rgba(255,210,190,0.25)', air: 'rgba(180,110,130,0.35)' }, (mason) => {
    mason.pen.fillStyle = mason.shaded(0, 1536, 0x4c54a8, 0.6);
    ridge(mason.pen, 77, line, line - 150, 74, 520);
  });
  mist(pen, line - 130, line, 0xff8c80, 0.4);
  raise(pen, { ...dusk, air: 'rgba(176,100,110,0.4)' }, (mason) =>
    houses(mason, random, { ...redRoofs, from: -20, to: 1560, foot: line - 40, tall: 30 }),
  );
  raise(pen, dusk, (mason) => {
    mason.at(158, line - 30, 1.3, () => cannonTower(mason));
    houses(mason, random, { ...redRoofs, from: -20, to: 310, foot: line - 18, tall: 34 });
    houses(mason, random, { ...redRoofs, from: 440, to: 1010, foot: line - 14, tall: 32 });
    houses(mason, random, { ...redRoofs, from: 1214, to: 1560, foot: line - 40, tall: 46 });
    mason.at(372, line - 24, 1.12, () => cathedral(mason));
    mason.at(1128, line - 24, 1.12, () => shieldedChurch(mason));
    mason.at(1370, line - 34, 1.2, () => tram(mason));
  });
}

const redRoofs = {
  walls: [0xe8c498, 0xe0b488, 0xd8a890, 0xf0d4a8, 0xc8b098],
  roofs: [0xe05034, 0xe8603c, 0xc8442c],
  pane: 'rgba(84,56,70,0.6)',
  lamp: 'rgba(255,236,170,0.7)',
  lit: 0.25,
};

function cathedral(mason: Mason): void {
  const { pen } = mason;
  const stone = 0xffe8c0;
  const dark = 'rgba(100,72,84,0.62)';
  mason.wall(0, 18, [0, 52], 0xd8c0a0);
  mason.taper(0, 18, 0, [52, 74], 0xe4cca8);
  pen.fillStyle = dark;
  fillDisc(pen, 0, 46, 6.5);
  mason.windows([-9, 9], [0, 24], [1, 1], dark, 1);
  for (const x of [-27, 27]) {
    mason.wall(x, 14, [0, 62], stone);
    for (const h of [20, 41, 61]) mason.wall(x, 15.5, [h, h + 2], 0xfff0d4);
    for (const h of [3, 24, 44]) mason.windows([x - 10, x + 10], [h, h + 15], [2, 1], dark, 1);
    for (const side of [-13, 13]) {
      mason.wall(x + side, 1.9, [0, 67], stone);
      mason.cone(x + side, 2.4, [67, 79], stone);
    }
    // the spire is set with crockets and has little gables at its foot
    mason.taper(x, 11.5, 0.7, [62, 122], stone, 1);
    mason.taper(x, 6, 0, [62, 78], 0xfff0d4);
    mason.windows([x - 4, x + 4], [62, 71], [1, 1], dark, 1);
    pen.fillStyle = cssColour(0xdcc4a0);
    for (let h = 68; h < 116; h += 6) {
      const half = 11.5 * (1 - (h - 62) / 60) + 0.7;
      for (const side of [-half, half]) fillDisc(pen, x + side, h, 1.5);
    }
    for (const h of [84, 98])
      stroke(pen, 1, [x - 11.5 * (1 - (h - 62) / 60), h], [x + 11.5 * (1 - (h - 62) / 60), h]);
    mason.wall(x, 0.6, [120, 128], 0xd8b060);
  }
}

/** The whole slope of the roof is a picture of glazed tiles: chequers, and two coats of arms. */
function shieldedChurch(mason: Mason): void {
  const { pen } = mason;
  const wall = 0xf4e6cc;
  const dark = 'rgba(100,72,84,0.62)';
  mason.wall(-64, 13, [0, 82], wall);
  mason.windows([-72, -56], [56, 76], [2, 1], dark, 1);
  mason.wall(-64, 15, [81, 84], 0xfff6e4);
  mason.dome(-64, 14, [84, 98], 0x9c4434, 1.15);
  mason.wall(-64, 5, [96, 106], wall);
  mason.cone(-64, 7, [106, 122], 0x9c4434);

  mason.wall(14, 66, [0, 34], wall);
  for (const x of [-34, -2, 30, 62]) mason.windows([x - 8, x + 8], [4, 29], [1, 1], dark, 1);
  for (const x of [-50, -18, 14, 46, 78]) mason.wall(x, 2.6, [0, 34], 0xe0ccac);
  const roof = new Path2D('M-56 33H84L72 98H-44z');
  pen.save();
  pen.clip(roof);
  const tile = 7;
  for (let row = 0; row * tile < 66; row++)
    for (let column = -9; column < 13; column++) {
      const zigzag = (row + Math.abs(column % 4)) % 4;
      pen.fillStyle = ['#f0e8dc', '#c43038', '#f0e8dc', '#3c5ca0'][zigzag];
      pen.fillRect(column * tile, 33 + row * tile, tile + 0.3, tile + 0.3);
    }
  shield(mason, -14, 47, () => {
    for (let row = 0; row < 6; row++)
      for (let column = 0; column < 5; column++) {
        pen.fillStyle = (row + column) % 2 ? '#f8f4ec' : '#d42030';
        pen.fillRect(-20 + column * 8, -6 + row * 8, 8.2, 8.2);
      }
  });
  shield(mason, 42, 47, () => {
    pen.fillStyle = '#d42030';
    pen.fillRect(-20, -10, 40, 52);
    pen.fillStyle = '#f8f4ec';
    pen.fill(new Path2D('M-13 10H13V24H9V20H4V32H-4V20H-9V24H-13z'));
    pen.fillStyle = '#d42030';
    pen.fillRect(-3, 10, 6, 7);
  });
  pen.fillStyle = mason.shaded(-56, 84, 0x402030, 1);
  pen.globalAlpha = 0.14;
  pen.fill(roof);
  pen.restore();
  mason.wall(14, 59, [97, 100], 0x8c4438);
}

function shield(mason: Mason, x: number, foot: number, arms: () => void): void {
  const { pen } = mason;
  const edge = new Path2D('M-20 40V12C-20 0 -8 -6 0 -9C8 -6 20 0 20 12V40z');
  pen.save();
  pen.translate(x, foot);
  pen.lineWidth = 5;
  pen.strokeStyle = '#2c3c78';
  pen.stroke(edge);
  pen.clip(edge);
  arms();
  pen.restore();
}

/** A square white tower; at noon a cannon fires from its window. */
function cannonTower(mason: Mason): void {
  const wall = 0xfaecd4;
  mason.wall(0, 19, [0, 104], wall);
  mason.windows([-14, 14], [78, 98], [3, 1], 'rgba(90,60,70,0.65)', 1);
  mason.windows([-9, 9], [52, 72], [2, 1], 'rgba(90,60,70,0.65)', 1);
  mason.taper(0, 23, 7, [104, 126], 0xa84830);
  mason.wall(0, 6, [126, 138], wall);
  mason.windows([-5, 5], [127, 137], [2, 1], 'rgba(90,60,70,0.65)', 1);
  mason.cone(0, 8.5, [138, 155], 0xa84830);
}

function tram(mason: Mason): void {
  const blue = 0x1c68c0;
  mason.wall(0, 84, [-4, 5], 0x283048);
  for (const x of [-60, 0, 60]) {
    mason.wall(x, 28.5, [4, 38], blue);
    mason.windows([x - 28, x + 28], [18, 36], [4, 1], 'rgba(255,236,190,0.85)');
    mason.wall(x, 28.5, [13, 15], 0xf0f0f0);
    mason.wall(x, 26, [38, 42], darken(blue, 0.5));
  }
  for (const x of [-30, 30]) mason.wall(x, 2, [5, 38], 0x283048);
  mason.pen.strokeStyle = black(0.6);
  stroke(mason.pen, 2, [-8, 42], [6, 54], [-2, 66]);
  mason.wall(-100, 1.6, [-4, 70], 0x283048);
  stroke(mason.pen, 1.2, [-100, 66], [240, 66]);
}

globalThis.paintings = paintPlace('zagreb', {
  sky: [0x1c3084, 0x6c48a4, 0xf0787c, 0xffb878],
  crowd: { shade: 0x3c2440, rim: 'rgba(255,220,176,0.6)' },
  boards: {
    colour: 0x2a1216,
    trim: '#b0202a',
    motif: (p) => {
      for (let row = 0; row < 4; row++)
        for (let column = 0; column < 6; column++) {
          p.fillStyle = (row + column) % 2 ? '#b8b2a8' : '#b0202a';
          p.fillRect(-72 + column * 24, -48 + row * 24, 24, 24);
        }
    },
  },
  floor: 0x5c3a42,
  city,
});
