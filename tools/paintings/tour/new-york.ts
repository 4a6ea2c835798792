/** Night over the river: the tiered tower with its lit crown, the stone bridge, the steel sunburst. */
import { fill, glow, stars, width } from '../scenery';
import {
  arch,
  blocks,
  floodlight,
  type Light,
  mist,
  paintPlace,
  polygon,
  resized,
  type Scene,
  shaft,
  solid,
  spire,
  stroke,
  windows,
} from './kit';

const stone: Light = { lit: 0xe2c9a0, shade: 0x4a3c5c, rim: 'rgba(255,236,200,0.8)', from: -1, halo: 0.35 };
/**
 * Has no share, so each user adds its own. Where one also sets strength, it must come after the
 * spread, or the 0.6 here would win.
 */
const lamps = { colours: [0xffd08a, 0xffe2b0, 0xa8d0ff], strength: 0.6 };

/** The tower that steps back toward its mast, its upper floors lit in teal. */
function steppedTower({ pen, random, line }: Scene, x: number): void {
  const steps = [
    [35, 30],
    [28, 46],
    [22.5, 58],
    [17.5, 106],
    [13, 113],
    [9, 120],
    [5.5, 127],
  ] as const; // half width, height of its top
  solid(
    pen,
    [x - 30, x + 30],
    stone,
    (p) => {
      // Every step starts at the ground, so the tiers nest inside one another. The same list later
      // places a dark ledge 1.5 under each top, which keeps outline and ledges in agreement.
      for (const [half, tall] of steps) shaft(p, x, line, half, tall);
      shaft(p, x, line - 124, 4.5, 9, 2);
      spire(p, x, line - 130, 1.7, 22);
    },
    (p) => {
      // Piers run up between the windows, all the way
      for (let px = -31; px < 32; px += 4) {
        p.fillStyle = 'rgba(34,24,54,0.42)';
        p.fillRect(x + px, line - 101, 1.7, 101);
      }
      windows(p, random, [x - 32, line - 100, x + 32, line], {
        ...lamps,
        share: 0.3,
        step: [4, 6],
        size: [1.8, 3],
      });
      // Windows stop at line - 100, and the teal light takes over from there up to 140. The pale
      // fill then covers 124 to 152, the top of the needle. The ledges come last so they stay dark
      // against both.
      floodlight(p, line - 140, line - 100, 0x35d8cc, 0.95);
      fill(p, 'rgba(190,255,248,0.85)', line - 152, line - 124);
      p.fillStyle = 'rgba(20,20,40,0.5)';
      for (const [, tall] of steps) p.fillRect(x - 34, line - tall + 1.5, 68, 1.3);
    },
  );
}

/** Arches of steel, one above the other, each set with three-cornered windows, and a needle on top. */
function sunburstTower({ pen, random, line }: Scene, x: number): void {
  const crown = line - 138;
  solid(
    pen,
    [x - 30, x + 30],
    { ...stone, lit: 0xd6dcea, shade: 0x3c4468, halo: 0.3 },
    (p) => {
      shaft(p, x, line, 36, 76);
      shaft(p, x, line, 26, 139);
      // Each arch is 3.6 narrower per side and 9.5 taller than the last, so its top shows above
      // the one before. They go from 24 wide and 24 tall to 6 and 71.5, and the needle's base is
      // sunk into the last one.
      for (let i = 0; i < 6; i++) arch(p, x, crown + 2, 24 - 3.6 * i, 24 + 9.5 * i);
      polygon(p, [x - 5, crown - 62], [x, crown - 108], [x + 5, crown - 62]);
    },
    (p) => {
      p.fillStyle = 'rgba(24,26,56,0.5)';
      for (const px of [-20, -13, -6, 4, 11, 18]) p.fillRect(x + px, crown + 6, 3, 150);
      windows(p, random, [x - 35, crown + 6, x + 35, line], {
        ...lamps,
        share: 0.35,
        step: [7, 7],
        size: [3, 3.6],
      });
      for (let i = 0; i < 6; i++) {
        // Must repeat the sizes used for the outline above, or the steel lines and windows slip
        // off their arches. For i = 2 it gives 16.8 and 43.
        const [half, tall] = [24 - 3.6 * i, 24 + 9.5 * i];
        p.lineWidth = 1.2;
        p.strokeStyle = 'rgba(28,32,70,0.7)';
        p.beginPath();
        // The centre lies one vertical radius under the arch's top, so the curve touches that top
        // exactly. Going from PI to 0 clockwise passes through the upper half.
        p.ellipse(x, crown + 2 - tall + half * 1.06, half, half * 1.06, 0, Math.PI, 0);
        p.stroke();
        p.fillStyle = 'rgba(255,226,160,0.95)';
        for (const angle of [-0.85, -0.5, -0.15, 0.15, 0.5, 0.85]) {
          // A direction measured from straight up: angle 0 would give (0, -1). The outermost
          // value, 0.85 * 1.25, is about 61 degrees to the side.
          const [dx, dy] = [Math.sin(angle * 1.25), -Math.cos(angle * 1.25)];
          const [cx, cy] = [x, crown + 2 - tall + half * 1.06];
          // The triangle points outward, with its tip near the rim and its base at 0.72 of the
          // radius. Swapping dx and dy with one sign turned gives the sideways direction for the
          // 1.9 offsets.
          polygon(
            p,
            [cx + dx * half * 0.98, cy + dy * half * 1.02],
            [cx + dx * half * 0.72 - dy * 1.9, cy + dy * half * 0.72 + dx * 1.9],
            [cx + dx * half * 0.72 + dy * 1.9, cy + dy * half * 0.72 - dx * 1.9],
          );
        }
      }
    },
  );
}

