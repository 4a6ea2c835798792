/** Which class draws which trail. */
import { clientConfig } from '#clientConfig';
import type { TrailKind, TrailStyle } from '#core/catalogue/lookTypes';
import type { OpponentFx } from '#core/tour/tourTypes';
import { OPPONENT_FX } from '#paint/opponentStyling';
import { ClockworkTrail } from './ClockworkTrail';
import { FirefliesTrail } from './FirefliesTrail';
import { FootraceTrail } from './FootraceTrail';
import { InkTrail } from './InkTrail';
import { ParticleTrail } from './ParticleTrail';
import { PeelTrail } from './PeelTrail';
import { opponentParticles, particleKinds } from './particleKinds';
import { RulerTrail } from './RulerTrail';
import { SilkTrail } from './SilkTrail';
import { SoapTrail } from './SoapTrail';
import { SonarTrail } from './SonarTrail';
import { SquadronTrail } from './SquadronTrail';
import { ToonTrail } from './ToonTrail';
import { TwisterTrail } from './TwisterTrail';
import type { Trail, TrailTargets } from './trail';
import { trailAtlas, trailPicture } from './trailTextures';
import { ZipTrail } from './ZipTrail';

/**
 * A common shape for classes whose constructors differ, so that the table below can treat them
 * alike.
 */
type Maker = (style: TrailStyle, targets: TrailTargets) => Trail;

/**
 * Read once when the module loads; the factors hold for the ball's own particle trails and an
 * opponent's alike.
 */
const { opacity, size } = clientConfig.visuals.looks.trail;

/**
 * For classes that take the style and the targets as they are. Further parameters keep their
 * defaults, so a ToonTrail made this way has the full form.
 */
const drawnBy = (TrailClass: new (...given: Parameters<Maker>) => Trail): Maker => {
  return (style, targets) => new TrailClass(style, targets);
};

/**
 * The style's kind chooses the atlas, cut into cells by 2. The trail's colours go through
 * unchanged.
 */
const particleLook = ({ kind, colors, additive }: TrailStyle) => ({
  colours: colors,
  picture: { picture: trailAtlas(kind), additive, cells: 2 },
  opacity,
  size,
});

/**
 * The argument chooses how the particles move, while the picture follows the style; the table
 * keeps the two alike by using the same name for both.
 */
const particles = (kind: keyof typeof particleKinds): Maker => {
  return (style, targets) =>
    new ParticleTrail(targets, particleKinds[kind], { ...particleLook(style), isStretched: false });
};

/**
 * The record type demands an entry for each kind, so a new kind doesn't compile until it has a
 * maker.
 */
const makers: Readonly<Record<TrailKind, Maker>> = {
  bubbles: particles('bubbles'),
  sparks: particles('sparks'),
  flames: particles('flames'),
  lightning: particles('lightning'),
  // Needs its own function because this constructor takes the targets first and a ready look
  // instead of a style.
  wind: (style, targets) => new TwisterTrail(targets, particleLook(style)),
  silk: drawnBy(SilkTrail),
  fireflies: drawnBy(FirefliesTrail),
  toon: drawnBy(ToonTrail),
  zip: drawnBy(ZipTrail),
  sonar: drawnBy(SonarTrail),
  squadron: drawnBy(SquadronTrail),
  ink: drawnBy(InkTrail),
  clockwork: drawnBy(ClockworkTrail),
  soap: drawnBy(SoapTrail),
  peel: drawnBy(PeelTrail),
  ruler: drawnBy(RulerTrail),
  footrace: drawnBy(FootraceTrail),
};

export function makeTrail(style: TrailStyle, targets: TrailTargets): Trail {
  // Every call makes a new trail, and whoever asked for it has to dispose of it.
  return makers[style.kind](style, targets);
}

/** What the ball draws after a computer opponent's stroke. */
export function makeOpponentTrail(
  { kind, colors, strength }: OpponentFx['trail'],
  targets: TrailTargets,
): Trail {
  // Strength 0 gives a width of 0.75, 0.5 gives 0.925 and 1 gives 1.1.
  const form = { simple: true, width: 0.75 + 0.35 * strength };
  if (kind === 'ribbon') return new SilkTrail({ colors }, targets, form);
  if (kind === 'streak') return new ToonTrail({ colors }, targets, form);
  // The two kinds with a class of their own are dealt with above; what remains are the kinds that
  // `opponentParticles` accepts. Opacity runs from `faint` at strength 0 to `full` at 1.
  const [faint, full] = OPPONENT_FX.fade;
  return new ParticleTrail(targets, opponentParticles(kind, strength), {
    colours: colors,
    picture: { picture: trailPicture('mote'), additive: true },
    opacity: faint + (full - faint) * strength,
    size,
    isStretched: true,
  });
}

/** The whirlwind of the arcade's tornado stroke, at full strength. */
export function makeArcadeTwister(targets: TrailTargets): Trail {
  // One colour for each of the three strands, the second also for the haze. Opacity and size are
  // fixed at 1 here, so the configured factors that weaken or resize the `wind` trail don't touch
  // this one.
  return new TwisterTrail(targets, {
    colours: [0xffd60a, 0xcfd9e8, 0xffe14d],
    picture: { picture: trailAtlas('wind'), additive: false, cells: 2 },
    opacity: 1,
    size: 1,
  });
}
