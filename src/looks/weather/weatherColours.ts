/** The colours of each weather, made from the one that a look names. */
import { Color, MathUtils, SRGBColorSpace } from 'three';
import type { BackgroundFx } from '#core/catalogue/lookTypes';

const ownColours: Partial<Record<BackgroundFx, number>> = {
  leaves: 0xd9822b,
  smoke: 0x8c8c8c,
  fire: 0xff7a1a,
  steam: 0xe6edff,
};

const hsl = (h: number, s: number, l: number) => new Color().setHSL(h, s, l, SRGBColorSpace);

export function weatherColours(fx: BackgroundFx, named?: number): readonly Color[] {
  const accent = new Color(named ?? ownColours[fx] ?? 0xffffff);
  const { h, s, l } = accent.getHSL({ h: 0, s: 0, l: 0 }, SRGBColorSpace);
  switch (fx) {
    case 'embers':
      return [accent, new Color(0x7a1405)]; // cooled
    case 'leaves':
      return [accent, hsl(h - 0.05, Math.min(1, 1.05 * s), Math.max(0.12, 0.7 * l))];
    case 'confetti':
    case 'fireworks': {
      if (s < 0.15) return [0, 0.14, 0.55, 0.8].map((hue) => hsl(hue, 0.85, 0.6));
      const hues = fx === 'confetti' ? [0, 0.25, 0.5, 0.75] : [-0.06, -0.02, 0.02, 0.06];
      return hues.map((hue) => hsl(h + hue, Math.max(0.65, s), MathUtils.clamp(l, 0.5, 0.68)));
    }
    case 'bats':
      return [new Color(0x14101a).multiplyScalar(0.88).add(accent.multiplyScalar(0.04))];
    case 'lanterns':
      return [accent, new Color(0xffb050).lerp(accent, 0.3)]; // the paper and its light
    default:
      return [accent];
  }
}
