/** Night on the Nile: three lit pyramids with the sphinx before them, and the mosque on its citadel. */
import { fillDisc } from '#paint/canvas';
import { fade, glow, stars } from '../scenery';
import {
  arcade,
  arch,
  blocks,
  darkHair,
  dome,
  floodlight,
  type Light,
  mist,
  paintPlace,
  palm,
  polygon,
  reflection,
  resized,
  type Scene,
  shaft,
  solid,
  stroke,
} from './kit';

/**
 * Shared base for the pyramids and the old minaret, which spread it and replace lit, or lit and
 * halo. A change to shade, rim or from reaches them all.
 */
const sandstone: Light = {
  lit: 0xffd08a,
  shade: 0x6a3c50,
  rim: 'rgba(255,244,206,0.95)',
  from: -1,
  halo: 0.35,
};

/** Two sides meet in an edge left of the middle; the far one lies in the dark. */
function pyramid(
  { pen, random, line }: Scene,
  x: number,
  half: number,
  tall: number,
  light: Light,
  casing = 0,
): void {
  // The foot of the dividing edge stands 0.3 of the half width to the right of x. With x 168 and
  // half 180 that is 168 + 54 = 222.
  const edge = x + half * 0.3;
  solid(
    pen,
    [x - half, x + half],
    light,
    (p) => polygon(p, [x - half, line], [x, line - tall], [x + half, line]),
    (p) => {
      p.fillStyle = 'rgba(255,150,70,0.25)';
      // This warm triangle and the dark one painted last share the apex and the foot of the edge,
      // so together they cover the outline without a gap.
      polygon(p, [x - half, line], [x, line - tall], [edge, line]);
      // Courses start 5 above the foot and stop below the tip: a height of 88 gives 17, at 5 to
      // 85. They span the full base at any height, because nothing here narrows them to the slope.
      for (let y = 5; y < tall; y += 5) {
        p.fillStyle = `rgba(80,34,50,${0.16 + 0.2 * random()})`;
        p.fillRect(x - half, line - y, 2 * half, 1.2);
      }
      // The number of patches follows the half width, so 180 gives 180 of them. Each takes four
      // values from the scene's shared random; one call more or less shifts what later shapes
      // receive.
      for (let i = 0; i < half; i++) {
        p.fillStyle = random() < 0.5 ? 'rgba(90,40,50,0.22)' : 'rgba(255,232,170,0.22)';
        p.fillRect(x - half + 2 * half * random(), line - tall * random(), 5 + 7 * random(), 3.6);
      }
      // The default of 0 skips the cap. Otherwise casing is the share of the height, counted from
      // the tip, that still has its smooth face.
      if (casing > 0) {
        // What is left of the smooth stones
        const foot = tall * (1 - casing);
        // At this height the slope is exactly half * casing wide on either side, so the cap's
        // corners land on the outline. Half 126, tall 160 and casing 0.24 give a foot at 121.6 and
        // a reach of 30.24.
        const reach = half * casing;
        p.fillStyle = 'rgba(255,246,224,0.75)';
        // The last three points go back from right to left, 5 up, 4 down and 4 up, which leaves a
        // ragged lower edge.
        polygon(
          p,
          [x - reach, line - foot],
          [x, line - tall],
          [x + reach, line - foot],
          [x + reach * 0.5, line - foot - 5],
          [x + reach * 0.2, line - foot + 4],
          [x - reach * 0.4, line - foot - 4],
        );
      }
      // The dark side goes on last, so that it also dims the courses, patches and casing right of
      // the edge. Painted earlier, it would leave them bright there.
      p.fillStyle = 'rgba(44,24,66,0.62)';
      polygon(p, [edge, line], [x, line - tall], [x + half, line]);
    },
  );
}

