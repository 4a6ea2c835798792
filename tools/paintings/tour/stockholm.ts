/** Stockholm at night: the brick tower with its crowns, the iron spire on the knights' island, lights in the north. */
import { fillDisc } from '#paint/canvas';
import { black, cssFaded } from '#paint/colours';
import { blurred, glow, type Pen, stars } from '../scenery';
import { mist, paintPlace, type Scene, stroke } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { places } from './places';

const { barrier: line } = places.stockholm;
const quay = line - 30;
const night: Daylight = { from: -1, rim: 'rgba(255,230,180,0.55)' };

function city({ pen, random }: Scene): void {
  stars(pen, random, 110, 420);
  northernLights(pen);
  glow(pen, 425, quay - 30, 240, 0xff9c58, 0.3);
  glow(pen, 1340, quay - 50, 220, 0xc0d8ff, 0.4);
  raise(pen, { ...night, air: 'rgba(52,76,138,0.5)' }, (mason) => {
    mason.outline(
      `M-20 ${quay}V${quay - 30}Q300 ${quay - 60} 620 ${quay - 34}T1560 ${quay - 44}V${quay}z`,
      [-20, 1560],
      0x2c4464,
    );
    mason.at(1342, quay, 1, () => globe(mason));
    houses(mason, random, { ...oldTown, from: -20, to: 1560, foot: quay - 22, tall: 26 });
  });
  mist(pen, quay - 90, quay, 0x8c6c80, 0.25);
  // The ball flies before these: a yellow wall would swallow it
  raise(pen, { ...night, rim: 'rgba(255,230,180,0.25)', air: 'rgba(70,54,110,0.34)' }, (mason) => {
    mason.at(838, quay - 28, 1, () => copperSpire(mason));
    houses(mason, random, { ...oldTown, lit: 0.2, from: 640, to: 1010, foot: quay - 2, tall: 38 });
  });
  raise(pen, { ...night, halo: 0.35 }, (mason) => {
    mason.at(166, quay - 28, 0.9, () => copperSpire(mason));
    houses(mason, random, { ...oldTown, from: -20, to: 400, foot: quay - 2, tall: 34 });
    houses(mason, random, { ...oldTown, from: 1170, to: 1280, foot: quay - 2, tall: 38 });
    mason.at(1112, quay, 1, () => knightsChurch(mason));
    mason.at(425, quay, 1, () => cityHall(mason));
  });
}

const oldTown = {
  walls: [0xd89440, 0xc87838, 0xe0ac60, 0xb86040, 0xd8a050, 0xcc8c58],
  roofs: [0x4c3c50, 0x583c48, 0x44445c],
  pane: 'rgba(60,36,50,0.6)',
  lamp: 'rgba(255,226,150,0.5)',
  lit: 0.4,
};

/** Curtains of green light, faint enough for a ball to fly before them. */
function northernLights(pen: Pen): void {
  for (const [top, tall, shift, strength] of [
    [line - 470, 190, 0, 0.34],
    [line - 330, 130, 2, 0.26],
  ] as const)
    blurred(pen, 7, (p) => {
      for (let x = -20; x < 1560; x += 5) {
        const y = top + 54 * Math.sin(x / 210 + shift) + 26 * Math.sin(x / 83 + shift);
        const reach = tall * (0.75 + 0.25 * Math.sin(x / 17) * Math.sin(x / 41));
        const strip = strength * (0.7 + 0.3 * Math.sin(x / 29 + shift));
        const light = p.createLinearGradient(0, y, 0, y + reach);
        light.addColorStop(0, cssFaded(0x7c5ce0, 0));
        light.addColorStop(0.4, cssFaded(0x4cc8b0, strip * 0.6));
        light.addColorStop(0.85, cssFaded(0x58e89c, strip));
        light.addColorStop(1, cssFaded(0x58e89c, 0));
        p.fillStyle = light;
        p.fillRect(x, y, 5, reach);
      }
    });
}