/** Two pointed gates in a granite tower. */
function gateTower({ pen, line }: Scene, x: number, light: Light): void {
  // Both constants are declared further down. That works because this function first runs when the
  // scene is painted, after they are set; a call during loading above that line would throw.
  const [top, deck] = [line - bridgeTop, line - bridgeDeck];
  solid(
    pen,
    [x - 34, x + 58],
    light,
    (p) => {
      shaft(p, x, line, 39, 134, 33);
      p.fillRect(x - 37, top - 4, 74, 5);
      p.fillRect(x - 35, top, 70, 8);
      // In this mode drawing erases, which opens the two gates in the stone already on p. It has
      // to follow the tower's shapes, and the mode must be put back, or whatever is drawn next
      // would erase as well.
      p.globalCompositeOperation = 'destination-out';
      for (const side of [-1, 1]) arch(p, x + side * 14.5, deck, 8.5, 66, 1.1);
      p.globalCompositeOperation = 'source-over';
    },
    (p) => {
      p.fillStyle = 'rgba(70,44,50,0.28)';
      for (let y = top + 12; y < line; y += 5) p.fillRect(x - 40, y, 80, 1);
      for (const px of [-26, -4, 0.5, 24]) p.fillRect(x + px, top + 8, 2.4, 120);
      floodlight(p, top + 20, deck, 0xffb45e, 0.35);
    },
  );
}

const [bridgeTop, bridgeDeck] = [138, 54]; // above the barrier

/** Two towers, the main cables between them, and the net of stays that no other bridge has. */
function bridge(scene: Scene, near: number, far: number): void {
  const { pen, line } = scene;
  // The cables hang from 8 units under the tower's top, so their ends fall on the stone. This
  // makes the drop from there to the deck 76.
  const [top, deck] = [line - bridgeTop + 8, line - bridgeDeck];
  // Each cable reaches half the distance between the towers, here (1112 - 720) / 2 = 196, so the
  // two inner ones meet at x 916.
  const half = (near - far) / 2;
  gateTower(scene, far, { lit: 0x96708a, shade: 0x4c3866, rim: 'rgba(255,210,190,0.35)', from: -1 });
  // From a tower the cable falls to the deck, on either side alike
  for (const [x, side, strength] of [
    [far, -1, 0.5],
    [far, 1, 0.6],
    [near, -1, 0.9],
    [near, 1, 1],
  ] as const) {
    // Falls from the tower top at t = 0 to 6 above the deck at t = 1, steeply at first and level
    // at the end, so the halves join without a kink. At t = 0.5 it has already dropped 52.5 of its
    // 70.
    const cable = (t: number) => top + (deck - top - 6) * (1 - (1 - t) ** 2);
    pen.strokeStyle = `rgba(226,226,255,${0.4 * strength})`;
    for (let t = 0.04; t < 1; t += 0.046)
      stroke(pen, 0.8, [x + side * half * t, cable(t)], [x + side * half * t, deck]);
    // The stays fan out from one point on the tower and stop before 0.75 of the reach, while the
    // upright hangers go on almost to the middle.
    for (let t = 0.12; t < 0.75; t += 0.08) stroke(pen, 0.7, [x, top + 4], [x + side * half * t, deck]);
    pen.strokeStyle = `rgba(226,226,255,${0.8 * strength})`;
    const points = Array.from({ length: 21 }, (_, i) => [x + (side * half * i) / 20, cable(i / 20)] as const);
    stroke(pen, 2.4, ...points);
  }
  const steel: Light = { lit: 0xa88a8c, shade: 0x3a3054, rim: 'rgba(255,220,170,0.6)', from: 1 };
  solid(pen, [far - half, near + half], steel, (p) => {
    p.fillRect(far - half * 1.3, deck, width, 6);
    for (let x = far - half * 1.3; x < width; x += 14)
      stroke(p, 1.5, [x, deck + 5], [x + 7, deck + 11], [x + 14, deck + 5]);
    p.fillRect(far - half * 1.3, deck + 11, width, 2);
  });
  // Comes last so that the near tower covers the cable ends and the deck. The far tower was
  // painted first and lies behind them.
  gateTower(scene, near, {
    lit: 0xf0cf9c,
    shade: 0x6a4a54,
    rim: 'rgba(255,240,210,0.95)',
    from: -1,
    halo: 0.4,
  });
}