/** It lies facing right, paws stretched out, in the cloth of the kings. */
function sphinx({ pen, line }: Scene, x: number): void {
  // All heights below count from here. The body reaches foot + 30, which is 4 below the line, so
  // no gap opens under it.
  const foot = line - 26;
  // The one light in this scene whose from is 1; the others use -1.
  const stone: Light = { lit: 0xffdc9c, shade: 0x9c5448, rim: 'rgba(255,250,220,1)', from: 1, halo: 0.3 };
  solid(
    pen,
    [x - 50, x + 50],
    stone,
    (p) => {
      // Back, haunch and chest
      p.beginPath();
      // The body runs from x - 62 to x + 72, wider than the pair handed to solid, so that pair
      // must not be read as the shape's bounds.
      p.moveTo(x - 62, foot + 30);
      p.lineTo(x - 62, foot - 8);
      p.quadraticCurveTo(x - 56, foot - 25, x - 40, foot - 22);
      p.quadraticCurveTo(x - 18, foot - 19, x + 2, foot - 25);
      p.lineTo(x + 24, foot - 22);
      p.quadraticCurveTo(x + 30, foot - 12, x + 28, foot - 7);
      p.lineTo(x + 66, foot - 7);
      p.quadraticCurveTo(x + 72, foot - 6, x + 72, foot + 2);
      p.lineTo(x + 72, foot + 30);
      p.fill();
      // Headcloth and face
      p.beginPath();
      // The head is a path of its own and starts at foot - 18, below the top of the back at about
      // foot - 25, so the two fills overlap and no seam shows at the neck.
      p.moveTo(x - 3, foot - 18);
      p.quadraticCurveTo(x - 5, foot - 38, x + 3, foot - 51);
      p.quadraticCurveTo(x + 13, foot - 58, x + 24, foot - 52);
      p.quadraticCurveTo(x + 27, foot - 48, x + 26.5, foot - 44);
      // The profile juts out to x + 29 here and falls back to x + 27 at once, which makes the
      // nose.
      p.lineTo(x + 29, foot - 39);
      p.lineTo(x + 27, foot - 37.5);
      p.lineTo(x + 27, foot - 33);
      p.quadraticCurveTo(x + 24, foot - 29, x + 19, foot - 29);
      p.lineTo(x + 22, foot - 18);
      p.fill();
    },
    (p) => {
      p.fillStyle = 'rgba(96,46,56,0.5)';
      polygon(p, [x + 19, foot - 29], [x + 14, foot - 34], [x + 12, foot - 18], [x + 21, foot - 18]);
      // This colour serves all strokes down to the line between the paws; the calls in between
      // pass a width but no colour.
      p.strokeStyle = 'rgba(96,46,56,0.55)';
      // Stripes of the cloth run down behind the ear
      for (const shift of [0, 4, 8, 12])
        stroke(
          p,
          1.5,
          [x + 14 - shift * 0.5, foot - 52 + shift * 0.9],
          [x + 11 - shift, foot - 19 - shift * 0.3],
        );
      stroke(p, 1.4, [x + 13, foot - 49], [x + 26, foot - 47]);
      stroke(p, 1.6, [x + 20, foot - 43], [x + 24, foot - 42.6]);
      stroke(p, 1.2, [x + 22, foot - 34.6], [x + 26.4, foot - 34.8]);
      p.lineWidth = 1.6;
      p.beginPath();
      // Both angles are negative and the arc runs clockwise, so it passes over the top and draws
      // the haunch as a hump open below.
      p.arc(x - 42, foot + 2, 17, -Math.PI * 0.85, -Math.PI * 0.1);
      p.stroke();
      stroke(p, 1.3, [x + 22, foot - 1], [x + 72, foot - 1]);
      p.fillStyle = 'rgba(96,46,56,0.18)';
      // The bands are 90 wide from x - 62, so they end at x + 28, where the chest does, and leave
      // the paws plain.
      for (const y of [-15, -9, -3]) p.fillRect(x - 62, foot + y, 90, 1.6);
    },
  );
}

