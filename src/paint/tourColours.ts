/** The colours of a host city: how its palette and the time of day tint the room, the backdrop and the fog. */
import { clientConfig } from '#clientConfig';
import type { CityScene } from '#core/tour/tourTypes';
import type { TourTuning } from '#view/surround';
import {
  colourFromBytes,
  filterLight,
  type LinearColour,
  linearToSrgb,
  mixLight,
  scaleLight,
  srgbToLinear,
  whiteLight,
} from './colours';

/** Tints are linear light. */
export interface CityTints {
  wall: LinearColour;
  floor: LinearColour;
  backdrop: LinearColour;
  fog: LinearColour;
  fade: LinearColour;
  standIn: { top: number; bottom: number }; // 24-bit, until the backdrop's picture has loaded
  brightness: number; // of the time of day
}

/** The light's hue at full strength; white when there is no light to speak of. */
export function normaliseColour(light: LinearColour): LinearColour {
  const strongest = Math.max(...light);
  return strongest <= 0.0001 ? whiteLight : scaleLight(light, 1 / strongest);
}

/** "#rrggbb", "#rgb" or "rgb(r, g, b…"; any other text is grey. */
export function parseColor(text: string): number {
  const colour = text.trim().toLowerCase();
  if (/^#[0-9a-f]{6}$/.test(colour)) return Number.parseInt(colour.slice(1), 16);
  if (/^#[0-9a-f]{3}$/.test(colour)) return Number.parseInt(colour.slice(1).replace(/./g, '$&$&'), 16);
  const channels = /^rgba?\(\s*(\d{1,3})\s*,\s*(\d{1,3})\s*,\s*(\d{1,3})(?![\d.])/.exec(colour);
  if (!channels) return 0x808080;
  const [r, g, b] = channels.slice(1).map((channel) => Math.min(255, Number(channel)));
  return colourFromBytes(r, g, b);
}

export function tourPalette(
  scene: CityScene,
  fogBase: number,
  tuning: TourTuning = clientConfig.visuals.tour,
): CityTints {
  const { palette, timeOfDay } = scene;
  const primary = srgbToLinear(parseColor(palette.primary));
  const floorColour = srgbToLinear(parseColor(palette.floor));
  const light = srgbToLinear(parseColor(palette.light));
  const { brightness, lightTint } = tuning.timeOfDay[timeOfDay] ?? tuning.timeOfDay.day;

  const lamp = mixLight(whiteLight, normaliseColour(light), lightTint);
  const surface = (colour: LinearColour, share: number, factor: number) =>
    scaleLight(filterLight(mixLight(whiteLight, normaliseColour(colour), share), lamp), factor);
  const fog = scaleLight(mixLight(srgbToLinear(fogBase), primary, tuning.fogMix), brightness);
  return {
    wall: surface(primary, tuning.wallTint, brightness),
    floor: surface(floorColour, tuning.floorTint, brightness * tuning.floorDim),
    backdrop: scaleLight(
      mixLight(whiteLight, normaliseColour(light), tuning.backdropLightTint),
      tuning.backdropDim * brightness,
    ),
    fog,
    fade: scaleLight(mixLight(primary, fog, 0.5), 0.8),
    standIn: {
      top: linearToSrgb(scaleLight(mixLight(primary, light, 0.15), 0.6 * brightness)),
      bottom: linearToSrgb(scaleLight(primary, 0.45 * brightness)),
    },
    brightness,
  };
}
