/** Dusk below the snows: the white arch on its four feet, the tall tower with a pod, a turquoise dome. */
import { fillDisc } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import { clamp01, clouds, smooth } from '../fields';
import { glow, type Pen, width } from '../scenery';
import {
  arcade,
  arch,
  blocks,
  cloud,
  darkHair,
  dome,
  eightPointStar,
  type Light,
  leafyTree,
  mist,
  mixed,
  paintPlace,
  polygon,
  resized,
  type Scene,
  shaft,
  solid,
  stroke,
} from './kit';

/**
 * The pod tower spreads this light and replaces its colours and halo, so a change to `rim` or
 * `from` here reaches both buildings.
 */
const marble: Light = { lit: 0xfff2e2, shade: 0x77749c, rim: 'rgba(255,252,240,1)', from: -1, halo: 0.3 };

/** Its flanks sweep outward to the feet; below, one great arch, and a pointed one above that. */
function freedomArch({ pen, line }: Scene, x: number): void {
  const [top, waist] = [line - 136, line - 92];
  // Runs down from the waist to a foot, and is used for the left side. The right side is climbed,
  // so the outline writes the same curve with its control points in reverse order; a change to one
  // needs the same change to the other.
  const flank = (p: Pen, side: -1 | 1) => {
    p.bezierCurveTo(x + side * 34, waist + 22, x + side * 48, line - 34, x + side * 86, line);
  };
  solid(
    pen,
    [x - 60, x + 66],
    marble,
    (p) => {
      p.beginPath();
      p.moveTo(x - 31, top);
      p.lineTo(x - 31, waist);
      flank(p, -1);
      p.lineTo(x + 86, line);
      p.bezierCurveTo(x + 48, line - 34, x + 34, waist + 22, x + 31, waist);
      p.lineTo(x + 31, top);
      p.fill();
      p.fillRect(x - 33, top - 3, 66, 6);
      p.fillRect(x - 20, top - 9, 40, 8);
      // From here drawing erases, which cuts a real opening 88 wide at the foot and 66 high. The
      // mode has to return to source-over, or later drawing on `p` in this mode would erase as
      // well.
      p.globalCompositeOperation = 'destination-out';
      p.beginPath();
      p.moveTo(x - 44, line);
      p.bezierCurveTo(x - 34, line - 34, x - 22, line - 66, x, line - 66);
      p.bezierCurveTo(x + 22, line - 66, x + 34, line - 34, x + 44, line);
      p.fill();
      p.globalCompositeOperation = 'source-over';
    },
    (p) => {
      // The vault's inner side, and the ribs that run from the arch up into the head
      p.strokeStyle = 'rgba(96,86,140,0.7)';
      p.lineWidth = 7;
      p.beginPath();
      p.moveTo(x - 46, line);
      p.bezierCurveTo(x - 36, line - 34, x - 23, line - 68, x, line - 68);
      p.bezierCurveTo(x + 23, line - 68, x + 36, line - 34, x + 46, line);
      p.stroke();
      p.strokeStyle = 'rgba(110,100,150,0.5)';
      for (const side of [-1, 1]) {
        for (const [from, to] of [
          [6, 30],
          [13, 46],
          [20, 60],
        ] as const) {
          p.lineWidth = 1;
          p.beginPath();
          p.moveTo(x + side * from, top + 26);
          p.quadraticCurveTo(x + side * (from + 5), waist + 26, x + side * to, line - 26);
          p.stroke();
        }
      }
      p.fillStyle = '#2e7c9c';
      // The foot at line - 74 clears the crown of the great arch at line - 66. The darker, smaller
      // arch drawn over this one leaves a frame 3.5 wide at the sides and 8 at the top.
      arch(p, x, waist + 18, 9.5, 40, 0.8);
      p.fillStyle = '#1c3c68';
      arch(p, x, waist + 18, 6, 32, 0.8);
      p.fillStyle = 'rgba(70,80,130,0.75)';
      for (const side of [-1, 1])
        for (const px of [16, 22]) p.fillRect(x + side * px - 1.6, top + 7, 3.2, 22);
      p.fillStyle = 'rgba(110,100,150,0.5)';
      p.fillRect(x - 33, top + 3, 66, 1.2);
    },
  );
}