/** Domes climb to the great one; the two minarets are as thin as pencils. */
function citadel({ pen, random, line }: Scene, x: number): void {
  // Top of the outer wall, 52 above the line. The parts are painted from back to front, minarets,
  // domes, prayer hall, then this wall, and the feet of the earlier ones end behind it.
  const wall = line - 52;
  const silver: Light = { lit: 0xe4e6f4, shade: 0x586094, rim: 'rgba(255,255,255,1)', from: -1, halo: 0.35 };
  const alabaster: Light = {
    lit: 0xffe6b8,
    shade: 0x76547a,
    rim: 'rgba(255,250,226,1)',
    from: -1,
    halo: 0.4,
  };
  for (const side of [-1, 1]) {
    const at = x + side * 52;
    solid(
      pen,
      [at - 5, at + 14],
      alabaster,
      (p) => {
        // The shaft starts 30 above the line, hidden by the wall, and ends at 130. The pointed cap
        // begins at 128, so they overlap by 2.
        shaft(p, at, line - 30, 4.2, 100, 3.2);
        for (const y of [96, 116]) p.fillRect(at - 6, line - y, 12, 3);
        polygon(p, [at - 3.8, line - 128], [at, line - 150], [at + 3.8, line - 128]);
      },
      (p) => {
        p.fillStyle = 'rgba(80,90,150,0.6)';
        // Repeats the cap's triangle from the outline to tint it; move both together.
        polygon(p, [at - 3.8, line - 128], [at, line - 150], [at + 3.8, line - 128]);
      },
    );
  }
  solid(
    pen,
    [x - 26, x + 28],
    silver,
    (p) => {
      // The dome stands on 100 and is 30 high, so its tip is at 130. The rod above starts at 128
      // to stay joined to it.
      dome(p, x, line - 100, 25, 30, 1.02);
      stroke(p, 1.4, [x, line - 128], [x, line - 140]);
      fillDisc(p, x, line - 133, 2);
      for (const side of [-1, 1]) {
        dome(p, x + side * 27, line - 82, 14, 16);
        dome(p, x + side * 41, line - 70, 7, 11);
      }
    },
    (p) => {
      p.strokeStyle = 'rgba(70,80,140,0.4)';
      // Each share places the foot of a rib across the half width of 25, so 0.7 starts at x +
      // 17.5. All ribs meet at the dome's tip, x and 130 up, and must follow it if the dome
      // changes.
      for (const share of [-0.7, -0.35, 0, 0.35, 0.7]) {
        p.lineWidth = 1;
        p.beginPath();
        p.moveTo(x + 25 * share, line - 100);
        p.quadraticCurveTo(x + 26 * share, line - 120, x, line - 130);
        p.stroke();
      }
    },
  );
  solid(
    pen,
    [x - 50, x + 52],
    alabaster,
    (p) => {
      // Three tiers, 54, 92 and 124 wide. Each reaches a few units into the next, for instance 77
      // against 84, so no sky shows between them.
      p.fillRect(x - 27, line - 103, 54, 26);
      p.fillRect(x - 46, line - 84, 92, 20);
      p.fillRect(x - 62, line - 70, 124, 40);
    },
    (p) => {
      p.fillStyle = 'rgba(72,44,90,0.65)';
      arcade(p, [x - 25, x + 25], line - 89, 2, 9, 6.2);
      arcade(p, [x - 44, x + 44], line - 72, 2.2, 8, 8);
      p.fillStyle = '#ffb45c';
      // These arches have their feet on the top of the outer wall, so their lower ends stay in
      // sight when that wall is painted.
      arcade(p, [x - 60, x + 60], wall, 3, 13, 9.2);
      floodlight(p, line - 84, line - 48, 0xffa850, 0.35);
    },
  );
  solid(
    pen,
    [x - 130, x + 130],
    { lit: 0xe0a068, shade: 0x54344e, rim: 'rgba(255,232,180,0.9)', from: -1 },
    (p) => {
      polygon(p, [x - 126, line], [x - 116, wall], [x + 118, wall], [x + 130, line]);
      // Towers run from px - 10 to px + 16 and rise 7 above the wall. The same four offsets return
      // below for their shadows, so change both lists together.
      for (const px of [-112, -60, 20, 96]) {
        p.fillRect(x + px - 10, wall - 7, 26, 70);
        // Gives four merlons, at -10, -3, 4 and 11, each 4 wide with gaps of 3. The last ends at
        // 15, just inside the tower's edge at 16.
        for (let k = -10; k < 14; k += 7) p.fillRect(x + px + k, wall - 11, 4, 5);
      }
      for (let px = -114; px < 116; px += 7) p.fillRect(x + px, wall - 4, 4, 5);
    },
    (p) => {
      for (let y = 4; y < 52; y += 5) {
        p.fillStyle = `rgba(70,34,54,${0.12 + 0.14 * random()})`;
        p.fillRect(x - 130, line - y, 260, 1.2);
      }
      p.fillStyle = 'rgba(60,28,56,0.35)';
      // A strip 6 wide begins exactly where the tower ends, as its shadow on the wall to the
      // right.
      for (const px of [-112, -60, 20, 96]) p.fillRect(x + px + 16, wall, 6, 60);
      floodlight(p, wall, line, 0xff9c48, 0.3);
    },
  );
}

