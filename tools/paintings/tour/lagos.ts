/** Night over the lagoon: the lit fan of the bridge, the theatre with its saddle of a roof, yellow buses. */
import { fillDisc } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import { fade, glow, stars } from '../scenery';
import {
  blocks,
  cableFan,
  darkHair,
  floodlight,
  type Light,
  mist,
  paintPlace,
  palm,
  polygon,
  reflection,
  resized,
  type Scene,
  solid,
  stroke,
} from './kit';

const lamps = { colours: [0xffd08a, 0xffe6ba, 0x8fe0c0], strength: 0.6 };

/** A slender gate of concrete, cables on both sides, all in violet light. */
function cableBridge({ pen, line }: Scene, x: number): void {
  const [top, deck] = [line - 148, line - 56];
  const reach = 196;
  pen.strokeStyle = 'rgba(214,150,255,0.75)';
  pen.lineWidth = 1.1;
  for (const side of [-1, 1]) cableFan(pen, [x, top + 10], deck, [x + side * 24, x + side * reach], 14, 44);
  solid(
    pen,
    [x - 300, x + 300],
    { lit: 0xb8a0d8, shade: 0x54468c, rim: 'rgba(255,230,255,0.8)', from: -1, halo: 0.3 },
    (p) => {
      p.fillRect(-20, deck, 760, 7);
      for (const px of [80, 170, 260, 600, 690]) p.fillRect(px, deck, 9, 60);
    },
  );
  solid(
    pen,
    [x - 12, x + 14],
    { lit: 0xf6e2ff, shade: 0x8a54c0, rim: 'rgba(255,255,255,1)', from: -1, halo: 0.6 },
    (p) => {
      // Two legs that meet above the road
      polygon(
        p,
        [x - 15, line],
        [x - 12, deck],
        [x - 4, line - 112],
        [x - 3.2, top],
        [x + 3.2, top],
        [x + 4, line - 112],
        [x + 12, deck],
        [x + 15, line],
      );
      p.globalCompositeOperation = 'destination-out';
      polygon(p, [x - 7, deck - 2], [x, line - 104], [x + 7, deck - 2]);
      p.globalCompositeOperation = 'source-over';
    },
    (p) => floodlight(p, top, deck, 0xb04cff, 0.35),
  );
}

/** Its two ends rise, its middle dips; ribs of concrete carry it outward from the foot. */
function theatre({ pen, line }: Scene, x: number): void {
  const roof = (t: number) => line - 72 - 46 * (2 * t - 1) ** 2 - 8 * (1 - t); // from the left end to the right
  const [left, right] = [x - 102, x + 98];
  const at = (t: number) => left + (right - left) * t;
  const points = Array.from({ length: 31 }, (_, i) => i / 30);
  solid(
    pen,
    [x - 100, x + 100],
    { lit: 0xeaf2da, shade: 0x5c8a84, rim: 'rgba(255,255,240,0.95)', from: -1, halo: 0.4 },
    (p) => {
      p.beginPath();
      for (const t of points) p.lineTo(at(t), roof(t));
      p.bezierCurveTo(right - 2, line - 74, right - 26, line - 52, right - 34, line - 34);
      p.lineTo(left + 34, line - 34);
      p.bezierCurveTo(left + 26, line - 52, left + 4, line - 76, left, roof(0));
      p.fill();
      p.fillRect(left + 10, line - 38, right - left - 20, 40);
    },
    (p) => {
      // The roof's broad edge, then windows between the ribs
      p.fillStyle = 'rgba(20,60,62,0.66)';
      p.beginPath();
      for (const t of points) p.lineTo(at(t), roof(t) + 15);
      p.lineTo(right, line - 39);
      p.lineTo(left, line - 39);
      p.fill();
      for (let i = 1; i < 24; i++) {
        const t = i / 24;
        const foot = left + 36 + (right - left - 72) * t;
        p.strokeStyle = i % 2 ? '#ffd894' : 'rgba(160,255,200,0.75)';
        stroke(p, 1.4, [at(t) + (i < 12 ? 3 : -3), roof(t) + 19], [foot + 2, line - 42]);
        p.strokeStyle = 'rgba(240,244,224,0.95)';
        stroke(p, 2.2, [at(t), roof(t) + 8], [foot, line - 38]);
      }
      p.fillStyle = 'rgba(30,70,70,0.55)';
      for (let px = left + 14; px < right - 12; px += 9) p.fillRect(px, line - 33, 5, 34);
    },
  );
}

