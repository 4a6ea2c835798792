/** The sun goes down behind the bay: the bare rock with its cable car, the figure with open arms on its peak. */
import { fillDisc } from '#paint/canvas';
import { cssColour, darken } from '#paint/colours';
import { fade, glow } from '../scenery';
import {
  darkHair,
  hill,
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

/**
 * `from: 1` puts the light on the right. The sun stands at x 770, so hills to the right of it need
 * `from: -1` instead, as the spread copies further down do.
 */
const rock: Light = { lit: 0xf09c70, shade: 0x4c3c7c, rim: 'rgba(255,232,180,0.95)', from: 1 };
const forest: Light = { lit: 0x4cb070, shade: 0x0c4c60, rim: 'rgba(255,236,160,0.8)', from: 1 };

/** Bare granite, streaked by rain, and the lower hill where the cable car sets off. */
function sugarloaf({ pen, random, line }: Scene): void {
  // Coordinates here are those of the picture, y downwards, so `line - 148` is 148 above the line.
  const top = line - 148;
  // The lower hill goes first: the two overlap between 470 and 524, and the rock has to stand in
  // front.
  solid(pen, [490, 640], forest, (p) => {
    p.beginPath();
    p.moveTo(470, line);
    p.bezierCurveTo(506, line - 52, 536, line - 74, 566, line - 73);
    p.bezierCurveTo(604, line - 72, 622, line - 30, 668, line);
    p.fill();
  });
  solid(
    pen,
    [350, 500],
    rock,
    (p) => {
      p.beginPath();
      p.moveTo(318, line);
      p.bezierCurveTo(362, line - 34, 362, line - 136, 416, top);
      p.bezierCurveTo(470, top - 4, 478, line - 58, 524, line);
      p.fill();
    },
    (p) => {
      for (let i = 0; i < 26; i++) {
        // Runs from 0 to 1, so the streaks fan out with the rock: from 392 to 448 near the top,
        // and from 352 to 494 at the foot.
        const t = i / 25;
        p.strokeStyle = random() < 0.5 ? 'rgba(40,22,60,0.3)' : 'rgba(255,190,150,0.14)';
        p.lineWidth = 1 + 2 * random();
        p.beginPath();
        p.moveTo(392 + 56 * t, top + 6 + random() * 34);
        p.quadraticCurveTo(372 + 92 * t, line - 80, 352 + 142 * t, line - 20 * random());
        p.stroke();
      }
      for (let i = 0; i < 130; i++) {
        p.fillStyle = i % 3 ? 'rgba(20,100,92,0.8)' : 'rgba(92,176,100,0.75)';
        // The power 1.5 crowds the bushes towards the foot: a draw of 0.5 gives a height of about
        // 20, not 29.
        fillDisc(p, 326 + random() * 198, line - 58 * random() ** 1.5, 3 + 4 * random());
      }
    },
  );
  // Stations, cable, cabin
  pen.fillStyle = '#4a2c4c';
  // The stations sit on the summits set by the curves above, near 416 and 566. These numbers are
  // written out, so a change to a summit has to be made here too.
  pen.fillRect(420, top - 3, 12, 6);
  pen.fillRect(559, line - 77, 12, 6);
  pen.strokeStyle = 'rgba(48,24,52,0.95)';
  pen.lineWidth = 1.5;
  pen.beginPath();
  pen.moveTo(432, top);
  pen.quadraticCurveTo(496, line - 98, 560, line - 76);
  pen.stroke();
  stroke(pen, 1.5, [492, line - 102], [492, line - 95]);
  pen.fillStyle = '#3a2040';
  pen.beginPath();
  pen.roundRect(480, line - 96, 25, 13, 5);
  pen.fill();
  pen.fillStyle = '#ffcf8a';
  pen.fillRect(484, line - 93, 17, 5);
}

/** Draped in stone, arms wide over the city. */
function redeemer({ pen, random, line }: Scene, x: number): void {
  // The figure is measured from `peak` and the slope from both `peak` and `line`, so a new height
  // for the summit takes the statue along.
  const peak = line - 84;
  const slope: Light = { ...forest, from: -1 };
  solid(
    pen,
    [x - 110, x + 120],
    slope,
    (p) => {
      p.beginPath();
      p.moveTo(x - 190, line);
      p.bezierCurveTo(x - 96, line - 22, x - 44, line - 74, x - 12, peak);
      p.lineTo(x + 13, peak);
      p.bezierCurveTo(x + 34, line - 60, x + 62, line - 44, x + 250, line);
      p.fill();
    },
    (p) => {
      // Bare rock under the summit, then forest
      for (let i = 0; i < 14; i++) {
        p.strokeStyle = i % 3 ? 'rgba(44,24,60,0.28)' : 'rgba(255,196,160,0.16)';
        // From -0.5 to 0.5, so the streaks spread from 12 to each side at the top to 45 at the
        // bottom.
        const t = i / 13 - 0.5;
        stroke(p, 2, [x + 24 * t, peak + 4 + 8 * random()], [x + 90 * t, line - 44]);
      }
      p.fillStyle = '#0c5c60';
      p.fillRect(x - 190, line - 47, 440, 50);
      // Discs of radius 5 to 8, every 8 pixels, turn the straight upper edge of the forest into
      // treetops.
      for (let at = x - 190; at < x + 250; at += 8)
        fillDisc(p, at, line - 47 + 5 * random(), 5 + 3 * random());
      p.fillStyle = 'rgba(120,200,110,0.4)';
      for (let i = 0; i < 90; i++) fillDisc(p, x - 150 + 330 * random(), line - 46 + 30 * random(), 2.4);
    },
  );
  const soapstone: Light = {
    lit: 0xfff0dc,
    shade: 0xa07890,
    rim: 'rgba(255,252,236,1)',
    from: -1,
    halo: 0.35,
  };
  solid(
    pen,
    [x - 20, x + 20],
    soapstone,
    (p) => {
      // The foot of the plinth reaches 2 below the peak, so that it is sunk in the rock.
      p.fillRect(x - 8.5, peak - 9, 17, 11);
      polygon(
        p,
        [x - 7.5, peak - 8],
        [x - 5.6, peak - 34],
        [x - 7.4, peak - 47],
        [x + 7.4, peak - 47],
        [x + 5.6, peak - 34],
        [x + 7.5, peak - 8],
      );
      // Sleeves hang wide at the wrists
      for (const side of [-1, 1]) {
        polygon(
          p,
          [x, peak - 50],
          [x + side * 30, peak - 49.5],
          [x + side * 30, peak - 42],
          [x + side * 16, peak - 41.5],
          [x + side * 5, peak - 36],
        );
        // The hands begin at 29, inside the sleeve that ends at 30, so that no gap opens at the
        // wrist. `side` mirrors each arm about `x`.
        polygon(
          p,
          [x + side * 29, peak - 48.6],
          [x + side * 35.5, peak - 47.6],
          [x + side * 35.5, peak - 45.8],
          [x + side * 29, peak - 45],
        );
      }
      p.beginPath();
      p.ellipse(x, peak - 55.5, 3.7, 4.9, 0, 0, 2 * Math.PI);
      p.fill();
      // The neck joins the head, which ends at `peak - 50.6`, to the robe, which begins at `peak -
      // 47`.
      p.fillRect(x - 2.2, peak - 52, 4.4, 5);
    },
    (p) => {
      p.strokeStyle = 'rgba(110,70,100,0.5)';
      for (const [from, to] of [
        [-3, -4.5],
        [0, 0.5],
        [3, 4.5],
      ] as const)
        stroke(p, 0.9, [x + from, peak - 44], [x + to, peak - 9]);
      for (const side of [-1, 1]) stroke(p, 0.8, [x + side * 8, peak - 46], [x + side * 28, peak - 46]);
    },
  );
}

/** Bare brick and paint, house upon house up the slope. */
function hillside({ pen, random, line }: Scene, from: number, to: number, tall: number): void {
  const paints = [0xff7c50, 0xffc04c, 0x3cb4cc, 0xf05c84, 0xffe0a0, 0x7cc070];
  // Height of the settlement at `x`: 0 at both ends and `tall` at the crest. The power 0.8 moves
  // the crest left of the middle, to about 42 per cent of the way. The clamp keeps the base from
  // going negative, which would give NaN.
  const rise = (x: number) =>
    tall * Math.sin(Math.PI * Math.min(1, Math.max(0, (x - from) / (to - from))) ** 0.8);
  // The green hill lies under the houses and rises higher than they do, to 1.24 times `tall` at
  // its middle point, so it shows above the roofs.
  solid(pen, [from, to], { ...forest, from: -1 }, (p) =>
    hill(
      p,
      line,
      [from, line],
      [from + 60, line - tall * 0.7],
      [(from + to) / 2, line - tall * 1.24],
      [to - 60, line - tall * 0.8],
      [to, line],
    ),
  );
  // Starts with the highest row, so that each lower one is painted over the feet of the one behind
  // it. Rows are 13 apart and houses 15 to 20 high.
  for (let y = tall; y > 0; y -= 13) {
    for (let x = from; x < to; x += 14 + random() * 9) {
      // Leaves out places above the curve. The step to the next `x` still draws its random number.
      if (rise(x) < y) continue;
      const paint = paints[Math.floor(random() * paints.length)];
      const [wide, high] = [15 + random() * 7, 15 + random() * 5];
      const top = line - y - random() * 5;
      // The whole house is filled in the dark tone first; the brighter one then covers its left 64
      // per cent. A house 20 wide gets 12.8 in the light and 7.2 in the shade.
      pen.fillStyle = cssColour(darken(paint, 0.36));
      pen.fillRect(x, top, wide, high);
      pen.fillStyle = cssColour(darken(paint, 0.72));
      pen.fillRect(x, top, wide * 0.64, high);
      pen.fillStyle = 'rgba(255,226,170,0.55)';
      pen.fillRect(x, top, wide * 0.64, 1.2);
      pen.fillStyle = random() < 0.55 ? '#ffd486' : '#3a2444';
      // Ends at 7.1 from the left, inside the bright front, which is at least 9.6 wide.
      pen.fillRect(x + 3.5, top + 5, 3.6, 4.6);
    }
  }
}

/**
 * Sun and far hills come first, then haze and water, then the two landmarks, the houses and the
 * palms, each over what was painted before. All share one `random`, so changing how often one part
 * draws changes the parts after it.
 */
function city(scene: Scene): void {
  const { pen, random, line } = scene;
  const shore = line - 44;
  glow(pen, 770, shore - 40, 470, 0xffc080, 0.75);
  pen.fillStyle = fade(pen, shore - 96, shore, '#ffc070', '#f87c50');
  // The disc reaches from `shore - 90` to `shore - 2`, within the stretch over which the colours
  // fade.
  fillDisc(pen, 770, shore - 46, 44);
  const back: Light = { lit: 0x74a8a0, shade: 0x346c94, rim: 'rgba(255,220,170,0.45)', from: 1 };
  // The far hills fall to the height of the shore at 740 and start again at 800, which leaves an
  // opening beneath the sun.
  solid(pen, [0, 600], back, (p) =>
    hill(
      p,
      line,
      [-60, line - 40],
      [40, line - 190],
      [150, line - 96],
      [250, line - 120],
      [340, line - 74],
      [520, line - 60],
      [660, line - 44],
      [740, line - 44],
    ),
  );
  solid(pen, [820, 1500], { ...back, from: -1 }, (p) =>
    hill(
      p,
      line,
      [800, line - 44],
      [900, line - 50],
      [985, line - 96],
      [1060, line - 58],
      [1240, line - 84],
      [1350, line - 196],
      [1440, line - 120],
      [1600, line - 90],
    ),
  );
  mist(pen, line - 130, line - 30, 0xffb884, 0.45);
  reflection(pen, shore, line, 'rgba(0,120,150,0.5)');
  pen.fillStyle = 'rgba(255,196,140,0.35)';
  for (let i = 0; i < 34; i++)
    pen.fillRect(700 + random() * 140, shore + 2 + random() * 16, 26 + random() * 40, 1.6);
  // Both helpers draw at their own size and are scaled here about a point on `line`, where their
  // hills have their foot.
  resized(pen, [470, line], 1.1, () => sugarloaf(scene));
  resized(pen, [1128, line], 1.16, () => redeemer(scene, 1128));
  hillside(scene, 1216, 1570, 132);
  hillside(scene, -140, 190, 100);
  // `palm` is given no colour, so both styles are set beforehand.
  pen.fillStyle = pen.strokeStyle = '#0c3c48';
  for (const [x, tall, lean] of [
    [238, 178, 0.1],
    [292, 132, -0.08],
    [1246, 150, 0.08],
    [1420, 190, -0.08],
  ] as const)
    palm(pen, x, line, tall, lean);
}

globalThis.paintings = paintPlace('rio', {
  sky: [0x0c4ca0, 0x3c94d0, 0xffb488, 0xffcc60],
  crowd: { shade: 0x38204c, rim: 'rgba(255,206,140,0.75)', hairs: darkHair },
  boards: {
    colour: 0x1f4140,
    trim: '#cfc8b8',
    motif: (p) => {
      p.lineWidth = 13;
      for (const y of [-28, 4, 36]) {
        p.beginPath();
        // Two full waves, each 96 long and 11 up and down. The first `lineTo` on an empty path
        // only sets the starting point, so no `moveTo` is needed.
        for (let x = -96; x <= 96; x += 4) p.lineTo(x, y + 11 * Math.sin((x / 96) * 2 * Math.PI));
        p.stroke();
      }
    },
  },
  floor: 0x8a6a54,
  quality: 0.72,
  city,
});
