/** London at dusk: the clock tower above the river, the bridge that opens, the great wheel. */
import { fillDisc } from '#paint/canvas';
import { fade, fill, glow } from '../scenery';
import { cloud, paintPlace, type Scene } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';

function city({ pen, random, line }: Scene): void {
  glow(pen, 720, 500, 420, 0xffb878, 0.4);
  const dusk: Daylight = { from: 1, rim: 'rgba(255,220,180,0.55)' };

  cloud(pen, random, [640, line - 340], 520, [0xb88c98, 0x54587c], 0.9);
  cloud(pen, random, [1050, line - 420], 420, [0x848098, 0x3c4468], 0.9);
  raise(pen, { from: 1, rim: 'rgba(255,220,190,0.3)', air: 'rgba(150,116,140,0.5)' }, (mason) => {
    mason.at(1322, line - 20, 1, () => shard(mason));
    mason.at(700, line - 30, 1, () => cathedral(mason));
    mason.at(886, line - 24, 1, () => gherkin(mason));
    houses(mason, random, { ...brick, from: 480, to: 1560, foot: line - 22, tall: 34 });
  });
  raise(pen, { from: 1, rim: 'rgba(255,230,210,0.6)' }, (mason) =>
    mason.at(204, line - 128, 1, () => wheel(mason)),
  );
  fill(pen, fade(pen, line - 52, line, '#8c7488', '#3c4868'), line - 44, line);
  raise(pen, dusk, (mason) => {
    mason.at(560, line - 34, 1, () => busOnBridge(mason));
    mason.at(428, line - 12, 1, () => parliament(mason));
    mason.at(1116, line - 40, 1, () => towerBridge(mason));
  });
}

const brick = {
  walls: [0x6c5468, 0x745c6c, 0x604c64],
  roofs: [0x4c4460, 0x544c68],
  pane: 'rgba(40,34,60,0.5)',
  lamp: 'rgba(255,200,130,0.55)',
  lit: 0.3,
};

const gold = 0xd8a860;

/** The clock tower stands at the origin, the palace runs off to the left. */
function parliament(mason: Mason): void {
  const { pen } = mason;
  const dark = 'rgba(60,36,44,0.55)';
  const lamp = 'rgba(255,214,130,0.75)';
  const pinnacle = (x: number, foot: number, tall: number) => {
    mason.wall(x, 1.7, [foot - 6, foot + tall * 0.4], gold);
    mason.cone(x, 2, [foot + tall * 0.4, foot + tall], gold);
  };
  const front = 0xc09058;
  mason.wall(-92, 84, [0, 60], front);
  mason.taper(-92, 82, 76, [60, 72], 0x5c5468);
  for (let x = -172; x < -12; x += 13.2) {
    mason.wall(x, 1.4, [0, 62], gold);
    pinnacle(x, 60, 13);
  }
  for (let x = -172; x < -20; x += 13.2)
    mason.windows([x + 1, x + 12], [26, 58], [2, 2], curtainsOpen(x) ? lamp : dark, 1);
  // the slim tower in the middle and the square one at the far end
  mason.wall(-88, 8, [66, 82], gold);
  mason.cone(-88, 8.5, [82, 116], 0xb08c60);
  mason.wall(-168, 19, [0, 116], 0xc8985c);
  mason.windows([-184, -152], [70, 108], [3, 1], dark, 1);
  mason.windows([-184, -152], [40, 66], [3, 1], dark, 1);
  for (const x of [-186, -150]) {
    mason.wall(x, 3.4, [0, 122], gold);
    mason.cone(x, 4, [122, 136], gold);
  }
  mason.wall(-168, 0.9, [116, 152], 0x887868);
  pen.fillStyle = '#b03440';
  pen.fillRect(-168, 142, 17, 10);

  mason.wall(0, 12, [0, 84], 0xd0a05c);
  for (const x of [-11.4, -4, 4, 11.4]) mason.wall(x, 1, [0, 84], 0xe8c07c);
  mason.windows([-10.5, 10.5], [10, 82], [3, 4], dark);
  mason.wall(0, 14, [82, 110], 0xdcae68);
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
  mason.wall(-46, 21, [23, 49], 0xc42830);
  for (const h of [27, 38]) mason.windows([-66, -26], [h, h + 9], [6, 1], 'rgba(255,232,190,0.7)');
  pen.fillStyle = '#2c2430';
  for (const x of [-59, -33]) fillDisc(pen, x, 23, 3.6);
}

function towerBridge(mason: Mason): void {
  const { pen } = mason;
  const stone = 0xc8b098;
  const steel = 0x4c94bc;
  const dark = 'rgba(70,50,70,0.6)';
  const [apart, deck] = [47, 20];
  for (const side of [-1, 1]) {
    // chains of the side spans
    pen.strokeStyle = '#5ca4c8';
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
    mason.cone(side * (apart + 107), 7, [44, 54], 0x5c6478);
  }
  for (const side of [-1, 1])
    mason.outline(`M${side * 105} -8V${deck}L${side * 190} 2V-8z`, [-190, 190], 0x786c80);
  mason.wall(0, 107, [deck - 5, deck], steel);
  pen.fillStyle = '#d8e4e8';
  pen.fillRect(-107, deck - 1, 214, 1.6);
  // the walkways high above the road
  for (const h of [66, 76]) mason.wall(0, apart, [h, h + 3], steel);
  pen.strokeStyle = '#7cbcd8';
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
    mason.taper(x, 14, 3.5, [84, 104], 0x5c6478);
    mason.taper(x, 5, 0, [82, 96], stone);
    mason.cone(x, 2.4, [103, 111], 0xd8b060);
    for (const corner of [-14, 14]) {
      mason.drum(x + corner, 3.6, [0, 88], 0xd4bca4);
      mason.cone(x + corner, 4.2, [88, 101], 0x5c6478);
    }
  }
}

function wheel(mason: Mason): void {
  const { pen } = mason;
  pen.strokeStyle = '#d8dce8';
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
    pen.fillStyle = i % 2 ? '#f0f4ff' : '#c8d4f0';
    pen.beginPath();
    pen.ellipse(94 * Math.cos(angle), 94 * Math.sin(angle), 4.4, 3.2, 0, 0, 2 * Math.PI);
    pen.fill();
  }
  pen.fillStyle = '#f0f4ff';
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
  sky: [0x26304e, 0x4e5478, 0x9c7488, 0xe0a078],
  haze: 0.8,
  crowd: { shade: 0x2a2840, rim: 'rgba(255,214,170,0.6)' },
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
  city,
});