/** Yellow, dented, two black stripes along the side, never quite full. */
function bus({ pen }: Scene, x: number, foot: number, size: number, facing: -1 | 1): void {
  pen.save();
  pen.translate(x, foot);
  pen.scale(size * facing, size);
  pen.fillStyle = fade(pen, -31, 0, '#ffc436', '#b8701c');
  pen.beginPath();
  pen.moveTo(-35, -3);
  pen.lineTo(-35, -27);
  pen.quadraticCurveTo(-35, -32, -30, -32);
  pen.lineTo(20, -32);
  pen.quadraticCurveTo(26, -31, 30, -18);
  pen.quadraticCurveTo(36, -17, 37, -11);
  pen.lineTo(37, -3);
  pen.fill();
  pen.fillStyle = '#2a2438';
  pen.fillRect(-35, -16, 71, 2);
  pen.fillRect(-35, -12, 72, 2);
  pen.fillStyle = '#2c4060';
  for (const px of [-31, -18, -5]) pen.fillRect(px, -28, 11, 9.5);
  polygon(pen, [9, -28], [20, -28], [25.5, -18.5], [9, -18.5]);
  pen.fillStyle = '#e4b488';
  for (const px of [-27, -12, 13]) fillDisc(pen, px + 2, -22, 2.3);
  pen.fillStyle = '#fff2c4';
  pen.fillRect(34, -12, 4, 5);
  for (const wheel of [-21, 22]) {
    pen.fillStyle = '#171424';
    fillDisc(pen, wheel, -3, 6.5);
    pen.fillStyle = '#8c8494';
    fillDisc(pen, wheel, -3, 2.6);
  }
  pen.restore();
}

/** A road on stilts, high above the water. */
function flyover(scene: Scene, from: number, to: number, facing: -1 | 1): void {
  const { pen, line } = scene;
  const deck = line - 124;
  for (const share of [0.18, 0.5, 0.8]) bus(scene, from + (to - from) * share, deck - 2, 1, facing);
  solid(
    pen,
    [from, to],
    { lit: 0x8c88ac, shade: 0x2a2c54, rim: 'rgba(255,226,170,0.85)', from: facing },
    (p) => {
      p.fillRect(from, deck - 5, to - from, 17);
      for (let x = from + 52; x < to; x += 112) {
        polygon(
          p,
          [x - 26, deck + 10],
          [x + 26, deck + 10],
          [x + 9, deck + 26],
          [x + 9, line],
          [x - 9, line],
          [x - 9, deck + 26],
        );
      }
    },
    (p) => {
      p.fillStyle = 'rgba(20,20,50,0.35)';
      p.fillRect(from, deck + 1, to - from, 2);
    },
  );
}