/** The shaft flares at its foot; three quarters up it carries a pod like a flower's head. */
function podTower({ pen, random, line }: Scene, x: number): void {
  // The shaft stops at line - 98 and the mast starts at line - 118. The pod, painted next, closes
  // that gap and hides both ends, so it must stay second.
  solid(
    pen,
    [x - 12, x + 14],
    { ...marble, lit: 0xf0dccc, shade: 0x66608c, halo: 0.2 },
    (p) => {
      p.beginPath();
      p.moveTo(x - 16, line);
      p.quadraticCurveTo(x - 7.5, line - 42, x - 5.4, line - 98);
      p.lineTo(x + 5.4, line - 98);
      p.quadraticCurveTo(x + 7.5, line - 42, x + 16, line);
      p.fill();
      shaft(p, x, line - 118, 2.6, 14, 1.8);
      shaft(p, x, line - 131, 1.2, 20, 0.6);
    },
    (p) => {
      p.fillStyle = 'rgba(70,60,110,0.4)';
      for (const px of [-2.6, 1.6]) p.fillRect(x + px, line - 98, 1.2, 98);
    },
  );
  solid(
    pen,
    [x - 17, x + 18],
    { lit: 0xf8dcc4, shade: 0x5c4c80, rim: 'rgba(255,248,230,1)', from: -1, halo: 0.4 },
    (p) => {
      p.beginPath();
      p.moveTo(x - 5.5, line - 88);
      p.quadraticCurveTo(x - 17, line - 94, x - 19, line - 106);
      p.lineTo(x - 15, line - 113);
      p.quadraticCurveTo(x, line - 124, x + 15, line - 113);
      p.lineTo(x + 19, line - 106);
      p.quadraticCurveTo(x + 17, line - 94, x + 5.5, line - 88);
      p.fill();
    },
    (p) => {
      for (const y of [96.5, 100.5, 104.5, 109]) {
        p.fillStyle = 'rgba(52,46,96,0.7)';
        p.fillRect(x - 20, line - y - 2, 40, 2.1);
        for (let px = -17; px < 17; px += 3.4) {
          // One number is drawn for a window whether it is lit or not; about six in ten light up.
          if (random() > 0.6) continue;
          p.fillStyle = 'rgba(255,214,130,0.95)';
          p.fillRect(x + px, line - y - 2, 2, 2);
        }
      }
    },
  );
  glow(pen, x, line - 151, 9, 0xff5444, 0.9);
}

