/*
 * Counts down between bursts and throws spent particles of the caller's pool out from one point,
 * so it makes no particles itself; the `flung` course then carries them until their life is over.
 */
import type { Particle, Sky } from './particles';

/** Every few seconds, a burst of one colour somewhere high in the sky. */
export class Fireworks {
  private nextInS = 0.6;

  step(particles: readonly Particle[], sky: Readonly<Sky>, dtS: number): void {
    this.nextInS -= dtS;
    if (this.nextInS > 0) return;
    this.nextInS = sky.chance.range(2, 4);
    this.burst(particles, sky);
  }

  private burst(particles: readonly Particle[], { air, chance, colours }: Readonly<Sky>): void {
    const arc = air.halfSpan * chance.range(-0.7, 0.7);
    const { inset } = particles[0];
    const y = air.bottom + chance.range(0.6, 0.8) * (air.topAt(arc, inset) - air.bottom);
    const colour = chance.pick(colours);
    const speed = chance.range(1.1, 1.6);
    // Takes at most half the pool: of 60 particles, 30, and fewer if not enough are spent.
    let left = particles.length / 2;
    for (const particle of particles) {
      if (particle.ageS < particle.lifeS) continue; // still flying
      if (--left < 0) return;
      const angle = chance.range(0, 2 * Math.PI);
      // The root spreads sparks evenly over the burst's area instead of crowding its middle.
      const own = speed * Math.sqrt(chance.range(0.1, 1));
      particle.arc = arc;
      particle.y = y;
      particle.inset = inset;
      particle.drift = own * Math.cos(angle);
      particle.climb = own * Math.sin(angle);
      particle.ageS = 0;
      particle.lifeS = chance.range(1.1, 1.7);
      particle.colour.copy(colour).multiplyScalar(chance.range(0.85, 1.1));
    }
  }
}
