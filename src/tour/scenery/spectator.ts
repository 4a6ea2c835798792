/**
 * One person who watches, down to the chest.
 *
 * Centimetres, with the chin at 0, 0. On the screen a head is hardly twenty pixels wide: a face is a few clear shapes,
 * and people differ by their outline, hair and clothes.
 */
import { fillDisc } from '#paint/canvas';
import { darken } from '#paint/colours';

export type Pen = CanvasRenderingContext2D;

export interface Spectator {
  readonly skin: number;
  readonly hair: number;
  readonly coat: number;
  readonly trim: number; // of collars, scarves and caps
  readonly hat: number;
  readonly pennant: readonly [field: number, band: number];
  readonly head: Head;
  readonly extra: 'glasses' | 'scarf' | 'collar' | null;
  readonly size: number; // 1 for a grown-up of middle height
  readonly gaze: number; // -1 left to 1 right
  readonly gesture: 'pennant' | 'cheer' | null;
}

/** How a colour looks in the light of the place. */
export interface Light {
  tone(colour: number): string;
  readonly rim: string; // of the lamps behind the rows
}

type Brush = Spectator & Light & { readonly pen: Pen };

interface Head {
  back(brush: Brush): void; // behind face and coat
  front?(brush: Brush): void; // over the face
}

const { PI } = Math;

export function paintSpectator(pen: Pen, spectator: Spectator, light: Light): void {
  const brush: Brush = { ...spectator, ...light, pen };
  const { tone, skin, head, extra, size, gaze, gesture } = brush;
  pen.translate(0, 25 * (1 - size)); // all sit on the same bench
  pen.scale(size, size);
  const side = gaze < 0 ? -1 : 1;
  if (gesture === 'pennant') wavePennant(brush, 11.5 * side);
  if (gesture) raiseArm(brush, side);
  if (gesture === 'cheer') raiseArm(brush, -side);

  head.back(brush);
  paintCoat(brush);
  pen.fillStyle = tone(darken(skin, 0.68));
  oval(pen, 0, 1.4, 3.3, 3.6); // the neck
  if (extra === 'scarf') paintScarf(brush);
  pen.fillStyle = tone(skin);
  oval(pen, 0, -6.2, 5.9, 7.2);
  head.front?.(brush);
  paintFeatures(brush);
}

function raiseArm({ pen, tone, skin, coat }: Brush, side: number): void {
  pen.strokeStyle = tone(coat);
  pen.lineWidth = 4.6;
  pen.beginPath();
  pen.moveTo(8.6 * side, 11);
  pen.quadraticCurveTo(14 * side, 3, 11.5 * side, -10);
  pen.stroke();
  pen.fillStyle = tone(skin);
  fillDisc(pen, 11.5 * side, -13.4, 2.7);
}

function wavePennant({ pen, tone, pennant: [field, band] }: Brush, x: number): void {
  const top = -37;
  pen.fillStyle = tone(0xa08a68);
  pen.fillRect(x - 1.1, top, 2.2, 26);
  for (const [colour, long] of [
    [field, 23],
    [band, 7],
  ]) {
    const drop = 0.22 * long;
    pen.fillStyle = tone(colour);
    pen.beginPath();
    pen.moveTo(x, top);
    pen.quadraticCurveTo(x + 0.35 * long, top - 0.1 * long, x + long, top + drop);
    pen.lineTo(x + long, top + 12 - drop);
    pen.quadraticCurveTo(x + 0.35 * long, top + 12 - 0.06 * long, x, top + 12);
    pen.fill();
  }
}

function paintCoat({ pen, tone, coat, trim, extra }: Brush): void {
  pen.fillStyle = tone(coat);
  pen.beginPath();
  pen.moveTo(-12, 30);
  pen.bezierCurveTo(-12.4, 6, -11, 4.4, -4, 2.4);
  pen.lineTo(4, 2.4);
  pen.bezierCurveTo(11, 4.4, 12.4, 6, 12, 30);
  pen.fill();
  if (extra !== 'collar') return;
  pen.fillStyle = tone(trim);
  pen.beginPath();
  pen.moveTo(-4.6, 2);
  pen.lineTo(0, 11);
  pen.lineTo(4.6, 2);
  pen.fill();
}

function paintScarf({ pen, tone, trim }: Brush): void {
  pen.strokeStyle = tone(trim);
  pen.lineWidth = 3.6;
  pen.beginPath();
  pen.arc(0, -1.6, 5.4, 0.12 * PI, 0.88 * PI);
  pen.moveTo(3, 4);
  pen.lineTo(4.6, 12);
  pen.stroke();
}