/** Tiles from foot to tip, a gate as tall as the house, two slim towers. */
function tiledMosque({ pen, line }: Scene, x: number): void {
  const tiles: Light = { lit: 0x4cc8c4, shade: 0x1c4c84, rim: 'rgba(220,255,246,0.95)', from: -1 };
  const brick: Light = { lit: 0xe8b88c, shade: 0x64486c, rim: 'rgba(255,240,210,0.85)', from: -1 };
  solid(
    pen,
    [x - 42, x + 44],
    tiles,
    (p) => {
      // The dome goes before the brick, whose neck then covers its foot from line - 130 down.
      dome(p, x, line - 128, 41, 72, 1.1);
      stroke(p, 1.6, [x, line - 198], [x, line - 212]);
      fillDisc(p, x, line - 203, 2.6);
    },
    (p) => {
      p.lineWidth = 2;
      for (const share of [-0.9, -0.6, -0.3, 0, 0.3, 0.6, 0.9]) {
        p.strokeStyle = share === 0 ? 'rgba(255,226,150,0.8)' : 'rgba(240,250,230,0.55)';
        p.beginPath();
        p.moveTo(x + 41 * share, line - 128);
        // The control points scale with `share`, so the ribs bow outward with the dome and meet at
        // its tip; at 0 the rib is a straight line.
        p.bezierCurveTo(x + 48 * share, line - 166, x + 26 * share, line - 186, x, line - 200);
        p.stroke();
      }
      p.fillStyle = 'rgba(20,50,110,0.6)';
      p.fillRect(x - 50, line - 134, 100, 6);
    },
  );
  solid(
    pen,
    [x - 110, x + 112],
    brick,
    (p) => {
      p.fillRect(x - 40, line - 130, 80, 20);
      p.fillRect(x - 118, line - 84, 236, 84);
      p.fillRect(x - 46, line - 114, 92, 114);
      for (const side of [-1, 1]) {
        shaft(p, x + side * 58, line - 60, 7, 112, 5.4);
        p.fillRect(x + side * 58 - 9, line - 166, 18, 5);
        shaft(p, x + side * 58, line - 165, 4.6, 14);
        dome(p, x + side * 58, line - 178, 5.4, 10);
      }
    },
    (p) => {
      p.fillStyle = '#2a8ca4';
      p.fillRect(x - 46, line - 114, 92, 114);
      p.fillRect(x - 118, line - 84, 236, 5);
      for (const side of [-1, 1])
        for (const y of [160, 140, 124, 100]) p.fillRect(x + side * 58 - 8, line - y, 16, 7);
      p.fillStyle = '#e8c088';
      // Three arches nested in one another, largest first: 36 by 106, 32 by 100, 15 by 56. In the
      // reverse order the frame would hide the door.
      arch(p, x, line, 36, 106, 0.4);
      p.fillStyle = '#1c4880';
      arch(p, x, line, 32, 100, 0.4);
      p.fillStyle = '#ffc880';
      arch(p, x, line, 15, 56, 0.4);
      for (const side of [-1, 1]) {
        p.fillStyle = '#2a8ca4';
        // The spans are written out because multiplying by `side` would turn the left one round,
        // from x - 68 to x - 116. The second, smaller pass leaves a border of the first colour.
        arcade(p, side < 0 ? [x - 116, x - 68] : [x + 68, x + 116], line, 9.5, 72, 24);
        p.fillStyle = '#3a3060';
        arcade(p, side < 0 ? [x - 116, x - 68] : [x + 68, x + 116], line, 7.5, 66, 24);
      }
    },
  );
}

/** A wall of snow behind the whole city, each fold of it lit from the west. */
function mountains({ pen, line }: Scene): void {
  const crest = clouds(31, 210, 6);
  const folds = clouds(32, 46, 4);
  // Higher at both ends, where no scoreboard hides the peaks
  const tall = (x: number) =>
    104 + 62 * Math.abs(x / 768 - 1) ** 1.5 + 96 * Math.max(-0.1, 0.8 - 4 * Math.abs(crest(x, 0) - 0.5));
  // Outline and shading both read these points, so the snow starts at the outline. The + 1 adds
  // the point at `width` itself.
  const crests = Array.from({ length: width / 2 + 1 }, (_, i) => [2 * i, line - tall(2 * i)] as const);
  // White on both sides, because the detail step below paints the slope cell by cell in its own
  // colours.
  const air: Light = { lit: 0xffffff, shade: 0xffffff, rim: 'rgba(255,232,220,0.5)', from: -1 };
  solid(
    pen,
    [0, width],
    air,
    (p) => polygon(p, [0, line], ...crests, [width, line]),
    (p) => {
      for (const [x, crest] of crests) {
        const top = Math.floor(crest);
        for (let y = top; y < line; y += 2) {
          const down = y - top;
          // Ravines run down and apart from the peaks
          const at = (shift: number) => folds(x + shift + down * 0.35 * Math.sin(x / 70), y * 0.3);
          // Compares the folds 4 pixels to either side. A difference of 0.05 gives 0.85, and from
          // about 0.071 on the clamp holds it at 1; 0 stands for the warm colours, 1 for the blue
          // ones.
          const facing = clamp01(0.5 + (at(4) - at(-4)) * 7);
          // On level noise, snow gives way to rock between 40 and 110 pixels below the crest. A
          // noise value of 0.6 adds 9, so there the rock begins at 31, which makes the snow line
          // ragged.
          const bare = smooth(40, 110, down + 90 * (folds(x * 1.7, y * 1.7) - 0.5));
          const [snow, rock] = [mixed(0xf4d4bc, 0x6088b8, facing), mixed(0xd89478, 0x486498, facing)];
          p.fillStyle = cssColour(mixed(snow, rock, bare));
          p.fillRect(x - 1, y, 2, 2);
        }
      }
    },
  );
}

