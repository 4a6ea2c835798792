/** Stockholm on a winter night: the brick tower with its crowns, snow on the old town's roofs, the north all in green light. */
import { fillDisc } from '#paint/canvas';
import { black, cssFaded } from '#paint/colours';
import { blurred, glow, type Pen, stars } from '../scenery';
import { mist, paintPlace, reflection, type Scene, stroke } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { places } from './places';

/**
 * Paints a winter night in layers: stars and green curtains, a dim far shore, the lit waterfront
 * with its three landmarks, the water, and last a ship in front. The heights line and quay belong
 * to the module, so city and northernLights share them. Buildings are drawn through a mason: raise
 * sets the daylight for a group, and mason.at moves the origin to a building's foot, from where
 * heights count upward.
 */
const { barrier: line } = places.stockholm;
const quay = line - 46;
const night: Daylight = { from: -1, rim: 'rgba(255,244,220,0.75)' };

function city({ pen, random }: Scene): void {
  stars(pen, random, 150, 420);
  northernLights(pen);
  raise(pen, { from: -1, rim: 'rgba(220,255,244,0.2)', air: 'rgba(20,70,110,0.35)' }, (mason) => {
    // Written in picture coordinates, where y grows downward. Just the first bend names its
    // control point; each T mirrors the one before, so 120, quay - 74 gives 480, quay - 26 after
    // the point at 300. Changing one point bends everything that follows it.
    mason.outline(
      `M-20 ${quay}V${quay - 44}Q120 ${quay - 74} 300 ${quay - 50}T700 ${quay - 34}T1180 ${quay - 46}T1560 ${quay - 60}V${quay}z`,
      [-20, 1560],
      0x3c648c,
    );
    houses(mason, random, { ...oldTown, lit: 0.3, from: -20, to: 1560, foot: quay - 12, tall: 24 });
  });
  mist(pen, quay - 60, quay, 0x1c6c84, 0.4);
  glow(pen, 360, quay - 40, 260, 0xff9440, 0.45);
  glow(pen, 1150, quay - 30, 300, 0xff9c50, 0.4);
  raise(pen, { ...night, halo: 0.4 }, (mason) => {
    houses(mason, random, { ...oldTown, from: -20, to: 330, foot: quay, tall: 42 });
    // Stands 20 above quay and is painted before the row of houses, which then hides its foot.
    mason.at(1196, quay - 20, 1.1, () => copperSpire(mason));
    houses(mason, random, { ...oldTown, from: 960, to: 1560, foot: quay, tall: 44 });
    mason.at(1096, quay, 1, () => knightsChurch(mason));
    mason.at(366, quay, 1.06, () => cityHall(mason));
  });
  // Has to follow the waterfront and precede the ship, which lies at line - 30, within this strip
  // of water, and would otherwise be covered by it.
  reflection(pen, quay, line, 'rgba(4,24,64,0.3)');
  // The ball flies before her: she is not as white as she could be
  raise(pen, { ...night, air: 'rgba(70,90,150,0.42)' }, (mason) =>
    mason.at(800, line - 30, 1, () => whiteShip(mason)),
  );
}

/**
 * Shared by the three rows of houses; the far one lowers lit to 0.3. As a const it must be set
 * before city runs, so the call to paintPlace has to stay below it.
 */
const oldTown = {
  walls: [0xf0a03c, 0xe0702c, 0xf4bc60, 0xc84c34, 0xe89048, 0xdc8c68],
  roofs: [0xe4f0ff, 0xd0e0f8, 0xf4f8ff],
  pane: 'rgba(70,30,50,0.6)',
  lamp: 'rgba(255,240,170,0.95)',
  lit: 0.5,
};

/** Curtains of green light over the whole sky, violet at their heads. */
function northernLights(pen: Pen): void {
  for (const [foot, tall, shift, strength] of [
    [line - 330, 250, 0.4, 0.5],
    [line - 210, 230, 2.2, 0.7],
    [line - 90, 200, 4.4, 0.85],
  ] as const)
    blurred(pen, 5, (p) => {
      for (let x = -20; x < 1560; x += 4) {
        const bottom = foot + 40 * Math.sin(x / 190 + shift) + 20 * Math.sin(x / 71 + shift);
        // Height of this strip, between 0.4 and 1 times tall. The strength below swings between
        // 0.2 and 1 times its full value in the same way. Since foot and height change with x,
        // each strip needs a gradient of its own, and the blur melts the 4 wide strips into one
        // curtain.
        const reach = tall * (0.7 + 0.3 * Math.sin(x / 15) * Math.sin(x / 37));
        const strip = strength * (0.6 + 0.4 * Math.sin(x / 33 + shift) * Math.sin(x / 120));
        const light = p.createLinearGradient(0, bottom - reach, 0, bottom);
        light.addColorStop(0, cssFaded(0xa044ff, 0));
        light.addColorStop(0.35, cssFaded(0x8c50e8, strip * 0.45));
        light.addColorStop(0.62, cssFaded(0x20d8a0, strip * 0.7));
        light.addColorStop(0.93, cssFaded(0x40ffa0, strip));
        light.addColorStop(1, cssFaded(0x40ffa0, 0));
        p.fillStyle = light;
        p.fillRect(x, bottom - reach, 4, reach);
      }
    });
}

