/**
 * What a computer opponent brings to the table: a trail in its colours, bursts on its hits, a boss's aura, and
 * the painted paddle of a tour opponent.
 */
import { TOUR_PADDLE_COLOURS } from '#core/catalogue/tourPaddleColours';
import type { AiLevel, AiStyle } from '#core/opponent/aiProfile';
import type { OpponentFx, ShapeTrait, TourPersona } from '#core/tour/tourTypes';
import { colourBytes, colourFromBytes, cssColour } from './colours';
import { resolvePaddleStyle } from './lookStyles';
import { textHash32 } from './seeds';
import { parseColor } from './tourColours';

export const OPPONENT_FX = {
  strength: { easy: 0.45, medium: 0.6, hard: 0.75, pro: 0.9 },
  rival: 0.85, // factor for tour opponents below the boss
  boss: 1,
  quickColors: {
    easy: [0xbfefff, 0xffffff],
    medium: [0xa8b8ff, 0xe4e9ff],
    hard: [0xffd166, 0xfff1c4],
    pro: [0xff5fa2, 0xffd0e4],
  },
  steel: 0xcfe3ff, // for paddles without a colour of their own
  fade: [0.45, 0.7], // of a trail, from strength 0 to 1
  burstFx: {
    glowSize: 0.11, // m
    glowMs: 140,
    glowOpacity: 0.85,
    sparks: 9,
    maxSparks: 20,
    speed: 1.6, // m/s
    forward: 0.35, // share of the speed
    sparkMs: 200,
    sparkWidth: 0.006, // m
    streakS: 0.03,
    sparkOpacity: 0.9,
  },
  smashBurst: 1.6,
  signatureBurst: 2.2,
} as const;

const STYLE_TRAIL_KINDS: Readonly<Record<AiStyle, OpponentFx['trail']['kind']>> = {
  aggressive: 'streak',
  spin: 'motes',
  defensive: 'ribbon',
  balanced: 'glow',
};

const PADDLE_LAYOUTS = ['diagonal', 'band', 'chevron', 'edge', 'split'] as const;
export type PaddleLayout = (typeof PADDLE_LAYOUTS)[number];

export interface NationPaddleDesign {
  rubber: number;
  band: number;
  trim: number;
  handle: number;
  layout: PaddleLayout;
  lean: 1 | -1;
}

export function quickOpponentFx(difficulty: AiLevel, style: AiStyle = 'balanced'): OpponentFx {
  const strength = OPPONENT_FX.strength[difficulty];
  return ordinaryFx(style, OPPONENT_FX.quickColors[difficulty], strength);
}

export function tourOpponentFx(persona: TourPersona): OpponentFx {
  const { boss, style, difficulty } = persona;
  if (!boss) {
    return ordinaryFx(
      style,
      rivalTrailColours(persona),
      OPPONENT_FX.strength[difficulty] * OPPONENT_FX.rival,
    );
  }
  const colors = bossTrailColours(persona);
  return {
    ...ordinaryFx(style, colors, OPPONENT_FX.boss),
    signature: signatureAccent(boss.signature.shape),
    aura: colors[0],
    boss: true,
  };
}

function ordinaryFx(style: AiStyle, colors: readonly number[], strength: number): OpponentFx {
  return {
    trail: { kind: STYLE_TRAIL_KINDS[style], colors, strength },
    burst: { color: colors[0], strength },
    signature: null,
    aura: null,
    boss: false,
  };
}

function bossTrailColours({ paddle }: TourPersona): number[] {
  let base: number;
  let main: number | undefined;
  if (paddle.kind === 'nation') {
    base = parseColor(paddle.colors[0]);
  } else {
    const style = resolvePaddleStyle(paddle.id);
    const known = style !== resolvePaddleStyle('paddle-classic');
    base = known ? style.rubber : designTourLookPaddle(paddle.id).rubber;
    main = known ? style.aura : undefined;
  }
  main ??= vividColour(base, 0.62, OPPONENT_FX.steel);
  return [main, shadeColour(main, 0.45), 0xffffff];
}

/** The flag's colours, as light: near black and near white leave no trail. */
function rivalTrailColours({ paddle }: TourPersona): number[] {
  if (paddle.kind !== 'nation') return [OPPONENT_FX.steel];
  const colours = paddle.colors.map(parseColor).filter((colour) => {
    const [, saturation, lightness] = rgbToHsl(colour);
    return lightness >= 0.12 && !(lightness > 0.92 && saturation < 0.2);
  });
  if (colours.length === 0) return [0xffffff];
  return colours.map((colour) => shadeColour(vividColour(colour, 0.66, 0xffffff), 0.2));
}

export function bossAura(persona: TourPersona): { hex: number; css: string } {
  const hex = tourOpponentFx(persona).aura ?? 0xffd60a;
  return { hex, css: cssColour(hex) };
}