function cityHall(mason: Mason): void {
  const { pen } = mason;
  const brick = 0xd06444;
  const copper = 0x5ca490;
  const lamp = 'rgba(255,214,140,0.8)';
  mason.wall(92, 92, [0, 36], 0xa04834);
  mason.taper(92, 94, 88, [36, 47], copper);
  mason.windows([20, 182], [19, 35], [16, 1], lamp);
  mason.windows([20, 182], [0, 16], [11, 1], 'rgba(255,200,120,0.65)', 1);
  mason.wall(182, 9, [0, 46], brick);
  mason.dome(182, 10, [46, 60], copper);
  pen.translate(0, 12);
  mason.taper(0, 18, 15, [-12, 62], brick);
  for (const x of [-9, 0, 9]) mason.wall(x, 0.7, [6, 42], 0x8c3828);
  mason.windows([-12, 12], [43, 57], [3, 1], black(0.45), 1);
  mason.wall(0, 16.5, [61, 65], 0xd07850);
  // an open lantern of copper carries the crowns
  for (const x of [-12, -6, 0, 6, 12]) mason.drum(x, 1.5, [65, 77], copper);
  mason.wall(0, 14, [76, 79], copper);
  mason.dome(0, 11.5, [79, 86], copper);
  for (const x of [-4.4, 0, 4.4]) mason.drum(x, 1, [85, 91], copper);
  mason.dome(0, 6.2, [90, 95], copper);
  mason.wall(0, 0.9, [94, 104], 0xffd058);
  pen.fillStyle = '#ffd058';
  for (const [x, h] of [
    [-7.4, 94],
    [7.4, 94],
    [0, 102],
  ] as const)
    pen.fill(
      new Path2D(
        `M${x - 4} ${h}L${x - 5.5} ${h + 7}L${x - 2.4} ${h + 4}L${x} ${h + 8.5}L${x + 2.4} ${h + 4}L${x + 5.5} ${h + 7}L${x + 4} ${h}z`,
      ),
    );
}

/** Brick up to the clock, above it a spire of cast iron that one sees the sky through. */
function knightsChurch(mason: Mason): void {
  const { pen } = mason;
  const brick = 0xb86448;
  mason.wall(50, 42, [0, 24], brick);
  mason.taper(50, 44, 36, [24, 41], 0x50485c);
  mason.windows([14, 90], [2, 22], [6, 1], 'rgba(255,220,150,0.7)', 1);
  pen.translate(0, 12);
  mason.wall(0, 16, [-12, 42], brick);
  mason.windows([-11, 11], [19, 38], [2, 1], black(0.5), 1);
  for (const x of [-15, 15]) {
    mason.wall(x, 2, [0, 45], 0xd07c58);
    mason.cone(x, 2.6, [45, 58], 0x3c4858);
  }
  const [foot, head] = [42, 108];
  const half = (h: number) => (14 * (head - h)) / (head - foot);
  pen.strokeStyle = '#a0b0c0';
  for (const side of [-14, -4.6, 4.6, 14]) stroke(pen, 1.8, [side, foot], [0, head]);
  for (let h = foot + 2; h < head - 12; h += 9) {
    const [low, high] = [half(h), half(h + 9)];
    stroke(pen, 1.2, [-low, h], [low, h]);
    stroke(pen, 1, [-low, h], [high, h + 9]);
    stroke(pen, 1, [low, h], [-high, h + 9]);
  }
  pen.fillStyle = '#ffd058';
  fillDisc(pen, 0, head, 1.8);
}

function copperSpire(mason: Mason): void {
  const copper = 0x5ca490;
  mason.wall(0, 10, [0, 56], 0xa85c44);
  mason.taper(0, 12, 7, [56, 66], copper);
  mason.wall(0, 5.5, [66, 74], copper);
  mason.cone(0, 7, [74, 112], copper);
}

/** The white hall that is a ball. */
function globe(mason: Mason): void {
  const { pen } = mason;
  pen.fillStyle = mason.shaded(-62, 62, 0xd4e0f0, 1);
  pen.beginPath();
  pen.arc(0, 44, 62, -0.8, Math.PI + 0.8);
  pen.fill();
  pen.strokeStyle = 'rgba(90,110,160,0.4)';
  pen.lineWidth = 1;
  for (const wide of [12, 30, 46, 57]) {
    pen.beginPath();
    pen.ellipse(0, 44, wide, 62, 0, 0, 2 * Math.PI);
    pen.stroke();
  }
  for (const h of [6, 25, 44, 63, 82, 97]) {
    const reach = Math.sqrt(62 ** 2 - (h - 44) ** 2);
    stroke(pen, 1, [-reach, h], [reach, h]);
  }
}

globalThis.paintings = paintPlace('stockholm', {
  sky: [0x0a1638, 0x183468, 0x34589c, 0xa07c90],
  haze: 0.3,
  crowd: { shade: 0x14204a, rim: 'rgba(255,220,160,0.6)' },
  boards: {
    colour: 0x14306a,
    trim: '#e2b42a',
    motif: (p) => {
      for (const [x, y] of [
        [-36, 34],
        [36, 34],
        [0, -34],
      ] as const)
        p.fill(
          new Path2D(
            `M${x - 22} ${y + 18}L${x - 30} ${y - 16}L${x - 13} ${y}L${x} ${y - 24}L${x + 13} ${y}L${x + 30} ${y - 16}L${x + 22} ${y + 18}z`,
          ),
        );
    },
  },
  floor: 0x2c3a64,
  city,
});
