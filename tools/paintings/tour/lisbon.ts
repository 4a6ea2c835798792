/** Lisbon by day: the red bridge over the wide river, the little fort in the water, a yellow tram on its hill. */
import { fillDisc } from '#paint/canvas';
import { fade, fill, glow } from '../scenery';
import { cloud, paintPlace, type Scene } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { gulls } from './overhead';
import { places } from './places';

const { barrier: line } = places.lisbon;
const water = line - 54;

function city({ pen, random }: Scene): void {
  glow(pen, 130, 250, 460, 0xfff0c8, 0.3);
  const sun: Daylight = { from: -1, rim: 'rgba(255,250,230,0.7)' };

  for (const [x, up, wide] of [
    [900, 350, 420],
    [520, 430, 320],
    [1190, 236, 300],
  ] as const)
    cloud(pen, random, [x, line - up], wide, [0xc8d8e0, 0x84b0cc], 0.9);
  raise(pen, { from: -1, rim: 'rgba(255,255,255,0.2)', air: 'rgba(150,185,205,0.45)' }, (mason) => {
    mason.outline(
      `M560 ${water}C760 ${water - 30} 900 ${water - 14} 1060 ${water - 30}S1330 ${water - 74} 1420 ${water - 70}L1560 ${water - 60}V${water + 4}H560z`,
      [560, 1560],
      0x5c8068,
    );
    mason.at(1404, water - 66, 1, () => openArms(mason));
  });
  raise(pen, { ...sun, air: 'rgba(150,185,205,0.5)' }, (mason) => {
    mason.outline(`M440 ${water + 3}Q690 ${water - 60} 890 ${water + 3}z`, [440, 890], 0x6c8c60);
    const bank = (x: number) => water + 2 - 18 * Math.sin(((x - 500) / 380) * Math.PI);
    houses(mason, random, {
      ...pastel,
      pane: 'rgba(70,80,100,0.25)',
      lit: 0,
      from: 500,
      to: 880,
      foot: bank,
      tall: 19,
    });
  });
  fill(pen, fade(pen, water, line, '#5f9cb4', '#2c6c90'), water, line);
  for (let i = 0; i < 60; i++) {
    pen.fillStyle = `rgba(190,225,235,${0.1 + 0.25 * random()})`;
    pen.fillRect(random() * 1536, water + 3 + 50 * random(), 14 + 40 * random(), 1.6);
  }
  raise(pen, sun, (mason) => redBridge(mason));
  raise(pen, sun, (mason) => {
    const slope = (x: number) => line - 160 * Math.max(0, 1 - ((x - 176) / 236) ** 2) ** 0.8;
    mason.outline(
      `M-20 ${line}V410C60 384 130 372 190 374C290 380 330 480 400 ${line}z`,
      [-20, 380],
      0x6c8458,
    );
    mason.at(186, slope(186) - 6, 1, () => castle(mason));
    const terrace = (down: number, from: number, to: number) =>
      houses(mason, random, { ...pastel, from, to, foot: (x) => Math.min(line, slope(x) + down), tall: 31 });
    terrace(16, -30, 322);
    terrace(50, -20, 290);
    mason.outline('M-20 402Q180 396 250 432T420 500V520Q330 480 250 452T-20 420z', [60, 420], 0xb0a498);
    mason.at(292, 462, 0.92, () => tram(mason));
    terrace(84, -35, 300);
    terrace(112, -28, 372);
  });
  raise(pen, sun, (mason) => mason.at(420, line - 28, 1, () => riverFort(mason)));
  gulls(pen, 'rgba(255,255,255,0.85)', [
    [640, line - 300, 14],
    [700, line - 330, 10],
    [560, line - 250, 11],
    [1010, line - 280, 15],
  ]);
}

const pastel = {
  walls: [0xf0e4d0, 0xe8c890, 0xe4b0a0, 0xf4ece0, 0xa8c4cc, 0xe8d8a8],
  roofs: [0xc4562e, 0xb84c2a, 0xcc6438],
  pane: 'rgba(70,80,100,0.6)',
  lamp: 'rgba(70,110,90,0.7)',
  lit: 0.2,
};

/** The deck hangs from two lattice towers; it runs out of the picture on the right. */
function redBridge(mason: Mason): void {
  const { pen } = mason;
  const red = 0xc43c28;
  const [left, right, top, deck] = [1108, 1346, line - 148, line - 84];
  const cable = (x: number) => {
    if (x < left) return top + (deck - top) * Math.min(1, ((left - x) / 165) ** 0.9);
    const t = (x - left) / (right - left);
    return t < 1 ? deck - 5 - (deck - 5 - top) * (2 * t - 1) ** 2 : top + (deck - top) * ((x - right) / 165);
  };
  pen.strokeStyle = '#a83424';
  pen.lineWidth = 1;
  pen.beginPath();
  for (let x = 950; x < 1510; x += 9) {
    pen.moveTo(x, cable(x));
    pen.lineTo(x, deck);
  }
  pen.stroke();
  pen.lineWidth = 3.2;
  pen.beginPath();
  for (let x = 942; x < 1512; x += 4) pen.lineTo(x, cable(x));
  pen.stroke();
  for (const x of [left, right])
    mason.at(x, water + 12, 1, () => {
      mason.wall(0, 17, [-4, 12], 0xd8d0c0);
      const tall = water + 12 - top;
      pen.strokeStyle = '#b43624';
      pen.lineWidth = 2.6;
      pen.beginPath();
      for (let h = 14; h < tall - 12; h += 21) {
        pen.moveTo(-11, h);
        pen.lineTo(11, h + 21);
        pen.moveTo(11, h);
        pen.lineTo(-11, h + 21);
      }
      pen.stroke();
      for (const side of [-1, 1]) mason.taper(side * 11.5, 3.6, 2.8, [8, tall + 2], red, 1);
      for (const h of [56, tall - 3]) mason.wall(0, 13, [h, h + 5], red);
    });
  pen.fillStyle = '#c8442e';
  pen.fillRect(800, deck, 760, 3);
  pen.fillStyle = '#962c20';
  pen.fillRect(800, deck + 8, 760, 2.5);
  pen.strokeStyle = '#ac3826';
  pen.lineWidth = 1.4;
  pen.beginPath();
  for (let x = 800; x < 1560; x += 8) pen.lineTo(x, deck + (x % 16 === 0 ? 2 : 9));
  pen.stroke();
  for (const x of [826, 880, 934]) mason.taper(x, 4, 3, [deck + 10, water + 6], 0xd0c8b8);
}