/** A tower of the old town: square below, then eight-sided, then round, a gallery on every storey. */
function oldMinaret({ pen, line }: Scene, x: number): void {
  // The head of each storey is the foot of the next, 104 and then 152. Keep them equal, or the
  // tower shows a gap.
  const storeys = [
    [17, 0, 104],
    [12.5, 104, 152],
    [7.5, 152, 186],
  ] as const; // half width, foot and head above the barrier
  solid(
    pen,
    [x - 18, x + 34],
    { ...sandstone, lit: 0xf4be80, halo: 0.25 },
    (p) => {
      for (const [half, foot, head] of storeys) {
        shaft(p, x, line - foot, half, head - foot);
        // The gallery flares out by 7 on each side over the last 9 units below the head, and the
        // parapet that follows has the same full width.
        polygon(
          p,
          [x - half, line - head + 9],
          [x - half - 7, line - head],
          [x + half + 7, line - head],
          [x + half, line - head + 9],
        );
        p.fillRect(x - half - 7, line - head - 6, 2 * half + 14, 7);
      }
      // The dome has the half width of the top storey, 7.5. It reaches 188 + 19 = 207, and the rod
      // starts at 204, inside it.
      dome(p, x, line - 188, 7.5, 19, 1.2);
      stroke(p, 1.5, [x, line - 204], [x, line - 217]);
    },
    (p) => {
      for (const [half, foot, head] of storeys) {
        p.fillStyle = 'rgba(96,46,56,0.4)';
        for (let px = -half - 6; px < half + 6; px += 3.4) p.fillRect(x + px, line - head - 4, 1.4, 5);
        p.fillRect(x - half - 7, line - head + 1.5, 2 * half + 14, 1.4);
        // The bands keep 8 clear of the storey's foot and 14 clear of its head. The lowest storey
        // gets ten, from 8 to 89.
        for (let y = foot + 8; y < head - 14; y += 9) p.fillRect(x - half, line - y, 2 * half, 3.4);
        p.fillStyle = '#4c2848';
        arch(p, x, line - head + 40, half * 0.34, 26);
      }
    },
  );
}

/** A lotus of concrete lattice, far across the river. */
function latticeTower({ pen, line }: Scene, x: number): void {
  solid(
    pen,
    [x - 10, x + 10],
    { lit: 0xd8a0b0, shade: 0x6c4c84, rim: 'rgba(255,226,220,0.7)', from: -1, halo: 0.3 },
    (p) => {
      shaft(p, x, line, 9, 112, 6);
      // The bowl starts at the shaft's upper half width of 6, and at 110 rather than 112, so that
      // it overlaps the shaft's end.
      polygon(p, [x - 6, line - 110], [x - 11, line - 126], [x + 11, line - 126], [x + 6, line - 110]);
      p.fillRect(x - 5, line - 132, 10, 7);
      shaft(p, x, line - 130, 1.2, 18, 0.6);
    },
    (p) => {
      p.strokeStyle = 'rgba(60,36,90,0.5)';
      // Each stroke climbs 16 while the rows are 8 apart, so neighbouring pairs cross and form
      // diamonds instead of a stack of separate crosses.
      for (let y = 0; y < 112; y += 8) {
        stroke(p, 1, [x - 9, line - y], [x + 9, line - y - 16]);
        stroke(p, 1, [x + 9, line - y], [x - 9, line - y - 16]);
      }
    },
  );
}

/** One sail on a yard longer than the boat. */
function felucca({ pen }: Scene, x: number, y: number, size: number, side: -1 | 1): void {
  // The boat is drawn around its own origin, then moved, scaled and, for side -1, mirrored. The
  // save and restore keep that transform and the colours from whatever is painted next.
  pen.save();
  pen.translate(x, y);
  pen.scale(size * side, size);
  // The gradient's ends are in the boat's own units, so it shrinks with the sail.
  pen.fillStyle = fade(pen, -88, 0, '#e8ccb4', '#8c6c88');
  pen.beginPath();
  pen.moveTo(-15, -6);
  pen.quadraticCurveTo(10, -44, 30, -92);
  pen.quadraticCurveTo(42, -44, 30, -8);
  pen.quadraticCurveTo(8, -12, -15, -6);
  pen.fill();
  pen.strokeStyle = pen.fillStyle = '#2c1c40';
  // The yard spans 48 across and 91 up, about 103 long, against a hull of 74 from -34 to 40.
  stroke(pen, 1.8, [-17, -4], [31, -95]);
  stroke(pen, 2.2, [5, 0], [8, -54]);
  pen.beginPath();
  pen.moveTo(-34, -6);
  pen.quadraticCurveTo(0, 0, 40, -9);
  pen.quadraticCurveTo(30, 8, -20, 7);
  pen.fill();
  pen.restore();
}

/**
 * Paints from the sky forward, each step covering part of the one before, so the order of calls is
 * the depth of the scene. All parts draw from one random, and reordering them also changes their
 * details.
 */