/** The hit that counts as a boss's signature; null for signatures that are not hits. */
function signatureAccent(shape: ShapeTrait): OpponentFx['signature'] {
  switch (shape) {
    case 'smash':
    case 'lob':
    case 'flick':
    case 'push':
      return { shape };
    case 'shortPush':
      return { shape: 'push' };
    case 'dropShot':
      return { shape: 'drop' };
    case 'float':
      return { shot: 'float' };
    case 'corkServe':
      return { shot: 'cork' };
    default:
      return null;
  }
}

/** How strong the burst of one hit is; a signature smash counts as the signature alone. */
export function accentBurstStrength(fx: OpponentFx, shape?: string | null, shot?: string | null): number {
  const { strength } = fx.burst;
  if (isSignatureHit(fx, shape, shot)) return strength * OPPONENT_FX.signatureBurst;
  return shape === 'smash' ? strength * OPPONENT_FX.smashBurst : strength;
}

function isSignatureHit({ signature }: OpponentFx, shape?: string | null, shot?: string | null): boolean {
  if (!signature) return false;
  return 'shape' in signature ? signature.shape === shape : signature.shot === shot;
}

/** A paddle in two or three flag colours; those too close to tell apart are pushed away from each other. */
export function designNationPaddle(country: string, colours: readonly string[]): NationPaddleDesign {
  const hash = textHash32(country.toUpperCase());
  const [rubber, flagBand, third] = colours.map(parseColor);
  const band =
    colourDistance(rubber, flagBand) < 90
      ? shadeColour(flagBand, isLightColour(rubber) ? -0.45 : 0.5)
      : flagBand;
  const flagTrim = third ?? shadeColour(band, isLightColour(band) ? -0.35 : 0.45);
  const trim =
    colourDistance(flagTrim, band) < 60 ? shadeColour(flagTrim, isLightColour(band) ? -0.5 : 0.55) : flagTrim;
  return {
    rubber,
    band,
    trim,
    handle: shadeColour(third ?? band, -0.35),
    layout: PADDLE_LAYOUTS[hash % PADDLE_LAYOUTS.length],
    lean: Math.floor(hash / 256) % 2 === 0 ? 1 : -1,
  };
}

/** A stand-by for a tour reward paddle that the catalogue doesn't hold. */
export function designTourLookPaddle(lookId: string): NationPaddleDesign {
  const { rubber, handle } = Object.hasOwn(TOUR_PADDLE_COLOURS, lookId)
    ? TOUR_PADDLE_COLOURS[lookId]
    : { rubber: 0x2a2a34, handle: 0x5a4632 };
  return {
    rubber,
    band: shadeColour(rubber, isLightColour(rubber) ? -0.4 : 0.45),
    trim: shadeColour(handle, 0.3),
    handle,
    layout: 'edge',
    lean: 1,
  };
}

/** The texture cache's key. */
export function paddleDesignKey({ rubber, band, trim, handle, layout, lean }: NationPaddleDesign): string {
  return `tour#nation:${rubber}.${band}.${trim}.${handle}:${layout}${lean}`;
}

/** Hue in turns, saturation and lightness, all 0 to 1. */
export function rgbToHsl(colour: number): [hue: number, saturation: number, lightness: number] {
  const [r, g, b] = colourBytes(colour).map((channel) => channel / 255);
  const max = Math.max(r, g, b);
  const range = max - Math.min(r, g, b);
  const lightness = max - range / 2;
  if (range === 0) return [0, 0, lightness];
  const sector =
    max === r ? (g - b) / range + (g < b ? 6 : 0) : max === g ? (b - r) / range + 2 : (r - g) / range + 4;
  return [sector / 6, range / (1 - Math.abs(2 * lightness - 1)), lightness];
}

export function hslToRgb(hue: number, saturation: number, lightness: number): number {
  const reach = saturation * Math.min(lightness, 1 - lightness);
  const channel = (offset: number) => {
    const k = (offset + hue * 12) % 12;
    return Math.round(255 * (lightness - reach * Math.max(-1, Math.min(k - 3, 9 - k, 1))));
  };
  return colourFromBytes(channel(0), channel(8), channel(4));
}

/** The hue at full strength and a given lightness; greys, which have no hue, give the fallback. */
function vividColour(colour: number, lightness: number, fallback: number): number {
  const [hue, saturation] = rgbToHsl(colour);
  return saturation < 0.1 ? fallback : hslToRgb(hue, Math.max(saturation, 0.7), lightness);
}

function eachChannel(colour: number, change: (channel: number) => number): number {
  const [r, g, b] = colourBytes(colour).map((channel) => Math.round(change(channel)));
  return colourFromBytes(r, g, b);
}

/** Toward white by a positive share, toward black by a negative one. */
function shadeColour(colour: number, share: number): number {
  return eachChannel(colour, (c) => (share >= 0 ? c + (255 - c) * share : c * (1 + share)));
}

export function colourDistance(a: number, b: number): number {
  const other = colourBytes(b);
  return colourBytes(a).reduce((sum, channel, i) => sum + Math.abs(channel - other[i]), 0);
}

function isLightColour(colour: number): boolean {
  const [r, g, b] = colourBytes(colour);
  return 0.299 * r + 0.587 * g + 0.114 * b > 150;
}