function canoe({ pen }: Scene, x: number, y: number, size: number): void {
  pen.fillStyle = pen.strokeStyle = '#141838';
  pen.beginPath();
  pen.moveTo(x - 40 * size, y - 8 * size);
  pen.quadraticCurveTo(x, y + 5 * size, x + 42 * size, y - 9 * size);
  pen.quadraticCurveTo(x, y + 13 * size, x - 40 * size, y - 8 * size);
  pen.fill();
  polygon(
    pen,
    [x - 14 * size, y],
    [x - 11 * size, y - 22 * size],
    [x - 4 * size, y - 22 * size],
    [x - 3 * size, y],
  );
  fillDisc(pen, x - 7.5 * size, y - 27 * size, 4 * size);
  stroke(pen, 1.8 * size, [x - 22 * size, y + 8 * size], [x + 8 * size, y - 40 * size]);
  polygon(
    pen,
    [x + 16 * size, y],
    [x + 18 * size, y - 13 * size],
    [x + 25 * size, y - 13 * size],
    [x + 27 * size, y],
  );
  fillDisc(pen, x + 21.5 * size, y - 17 * size, 3.8 * size);
}

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  const water = line - 62;
  stars(pen, random, 120, 200);
  glow(pen, 390, line - 80, 360, 0xb04cff, 0.5);
  glow(pen, 1130, line - 70, 400, 0x2cd0a0, 0.5);
  glow(pen, 790, line - 40, 380, 0xf850a0, 0.45);
  const far: Light = { lit: 0x3c74a8, shade: 0x203c74, rim: 'rgba(190,240,230,0.3)', from: -1 };
  const panes = { ...lamps, share: 0.34, strength: 0.4 };
  blocks(pen, random, {
    from: -20,
    to: 1560,
    foot: water,
    tall: [14, 50],
    wide: [20, 44],
    light: far,
    panes,
  });
  const island: Light = { lit: 0x5c8cac, shade: 0x28486c, rim: 'rgba(255,220,170,0.5)', from: 1 };
  for (const [from, to, tall] of [
    [630, 730, 62],
    [730, 850, 96],
    [850, 950, 56],
  ] as const)
    blocks(pen, random, {
      from,
      to,
      foot: water,
      tall: [0.6 * tall, tall],
      wide: [20, 34],
      light: island,
      panes,
    });
  mist(pen, line - 130, water, 0x8c4cc0, 0.35);
  reflection(pen, water, line, 'rgba(10,32,58,0.5)');
  resized(pen, [392, line], 1.1, () => cableBridge(scene, 392));
  canoe(scene, 800, line - 34, 1.15);
  canoe(scene, 936, line - 46, 0.7);
  resized(pen, [1120, line], 1.14, () => theatre(scene, 1120));
  pen.fillStyle = pen.strokeStyle = '#10283c';
  palm(pen, 984, line, 88, -0.06);
  flyover(scene, -30, 316, 1);
  flyover(scene, 1262, 1570, -1);
  // Houses where the road goes on, out of sight
  const near: Light = { lit: 0x4c6c8c, shade: 0x14243e, rim: 'rgba(255,226,170,0.5)', from: 1 };
  const rooms = { ...lamps, share: 0.5, step: [9, 12], size: [5, 6.5] } as const;
  blocks(pen, random, {
    from: 284,
    to: 346,
    foot: line,
    tall: [136, 172],
    wide: [28, 36],
    light: near,
    panes: rooms,
  });
  blocks(pen, random, {
    from: 1226,
    to: 1284,
    foot: line,
    tall: [136, 172],
    wide: [28, 36],
    light: { ...near, from: -1 },
    panes: rooms,
  });
}

globalThis.paintings = paintPlace('lagos', {
  sky: [0x04103c, 0x0c3c7c, 0x0c8c9c, 0x58d8b0],
  crowd: {
    shade: 0x142a3c,
    rim: 'rgba(255,220,160,0.65)',
    skins: [0x4a2e20, 0x5c3a28, 0x6b4630, 0x7c5038],
    hairs: darkHair,
  },
  boards: {
    colour: 0x16422a,
    trim: '#d8782a',
    motif: (p) => {
      for (const x of [-56, 0, 56]) {
        const turned = x === 0 ? [0x2a3a8a, 0xe8dcc0, 0xd8782a] : [0xd8782a, 0x2a3a8a, 0xe8dcc0];
        for (const [i, colour] of turned.entries()) {
          p.fillStyle = cssColour(colour);
          fillDisc(p, x, 0, 25 - 8 * i);
        }
      }
      p.fillStyle = cssFaded(0xe8dcc0, 0.9);
      for (const x of [-28, 28]) for (const y of [-30, 30]) fillDisc(p, x, y, 4);
    },
  },
  floor: 0x3c4a50,
  quality: 0.75,
  city,
});
