import type { CityScene } from '#core/tour/tourTypes';
import {
  cssColour,
  type LinearColour,
  linearToSrgb,
  mixLight,
  scaleLight,
  srgbToLinear,
  whiteLight,
} from '#paint/colours';
import { normaliseColour, parseColor } from '#paint/tourColours';

/** What a city's props are painted with: its palette, and what follows from it. Linear light. */
export interface PropColours {
  readonly primary: LinearColour;
  readonly accent: LinearColour;
  readonly light: LinearColour;
  readonly floor: LinearColour;
  readonly cloth: LinearColour; // of banners and bunting
  readonly neon: LinearColour;
}

export function propColours({ palette }: CityScene): PropColours {
  const [primary, accent, light, floor] = [palette.primary, palette.accent, palette.light, palette.floor].map(
    (text) => srgbToLinear(parseColor(text)),
  );
  return {
    primary,
    accent,
    light,
    floor,
    cloth: mixLight(primary, normaliseColour(primary), 0.22),
    neon: scaleLight(mixLight(normaliseColour(accent), whiteLight, 0.1), 0.55),
  };
}

/** For the brush. */
export const ink = (colour: LinearColour, shade = 1): string =>
  cssColour(linearToSrgb(scaleLight(colour, shade)));