const leaves = [0x14584c, 0x2c9060, 0x84c868] as const;

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  glow(pen, 200, line - 120, 620, 0xffd0a0, 0.5);
  for (const [x, y, across] of [
    [560, 190, 420],
    [1080, 130, 520],
    [880, 296, 300],
  ] as const)
    cloud(pen, random, [x, y], across, [0xffdcb0, 0x4c9cb8], 0.8);
  mountains(scene);
  mist(pen, line - 110, line, 0x58a8c0, 0.45);
  const low: Light = { lit: 0xe8b890, shade: 0x4c6c98, rim: 'rgba(255,230,214,0.45)', from: -1 };
  const panes = { colours: [0xffd494], share: 0.3, strength: 0.5 };
  blocks(pen, random, { from: -20, to: 1560, foot: line, tall: [36, 70], wide: [24, 50], light: low, panes });
  blocks(pen, random, {
    from: 1200,
    to: 1560,
    foot: line,
    tall: [70, 150],
    wide: [30, 48],
    light: low,
    panes,
  });
  mist(pen, line - 70, line, 0x2c7c98, 0.3);
  // Enlarged about its foot, the tower of 151 grows to about 166 and still stands on `line`.
  resized(pen, [1150, line], 1.1, () => podTower(scene, 1150));
  for (let x = 540; x < 1560; x += 24 + random() * 12) {
    // Trees within 34 pixels of the tower are left out, so its foot, about 18 to either side after
    // scaling, stays in view.
    if (Math.abs(x - 1150) > 34) leafyTree(pen, random, [x, line], 66 + random() * 16, leaves, 0.62);
  }
  tiledMosque(scene, 196);
  // The arch comes after the mosque because the two overlap: its left foot lies near 286, while
  // the mosque's wing runs to 314.
  resized(pen, [384, line], 1.14, () => freedomArch(scene, 384));
}

globalThis.paintings = paintPlace('tehran', {
  sky: [0x0c3c8c, 0x1c90bc, 0x9cdccc, 0xffc07c],
  crowd: { shade: 0x2e2c58, rim: 'rgba(255,226,190,0.7)', hairs: darkHair },
  boards: {
    colour: 0x1c2a5a,
    trim: '#3aa6a0',
    motif: (p) => {
      for (const x of [-58, 0, 58]) {
        p.fillStyle = x === 0 ? '#d8cfb4' : '#3aa6a0';
        eightPointStar(p, x, 0, 19);
        // The same blue as the board's `colour`, so the disc looks like a hole in the star. Keep
        // the two equal.
        p.fillStyle = '#1c2a5a';
        fillDisc(p, x, 0, 8.5);
      }
      p.fillStyle = cssFaded(0xd8cfb4, 0.8);
      for (const x of [-29, 29]) for (const y of [-30, 30]) fillDisc(p, x, y, 3.5);
    },
  },
  floor: 0x6c6480,
  quality: 0.72,
  city,
});