function city(scene: Scene): void {
  const { pen, random, line } = scene;
  const water = line - 46;
  stars(pen, random, 290, 420);
  // Dust in the air holds the light of the town
  glow(pen, 330, line - 40, 460, 0xffa838, 0.6);
  glow(pen, 1140, line - 50, 400, 0xffb058, 0.5);
  // The halo goes down before the moon's disc and shares its centre, so the disc keeps its clear
  // edge.
  glow(pen, 860, 210, 170, 0xffe2b0, 0.5);
  pen.fillStyle = '#f4e2c2';
  fillDisc(pen, 860, 210, 44);
  const far: Light = { lit: 0x5c78bc, shade: 0x2c3c84, rim: 'rgba(255,220,180,0.4)', from: -1 };
  const panes = { colours: [0xffc47c], share: 0.36, strength: 0.45 };
  blocks(pen, random, { from: 560, to: 1560, foot: line, tall: [50, 84], wide: [22, 46], light: far, panes });
  latticeTower(scene, 770);
  mist(pen, line - 100, line, 0x5c80c8, 0.4);
  // The far town and the tower are already on the canvas when the river is laid from 46 above the
  // line. The boats come after it and so lie on top of the water.
  reflection(pen, water, line, 'rgba(8,44,110,0.5)');
  felucca(scene, 664, line - 28, 0.78, 1);
  felucca(scene, 884, line - 32, 0.6, -1);
  // The desert's edge, then the three, the farthest first
  solid(pen, [0, 640], { lit: 0xffb050, shade: 0x7c4458, rim: 'rgba(255,220,160,0.7)', from: -1 }, (p) => {
    p.beginPath();
    // The sand starts beyond the left edge and 50 up, higher than the river's 46, so it hides the
    // water there. It sinks to the line at 640 and leaves the river open to the right.
    p.moveTo(-10, line);
    p.lineTo(-10, line - 50);
    p.quadraticCurveTo(300, line - 62, 480, line - 44);
    p.quadraticCurveTo(580, line - 34, 640, line);
    p.fill();
  });
  pyramid(scene, 540, 70, 88, { ...sandstone, lit: 0xffc470 });
  pyramid(scene, 168, 180, 222, { ...sandstone, lit: 0xffcc64 });
  // Spans 274 to 526 and so overlaps both others, which end at 348 and begin at 470. Painted last
  // of the three, it stands in front.
  pyramid(scene, 400, 126, 160, { ...sandstone, lit: 0xffd070 }, 0.24);
  sphinx(scene, 360);
  // The point given to resized repeats the citadel's x and the line; move both together.
  resized(pen, [1134, line], 1.1, () => citadel(scene, 1134));
  const brick: Light = { lit: 0xa8685c, shade: 0x3c2448, rim: 'rgba(255,214,160,0.5)', from: -1 };
  blocks(pen, random, {
    from: 1250,
    to: 1560,
    foot: line,
    tall: [54, 112],
    wide: [36, 60],
    light: brick,
    panes: { ...panes, step: [11, 14], size: [5, 7] },
  });
  oldMinaret(scene, 1352);
  // No colour is passed to palm, so both styles are set beforehand.
  pen.fillStyle = pen.strokeStyle = '#0c1c44';
  for (const [x, tall, lean] of [
    [86, 150, 0.08],
    [262, 112, -0.06],
    [980, 96, 0.05],
    [1238, 150, -0.05],
    [1430, 176, 0.05],
  ] as const)
    palm(pen, x, line, tall, lean);
}

globalThis.paintings = paintPlace('cairo', {
  sky: [0x040c3c, 0x0c3490, 0x3c74c4, 0xffb468],
  crowd: { shade: 0x28183e, rim: 'rgba(255,212,140,0.7)', hairs: darkHair },
  boards: {
    colour: 0x5e4a30,
    trim: '#b8913a',
    // Two fans of five petals, mirrored by angle and longest in the middle. Each petal is drawn
    // straight up from its root and turned inside its own save and restore, or the turns would add
    // up.
    motif: (p) => {
      for (const x of [-54, 54]) {
        for (const [angle, long] of [
          [-1.05, 34],
          [-0.55, 46],
          [0, 54],
          [0.55, 46],
          [1.05, 34],
        ] as const) {
          p.save();
          p.translate(x, 34);
          p.rotate(angle);
          p.fillStyle = '#b8913a';
          p.beginPath();
          p.moveTo(0, 0);
          p.quadraticCurveTo(-12, -long * 0.6, 0, -long);
          p.quadraticCurveTo(12, -long * 0.6, 0, 0);
          p.fill();
          p.restore();
        }
      }
      p.fillStyle = '#3c5a8a';
      fillDisc(p, 0, 4, 11);
    },
  },
  floor: 0x7c5c4c,
  city,
});
