/** Evening on the high plain: the round tower with its ring of light, the slim mast, purple trees, old mine dumps. */
import { cssColour, cssFaded } from '#paint/colours';
import { glow, type Pen } from '../scenery';
import {
  blocks,
  cableFan,
  cloud,
  darkHair,
  type Light,
  leafyTree,
  mist,
  paintPlace,
  polygon,
  type Scene,
  shaft,
  solid,
  stroke,
} from './kit';

const concrete: Light = { lit: 0xe8b890, shade: 0x54405c, rim: 'rgba(255,236,200,0.9)', from: -1 };

/** Fifty floors in a ring, and on top a band of light that the whole city sees. */
function roundTower({ pen, random, line }: Scene, x: number): void {
  const top = line - 126;
  const ring = (p: Pen, y: number, radius: number) => p.ellipse(x, y, radius, 4, 0, Math.PI, 2 * Math.PI);
  solid(
    pen,
    [x - 28, x + 30],
    concrete,
    (p) => p.fillRect(x - 30, top, 60, line - top),
    (p) => {
      // Floors bend with the wall; toward its edges the windows crowd
      for (let y = top + 6; y < line + 6; y += 5.4) {
        p.strokeStyle = 'rgba(60,34,60,0.55)';
        p.lineWidth = 2.4;
        p.beginPath();
        ring(p, y, 30);
        p.stroke();
        for (let i = 0; i < 13; i++) {
          if (random() > 0.3) continue;
          const angle = Math.PI * (0.08 + 0.07 * i);
          p.fillStyle = cssFaded(0xffdc90, 0.5 + 0.5 * random());
          p.fillRect(x - Math.cos(angle) * 29 - 1.2, y - Math.sin(angle) * 4 - 1.2, 2.6, 2.6);
        }
      }
      p.strokeStyle = 'rgba(255,226,190,0.5)';
      for (const px of [-25, -15, 0, 15, 25]) stroke(p, 1.3, [x + px, top], [x + px, line]);
    },
  );
  solid(
    pen,
    [x - 31, x + 31],
    { lit: 0xff6a52, shade: 0xb02450, rim: 'rgba(255,220,190,1)', from: -1, halo: 0.9 },
    (p) => {
      p.beginPath();
      ring(p, top - 18, 32.5);
      p.lineTo(x + 32.5, top + 2);
      p.ellipse(x, top + 2, 32.5, 4, 0, 2 * Math.PI, Math.PI, true);
      p.fill();
    },
    (p) => {
      p.strokeStyle = 'rgba(255,236,210,0.95)';
      p.lineWidth = 2.2;
      for (const y of [top - 16.5, top + 1]) {
        p.beginPath();
        ring(p, y, 32.5);
        p.stroke();
      }
    },
  );
}

/** A bare shaft; near its head six round decks, each wider than the one below. */
function telecomTower({ pen, line }: Scene, x: number): void {
  solid(
    pen,
    [x - 14, x + 16],
    { ...concrete, lit: 0xf4ccaa },
    (p) => {
      shaft(p, x, line, 9.5, 112, 6.6);
      for (let i = 0; i < 6; i++) {
        const half = 11 + 2.1 * i;
        p.beginPath();
        p.roundRect(x - half, line - 92 - 6.6 * i, 2 * half, 5, 2);
        p.fill();
      }
      p.fillRect(x - 9, line - 126, 18, 36);
      shaft(p, x, line - 126, 4, 12, 2.6);
      shaft(p, x, line - 136, 1.2, 15, 0.7);
    },
    (p) => {
      p.fillStyle = 'rgba(60,30,60,0.35)';
      for (const px of [-3, 2]) p.fillRect(x + px, line - 88, 1.4, 90);
      p.fillStyle = 'rgba(255,214,130,0.9)';
      for (const i of [1, 3, 5]) p.fillRect(x - 20, line - 87 - 6.6 * i + 0.2, 40, 1.4);
    },
  );
  glow(pen, x, line - 150, 12, 0xff4c3c, 0.9);
}

/** White masts lean out over the railway yard. */
function mastBridge({ pen, line }: Scene, left: number, right: number): void {
  const deck = line - 46;
  pen.strokeStyle = 'rgba(255,236,226,0.55)';
  pen.lineWidth = 0.9;
  for (const [x, tall, side] of [
    [left, 74, 1],
    [right, 58, -1],
  ] as const) {
    cableFan(pen, [x, deck - tall], deck, [x + side * 26, x + side * 128], 9, 26);
    cableFan(pen, [x, deck - tall], deck, [x - side * 16, x - side * 72], 6, 20);
  }
  solid(
    pen,
    [left, right],
    { lit: 0xdcb4ac, shade: 0x7c5a80, rim: 'rgba(255,240,220,0.7)', from: -1 },
    (p) => {
      p.fillRect(left - 88, deck, right - left + 176, 6);
      for (const [x, tall] of [
        [left, 74],
        [right, 58],
      ] as const) {
        polygon(
          p,
          [x - 9, line],
          [x - 2, deck - tall],
          [x + 2, deck - tall],
          [x + 9, line],
          [x + 5, line],
          [x, deck - tall + 18],
          [x - 5, line],
        );
      }
    },
  );
}