function paintFeatures({ pen, tone, extra, gaze, gesture }: Brush): void {
  const [white, dark] = [tone(0xf4ece2), tone(0x1a1210)];
  for (const eye of [-2.5, 2.5]) {
    pen.fillStyle = white;
    oval(pen, eye + 0.8 * gaze, -6.8, 1.5, 1.2);
    pen.fillStyle = dark;
    oval(pen, eye + 1.3 * gaze, -6.8, 0.9, 1.1);
  }
  pen.beginPath();
  pen.arc(gaze, -4, 2.3, 0.12 * PI, 0.88 * PI);
  if (gesture) {
    pen.fillStyle = white;
    pen.fill(); // a laugh
  }
  if (extra === 'glasses') {
    for (const eye of [-2.7, 2.7]) {
      pen.moveTo(eye + gaze + 2.2, -6.8);
      pen.arc(eye + gaze, -6.8, 2.2, 0, 2 * PI);
    }
  }
  pen.strokeStyle = dark;
  pen.lineWidth = 0.8;
  pen.stroke();
}

function oval(pen: Pen, x: number, y: number, w: number, h: number, turn = 0): void {
  pen.beginPath();
  pen.ellipse(x, y, w, h, turn, 0, 2 * PI);
  pen.fill();
}

/** The upper half of an oval. */
function dome(pen: Pen, y: number, w: number, h: number): void {
  pen.beginPath();
  pen.ellipse(0, y, w, h, 0, PI, 2 * PI);
  pen.fill();
}

/** With a bright edge on top. */
function skull({ pen, tone, rim }: Brush, colour: number, y: number, w: number, h: number): void {
  pen.fillStyle = rim;
  oval(pen, -0.4, y - 0.9, w, h);
  pen.fillStyle = tone(colour);
  oval(pen, 0, y, w, h);
}

const hairy = (brush: Brush): void => skull(brush, brush.hair, -8.3, 7, 7.8);

function parting({ pen, tone, hair, gaze }: Brush): void {
  const side = gaze < 0 ? -1 : 1;
  pen.fillStyle = tone(hair);
  oval(pen, -1.4 * side, -12.4, 5.7, 2.9, 0.3 * side);
}

function beard({ pen, tone, hair, skin, gaze }: Brush): void {
  pen.fillStyle = tone(hair);
  pen.beginPath();
  pen.ellipse(0, -5.4, 6, 7, 0, 0.04 * PI, 0.96 * PI);
  pen.fill();
  pen.fillStyle = tone(skin);
  oval(pen, gaze, -3, 2.9, 1.7);
}

function bald(brush: Brush): void {
  skull(brush, brush.skin, -8.2, 6.3, 7);
  brush.pen.fillStyle = brush.tone(0xb0aca4);
  for (const side of [-1, 1]) oval(brush.pen, 5.6 * side, -6.4, 1.5, 3);
}

export const heads = {
  short: { back: hairy, front: parting },
  long: {
    back(brush) {
      hairy(brush);
      oval(brush.pen, 0, -3.6, 8.2, 10.4);
    },
    front: parting,
  },
  bob: {
    back(brush) {
      hairy(brush);
      oval(brush.pen, 0, -6, 8.6, 7.8);
    },
    front({ pen, tone, hair }) {
      pen.fillStyle = tone(hair);
      dome(pen, -9.8, 6.6, 5.8);
    },
  },
  curls: {
    back: (brush) => skull(brush, brush.hair, -10.6, 9.2, 8.2),
    front({ pen, tone, hair }) {
      pen.fillStyle = tone(hair);
      oval(pen, 0, -13.2, 5.6, 2.6);
    },
  },
  bun: {
    back(brush) {
      hairy(brush);
      oval(brush.pen, 0, -17.6, 3.4, 3.2);
    },
    front: parting,
  },
  bearded: {
    back: hairy,
    front(brush) {
      beard(brush);
      parting(brush);
    },
  },
  bald: { back: bald },
  cap: {
    back: hairy,
    front({ pen, tone, trim, gaze }) {
      pen.fillStyle = tone(trim);
      dome(pen, -10.4, 7.1, 6.8);
      pen.fillRect(-7 + 2.4 * gaze, -11, 14, 2);
    },
  },
  hat: {
    back: hairy,
    front({ pen, tone, hat }) {
      pen.fillStyle = tone(hat);
      oval(pen, 0, -11.2, 11.4, 2.3);
      dome(pen, -11.4, 6.7, 6);
      pen.fillStyle = tone(darken(hat, 0.35));
      pen.fillRect(-6.6, -13, 13.2, 1.5);
    },
  },
  headscarf: {
    back(brush) {
      skull(brush, brush.trim, -8, 7.7, 8.4);
      oval(brush.pen, 0, 1, 7.4, 5.4);
    },
  },
} satisfies Record<string, Head>;