/** The ship that never sails any more: white, with three masts. */
function whiteShip(mason: Mason): void {
  const { pen } = mason;
  pen.strokeStyle = '#e8d0a0';
  for (const [x, tall] of [
    [-44, 78],
    [0, 88],
    [42, 74],
  ] as const) {
    stroke(pen, 2.2, [x, 12], [x, tall]);
    for (const [up, half] of [
      [0.42, 17],
      [0.62, 13],
      [0.8, 9],
    ] as const)
      stroke(pen, 1.6, [x - half, tall * up], [x + half, tall * up]);
  }
  pen.strokeStyle = 'rgba(255,226,160,0.5)';
  // The rigging runs over the mast heads, so its three middle points repeat the positions and
  // heights listed above and have to change with them.
  stroke(pen, 1, [-84, 20], [-44, 78], [0, 88], [42, 74], [104, 24]);
  // Comes after the masts, whose feet at 12 lie below the deck at 17, and so hides where they
  // begin.
  mason.outline('M-84 18C-80 4 -72 0 -64 0H62C76 2 84 12 106 24L70 17H-60z', [-84, 106], 0xf4f4ff);
  pen.fillStyle = '#ffd070';
  for (let x = -60; x < 66; x += 12) pen.fillRect(x, 8, 4, 3.6);
}

function cityHall(mason: Mason): void {
  const { pen } = mason;
  const brick = 0xe8643c;
  const copper = 0x5cc8a4;
  const lamp = 'rgba(255,214,140,0.8)';
  mason.wall(92, 92, [0, 36], 0xc04c30);
  mason.taper(92, 94, 88, [36, 47], 0xe4f0ff);
  mason.windows([20, 182], [19, 35], [16, 1], lamp);
  mason.windows([20, 182], [0, 16], [11, 1], 'rgba(255,200,120,0.65)', 1);
  mason.wall(182, 9, [0, 46], brick);
  mason.dome(182, 10, [46, 60], copper);
  // Lifts all that follows by 12. The tower therefore begins at -12 to stand on the ground, and
  // its other heights are 12 less than those measured from there.
  pen.translate(0, 12);
  mason.taper(0, 18, 15, [-12, 62], brick);
  for (const x of [-9, 0, 9]) mason.wall(x, 0.7, [6, 42], 0xa83c24);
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
  const brick = 0xd86c44;
  mason.wall(50, 42, [0, 24], brick);
  mason.taper(50, 44, 36, [24, 41], 0xe4f0ff);
  mason.windows([14, 90], [2, 22], [6, 1], 'rgba(255,220,150,0.7)', 1);
  pen.translate(0, 12);
  mason.wall(0, 16, [-12, 42], brick);
  mason.windows([-11, 11], [19, 38], [2, 1], black(0.5), 1);
  for (const x of [-15, 15]) {
    mason.wall(x, 2, [0, 45], 0xd07c58);
    mason.cone(x, 2.6, [45, 58], 0x3c4858);
  }
  const [foot, head] = [42, 108];
  // Half width of the spire at height h: 14 at 42, 7 at 75 and 0 at 108. It follows the outer bars
  // drawn below, so the rungs and crossed braces end exactly on them; the 14 has to match in both
  // places.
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
  const copper = 0x5cc8a4;
  mason.wall(0, 10, [0, 56], 0xd06840);
  mason.taper(0, 12, 7, [56, 66], copper);
  mason.wall(0, 5.5, [66, 74], copper);
  mason.cone(0, 7, [74, 112], copper);
}

globalThis.paintings = paintPlace('stockholm', {
  sky: [0x040a2c, 0x081c50, 0x0c3c70, 0x186c84],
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
  quality: 0.68,
  city,
});