/** Flat hills of yellow sand, heaped up by a century of digging and torn by its storms. */
function mineDumps({ pen, random, line }: Scene): void {
  const sand: Light = { lit: 0xffc874, shade: 0xa8605c, rim: 'rgba(255,240,190,0.9)', from: -1 };
  for (const [from, to, tall] of [
    [-300, 300, 152],
    [160, 420, 92],
    [500, 730, 60],
    [1130, 1400, 98],
    [1216, 1900, 158],
  ] as const) {
    const slope = tall * 0.86;
    const top = line - tall;
    solid(
      pen,
      [Math.max(0, from), Math.min(1536, to)],
      sand,
      (p) =>
        polygon(
          p,
          [from, line],
          [from + slope * 0.5, top + tall * 0.42],
          [from + slope, top + 2],
          [from + slope + 40, top - 2],
          [to - slope - 60, top],
          [to - slope, top + 3],
          [to - slope * 0.44, top + tall * 0.46],
          [to, line],
        ),
      (p) => {
        // Gullies widen as they run down the flanks
        for (let x = from + slope * 0.9; x < to - slope * 0.8; x += 9 + random() * 15) {
          const lean = ((x - (from + to) / 2) / ((to - from) / 2 - slope * 0.8)) * slope * 0.9;
          const depth = 0.5 + 0.5 * random();
          p.fillStyle = random() < 0.7 ? 'rgba(138,72,74,0.3)' : 'rgba(255,238,184,0.35)';
          polygon(
            p,
            [x, top + 6 + random() * 16],
            [x + lean * depth - 3.5, top + tall * depth],
            [x + lean * depth + 4, top + tall * depth],
          );
        }
        p.fillStyle = 'rgba(255,240,190,0.4)';
        p.fillRect(from, top, to - from, 5);
      },
    );
  }
}

const blossom = [0x5c3888, 0x8c5cc0, 0xbc8ce6] as const;

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  glow(pen, 250, line - 60, 620, 0xffc468, 0.75);
  for (const [x, y, across] of [
    [760, 150, 560],
    [1240, 214, 420],
    [330, 96, 380],
  ] as const)
    cloud(pen, random, [x, y], across, [0xffb48c, 0x8c5484], 0.75);
  mineDumps(scene);
  mist(pen, line - 150, line, 0xe88c60, 0.4);
  const far: Light = { lit: 0xc88478, shade: 0x80587c, rim: 'rgba(255,230,200,0.5)', from: -1 };
  const panes = { colours: [0xffe0a0], share: 0.22, strength: 0.45 };
  blocks(pen, random, {
    from: 480,
    to: 1050,
    foot: line,
    tall: [44, 106],
    wide: [24, 46],
    light: far,
    panes,
  });
  mist(pen, line - 90, line, 0xd87868, 0.35);
  mastBridge(scene, 668, 872);
  const near: Light = { lit: 0xa8686c, shade: 0x4a3458, rim: 'rgba(255,226,180,0.65)', from: -1 };
  const lit = { ...panes, share: 0.4, strength: 0.6 };
  blocks(pen, random, {
    from: 330,
    to: 548,
    foot: line,
    tall: [50, 84],
    wide: [28, 44],
    light: near,
    panes: lit,
  });
  blocks(pen, random, {
    from: 1010,
    to: 1226,
    foot: line,
    tall: [46, 86],
    wide: [28, 44],
    light: near,
    panes: lit,
  });
  roundTower(scene, 425);
  telecomTower(scene, 1112);
  for (const [x, tall] of [
    [506, 78],
    [572, 66],
    [768, 62],
    [968, 70],
    [1030, 78],
    [1178, 84],
  ] as const)
    leafyTree(pen, random, [x, line], tall, blossom);
  for (const [x, tall] of [
    [312, 158],
    [1264, 162],
  ] as const)
    leafyTree(pen, random, [x, line], tall, blossom);
}

globalThis.paintings = paintPlace('johannesburg', {
  sky: [0x3a4a86, 0x8a6494, 0xe48a70, 0xffc47c],
  crowd: { shade: 0x44284c, rim: 'rgba(255,224,170,0.75)', hairs: darkHair },
  boards: {
    colour: 0x2c3340,
    trim: '#d8d0c0',
    motif: (p) => {
      // Painted as the walls of the villages are: bold, outlined, each side the mirror of the other
      const shapes = [
        [
          0xa63a2c,
          [
            [-84, 34],
            [-52, -34],
            [-20, 34],
          ],
        ],
        [
          0xb08a2a,
          [
            [-66, 34],
            [-52, 4],
            [-38, 34],
          ],
        ],
        [
          0x2f4f7a,
          [
            [0, -38],
            [26, 0],
            [0, 38],
            [-26, 0],
          ],
        ],
        [
          0xd8d0c0,
          [
            [0, -16],
            [11, 0],
            [0, 16],
            [-11, 0],
          ],
        ],
        [
          0x3f6a3a,
          [
            [20, 34],
            [52, -34],
            [84, 34],
          ],
        ],
        [
          0xb08a2a,
          [
            [38, 34],
            [52, 4],
            [66, 34],
          ],
        ],
      ] as const;
      p.strokeStyle = '#161616';
      p.lineWidth = 5;
      for (const [colour, points] of shapes) {
        p.fillStyle = cssColour(colour);
        polygon(p, ...points);
        p.stroke();
      }
    },
  },
  floor: 0x8a6a5c,
  city,
});