function riverFort(mason: Mason): void {
  const { pen } = mason;
  const stone = 0xe6d6b4;
  const dark = 'rgba(80,70,80,0.75)';
  const turret = (x: number, foot: number, half: number) => {
    mason.taper(x, half * 0.3, half, [foot - half * 1.3, foot], stone, 1);
    mason.drum(x, half, [foot, foot + half * 2.2], stone);
    mason.windows([x - half, x + half], [foot + half * 0.4, foot + half * 2], [1, 1], dark);
    mason.dome(x, half * 1.15, [foot + half * 2.2, foot + half * 4], stone, 1.1);
  };
  const merlons = (from: number, to: number, h: number) => {
    for (let x = from; x < to - 2; x += 7.4) mason.taper(x + 2.6, 2.6, 2.6, [h, h + 5], 0xf0e2c4);
  };
  // the low bastion, then the tower at its end
  mason.outline('M-20 0L-16 36H78L86 0z', [-20, 86], stone);
  merlons(-14, 80, 36);
  mason.windows([2, 76], [8, 26], [5, 1], dark, 1);
  turret(80, 33, 5);
  turret(32, 36, 4.4);
  mason.wall(-14, 25, [0, 84], stone);
  mason.wall(-14, 27, [50, 53], 0xf4e8cc);
  merlons(-40, 12, 84);
  mason.wall(-14, 17, [84, 104], stone);
  merlons(-31, 4, 104);
  for (const x of [-38, 10]) turret(x, 80, 4.6);
  for (const x of [-30, 2]) turret(x, 101, 3);
  // the loggia of seven arches
  mason.wall(-14, 19, [55, 58], 0xf4e8cc);
  mason.windows([-32, 4], [58, 72], [7, 1], dark, 1);
  mason.windows([-30, 2], [30, 46], [3, 1], dark, 1);
  mason.windows([-26, -2], [88, 100], [3, 1], dark, 1);
  pen.fillStyle = '#c8342c';
  pen.fillRect(-14, 118, 13, 8);
  mason.wall(-14, 0.8, [104, 127], 0x887868);
}

function castle(mason: Mason): void {
  const stone = 0xc8b088;
  mason.wall(0, 64, [-10, 22], stone);
  for (const [x, half, tall] of [
    [-60, 10, 36],
    [-22, 12, 44],
    [20, 9, 34],
    [58, 11, 38],
  ] as const) {
    mason.wall(x, half, [-10, tall], stone);
    for (let i = -half; i < half; i += 6) mason.wall(x + i + 2, 2, [tall, tall + 4], stone);
  }
}

function tram(mason: Mason): void {
  const { pen } = mason;
  pen.rotate(-0.4);
  mason.wall(0, 33, [0, 15], 0xf4b81c);
  mason.wall(0, 33, [15, 29], 0xf8f0dc);
  mason.windows([-33, 33], [15, 29], [6, 1], 'rgba(50,60,80,0.85)');
  mason.taper(0, 35, 30, [29, 34], 0xd8d0c0);
  mason.wall(0, 33, [6, 8], 0xb83820);
  pen.strokeStyle = '#4a4a50';
  pen.lineWidth = 1.6;
  pen.beginPath();
  pen.moveTo(0, 34);
  pen.lineTo(14, 52);
  pen.stroke();
}

/** A figure with open arms on a tall gate. */
function openArms(mason: Mason): void {
  const stone = 0xe0dccc;
  for (const x of [-8, 8]) mason.taper(x, 4, 3, [0, 60], stone);
  mason.wall(0, 12, [56, 64], stone);
  mason.taper(0, 5, 4, [64, 86], stone);
  mason.wall(0, 17, [80, 84], stone);
  mason.dome(0, 2.8, [86, 93], stone, 1.2);
}

globalThis.paintings = paintPlace('lisbon', {
  sky: [0x1f62a4, 0x4488c0, 0x84b4cc, 0xd0ccb4],
  crowd: { shade: 0x2c4c70, rim: 'rgba(255,250,230,0.65)' },
  boards: {
    colour: 0x1e3a78,
    trim: '#7188b4',
    motif: (p) => {
      for (let corner = 0; corner < 4; corner++) {
        p.rotate(Math.PI / 2);
        p.beginPath();
        p.ellipse(27, 27, 30, 12, Math.PI / 4, 0, 2 * Math.PI);
        p.fill();
      }
      fillDisc(p, 0, 0, 9);
    },
  },
  floor: 0xa09c94,
  city,
});