/** A wooden barrel on stilts, as on every old roof. */
function waterTank({ pen, random, line }: Scene, x: number, foot: number, size: number): void {
  solid(
    pen,
    [x - size, x + size],
    { lit: 0x7a5848, shade: 0x181428, rim: 'rgba(255,200,150,0.7)', from: -1 },
    (p) => {
      // The building under the tank, from the roof at foot to 10 units below the base line. It is
      // a little wider to the right: 2.4 sizes to the left and 2.6 to the right.
      p.fillRect(x - size * 2.4, foot, size * 5, line - foot + 10);
      for (const side of [-1, -0.3, 0.3, 1])
        stroke(p, 2, [x + side * size * 0.75, foot - size * 1.2], [x + side * size * 0.85, foot]);
      stroke(p, 1.2, [x - size * 0.8, foot], [x + size * 0.8, foot - size]);
      stroke(p, 1.2, [x + size * 0.8, foot], [x - size * 0.8, foot - size]);
      // The barrel stands one size above the roof and ends at 2.8 sizes, while the lid starts at
      // 2.76 to close the joint. For size 24 that is 24 to 67.2, with the lid's tip at 86.4. The
      // legs reach 1.2 sizes up, into the barrel.
      shaft(p, x, foot - size, size, size * 1.8, size * 0.96);
      polygon(
        p,
        [x - size * 1.12, foot - size * 2.76],
        [x, foot - size * 3.6],
        [x + size * 1.12, foot - size * 2.76],
      );
    },
    (p) => {
      p.fillStyle = 'rgba(10,8,20,0.45)';
      for (const y of [1.3, 1.8, 2.3]) p.fillRect(x - size, foot - size * y, size * 2, 1.4);
      p.fillRect(x - size * 2.4, foot + 5, size * 5, 2);
      const rooms = [x - size * 2.3, foot + 8, x + size * 2.5, line] as const;
      windows(p, random, rooms, { ...lamps, share: 1, strength: 0.85, step: [13, 19], size: [7, 12] });
    },
  );
}

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  stars(pen, random, 160, 260);
  glow(pen, 330, line - 60, 420, 0xff5ca0, 0.5);
  glow(pen, 1120, line - 40, 460, 0xff9c50, 0.5);
  // Defaults for the rows of buildings. A from or to given after the spread replaces the one here.
  const row = { from: -20, to: 1560, foot: line, wide: [26, 58] } as const;
  const far: Light = { lit: 0x7c54b0, shade: 0x40348c, rim: 'rgba(255,200,220,0.22)', from: -1 };
  blocks(pen, random, {
    ...row,
    tall: [46, 128],
    light: far,
    panes: { ...lamps, share: 0.2, strength: 0.3 },
  });
  mist(pen, line - 150, line, 0xa0508c, 0.5);
  const near: Light = { lit: 0x3c3a6c, shade: 0x17183c, rim: 'rgba(200,200,255,0.35)', from: -1 };
  const lit = { ...lamps, share: 0.42 };
  blocks(pen, random, { ...row, from: 1250, tall: [40, 120], light: near, panes: lit });
  // The right-hand buildings are already painted, so the deck runs in front of them. The left-hand
  // rows follow and cover the deck's start near x 465.
  bridge(scene, 1112, 720);
  blocks(pen, random, { ...row, to: 350, tall: [60, 150], light: near, panes: lit });
  blocks(pen, random, { ...row, from: 350, to: 590, tall: [40, 84], light: near, panes: lit });
  sunburstTower(scene, 236);
  // The scene carries the same pen that is being scaled, so the tower is enlarged without knowing
  // it; its base on the line is the fixed point.
  resized(pen, [372, line], 1.06, () => steppedTower(scene, 372));
  waterTank(scene, 1338, line - 66, 24);
  waterTank(scene, 120, line - 40, 17);
}

globalThis.paintings = paintPlace('new-york', {
  sky: [0x060a3c, 0x1c2088, 0x5c30ac, 0xf05090],
  crowd: { shade: 0x1a1a3c, rim: 'rgba(255,206,150,0.6)' },
  boards: {
    colour: 0x23262e,
    trim: '#2f9c95',
    motif: (p) => {
      // The rail and posts take whatever fill the pen arrives with. Only the lower strip sets its
      // own, so it must stay last.
      p.fillRect(-80, -30, 160, 6);
      for (const x of [-60, -30, 0, 30, 60]) p.fillRect(x - 3, -30, 6, 52);
      p.fillStyle = '#8c3a6e';
      p.fillRect(-80, 34, 160, 4);
    },
  },
  floor: 0x3c3a4c,
  city,
});
