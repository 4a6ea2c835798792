/** Tiled roofs that sag toward their eaves and rise at the corners. */
import type { Pen } from '../scenery';
import { type Light, solid } from './kit';

interface FlaredRoof {
  x: number; // its middle
  eaves: number; // where the eaves are in their middle, px from the top of the picture
  half: number; // from the middle to a corner
  ridge: number; // half the length of the ridge; next to nothing on a pointed roof
  tall: number;
  lift: number; // how far the corners rise
}

/** A point on the slope: `side` from -1 at the left edge to 1, `down` from 0 at the ridge to 1 at the eaves. */
function onRoof({ x, eaves, half, ridge, tall, lift }: FlaredRoof, side: number, down: number) {
  const out = 0.45 * down + 0.55 * down ** 1.9;
  const rise = lift * side ** 4 * down ** 3;
  const drop = 1 - (1 - down) ** 1.55;
  return [x + side * (ridge + (half - ridge) * out), eaves - tall + tall * drop - rise] as const;
}

const steps = [0, 0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1];

/** `tiles` is the colour of the furrows between the rows of tiles, `apart` their distance at the eaves. */
export function flaredRoof(pen: Pen, roof: FlaredRoof, light: Light, tiles: string, apart = 4): void {
  const { x, half } = roof;
  // Thickest at the corners, or these end in whiskers
  const eaves = (p: Pen, thick: number) => {
    for (const step of steps) {
      const side = 2 * step - 1;
      const [px, py] = onRoof(roof, side, 1);
      p.lineTo(px, py + thick * side ** 2);
    }
  };
  solid(
    pen,
    [x - half, x + half],
    light,
    (p) => {
      p.beginPath();
      for (const down of steps) p.lineTo(...onRoof(roof, -1, down));
      eaves(p, 2.6);
      for (const up of steps) p.lineTo(...onRoof(roof, 1, 1 - up));
      p.fill();
    },
    (p) => {
      p.strokeStyle = tiles;
      p.lineWidth = apart * 0.32;
      const rows = Math.round(half / apart);
      for (let row = -rows; row <= rows; row++) {
        p.beginPath();
        for (const down of steps) p.lineTo(...onRoof(roof, row / rows, down));
        p.stroke();
      }
      // The ends of the tiles, in their own shadow
      p.lineWidth = 2.4;
      p.beginPath();
      eaves(p, 1.6);
      p.stroke();
    },
  );
}
