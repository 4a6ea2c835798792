/** Snow, sparks, bats and the like in front of the backdrop: one draw call, and one more where they shine. */
import { Color, type Scene, type Texture, Vector3 } from 'three';
import { Rng } from '#core/maths/Rng';
import { PictureBatch } from '#looks/PictureBatch';
import { type Airspace, farthestInset, nearestInset, placeOnWall } from './Airspace';
import { Fireworks } from './Fireworks';
import { type Drawn, type Particle, type Sky, within } from './particles';
import { weatherColours } from './weatherColours';
import { type WeatherFx, type WeatherKind, weatherKinds } from './weatherKinds';
import { type WeatherSprite, weatherTexture } from './weatherSprites';

const order = -9; // right after the backdrop
const longestStepS = 0.1; // a stall flings nothing about

export class WeatherParticles {
  readonly count: number;

  private readonly kind: WeatherKind;
  private readonly sky: Sky;
  private readonly particles: readonly Particle[];
  private readonly fireworks: Fireworks | null;
  private readonly textures: Texture[] = [];
  private readonly batch: PictureBatch;
  private readonly halos: PictureBatch | null;
  private isFilled = false;

  constructor(scene: Scene, air: Airspace, fx: WeatherFx, accent: number | undefined, isLow: boolean) {
    const kind = weatherKinds[fx];
    this.kind = kind;
    this.sky = { air, colours: weatherColours(fx, accent), chance: new Rng(7936), timeS: 0 };
    this.fireworks = fx === 'fireworks' ? new Fireworks() : null;
    const count = kind.count[isLow ? 1 : 0];
    this.count = count;
    // Each call notes its texture, so that `dispose` frees the one of the halos too.
    const batch = (sprite: WeatherSprite, additive = false) => {
      const picture = weatherTexture(sprite);
      this.textures.push(picture);
      return new PictureBatch(scene, count, { picture, order, additive });
    };
    this.batch = batch(kind.sprite, kind.additive);
    this.halos = kind.shines ? batch('dot', true) : null;
    // Every particle needs a `Color` of its own: the spread copies references, and a shared one
    // would recolour them all at once.
    this.particles = Array.from({ length: count }, (_, slot) => ({ ...unborn, slot, colour: new Color() }));
  }

  /** Fills the air at first; later, what flies keeps its place. */
  layout(): void {
    // `start` reads the bounds of the airspace, so that must be laid out before this runs.
    if (!this.isFilled) for (const particle of this.particles) this.start(particle, true);
    this.isFilled = true;
  }

  /**
   * Sets what all kinds share, then gives the course the last word: `crossing`, for one, replaces
   * the random arc when a later bat comes in.
   */
  private start(particle: Particle, isFirst: boolean): void {
    const { kind, sky } = this;
    const { air, chance, colours } = sky;
    particle.arc = chance.range(-air.halfSpan, air.halfSpan);
    particle.inset = chance.range(nearestInset, farthestInset);
    particle.size = within(chance, kind.size);
    particle.phase = chance.range(0, 2 * Math.PI);
    // Mixed kinds go round the palette by slot, so a particle keeps its colour when it starts
    // again: with four colours, slot 6 gets index 2.
    particle.colour.copy(colours[kind.isMixed ? particle.slot % colours.length : 0]);
    kind.course.start(particle, sky, isFirst);
  }

  step(dtS: number, viewSign: 1 | -1): void {
    const { sky, kind, particles } = this;
    // After a stall of 2 s everything moves on by only 0.1 s, clock and fireworks included, so
    // they stay in step.
    const stepS = Math.min(dtS, longestStepS);
    sky.timeS += stepS;
    // Comes before the moves, so that new sparks already fly in this frame.
    this.fireworks?.step(particles, sky, stepS);
    this.batch.begin();
    this.halos?.begin();
    for (const particle of particles) {
      // One that has gone starts again in its own slot and is drawn at once, so the count stays
      // the same.
      if (!kind.course.move(particle, sky, stepS)) this.start(particle, false);
      this.draw(particle, viewSign);
    }
    this.batch.end();
    this.halos?.end();
  }

  /**
   * Fills the shared `drawn` from the particle, lets `look` alter it and passes the result to the
   * batches. Each field is set anew, or what `look` did to one particle would show on the next.
   */
  private draw(particle: Particle, viewSign: 1 | -1): void {
    const { sky, kind, halos } = this;
    drawn.arc = particle.arc;
    drawn.y = particle.y;
    drawn.size = particle.size;
    drawn.width = 1;
    drawn.height = 1;
    drawn.turn = particle.turn;
    drawn.opacity = 1;
    drawn.colour.copy(particle.colour);
    kind.look(drawn, particle, sky);

    const { arc, y, size, width, height, turn, colour } = drawn;
    const opacity = drawn.opacity * edgeFade(sky.air, arc, y);
    placeOnWall(arc, y, particle.inset, viewSign, place);
    this.batch.add(place, size * width, size * height, turn, colour, opacity);
    if (!halos) return;
    // Swings between 0.7 and 1; the phase keeps neighbours from flickering together.
    const flicker = 0.85 + 0.15 * Math.sin(2.6 * sky.timeS + particle.phase);
    // Needs a second colour in the palette of any kind that shines.
    halos.add(place, 1.7 * size, 1.7 * size, 0, sky.colours[1], 0.32 * opacity * flicker);
  }

  dispose(): void {
    this.batch.dispose();
    this.halos?.dispose();
    for (const texture of this.textures) texture.dispose();
  }
}

/** Nothing comes or goes at once: 1 inside, 0 at the borders of the air. */
function edgeFade({ halfSpan, bottom, top }: Airspace, arc: number, y: number): number {
  // Full from 0.4 m inside the side edges: with a half span of 3, an arc of 2.8 gives 0.5. At the
  // edge it is 0, which hides the jump when a course wraps an arc round.
  const beside = Math.min(1, Math.max(0, (halfSpan - Math.abs(arc)) / 0.4));
  const above = Math.min(1, Math.max(0, (y - bottom) / 0.2));
  const below = Math.min(1, Math.max(0, (top - y) / 0.2));
  return beside * above * below;
}

const unborn: Omit<Particle, 'slot' | 'colour'> = {
  arc: 0,
  y: 0,
  inset: 0,
  across: 0,
  up: 0,
  drift: 0,
  climb: 0,
  turn: 0,
  spin: 0,
  size: 0,
  phase: 0,
  ageS: 0,
  lifeS: 0,
};
const drawn: Drawn = { arc: 0, y: 0, size: 0, width: 1, height: 1, turn: 0, opacity: 1, colour: new Color() };
const place = new Vector3();
