import { type Scene, Sprite, SpriteMaterial, type Texture } from 'three';
import { clientConfig } from '#clientConfig';
import { distance, type Vec3 } from '#core/maths/vec3';

const { ballTrail, fx } = clientConfig.visuals;
const cfg = fx.rimTrail;
const ghostCount = Math.ceil(ballTrail.maxMs / ballTrail.spacingMs);
const ghostsUsed = Math.max(1, Math.round(cfg.ms / cfg.spacingMs));
const tint = 0xc4ccd6;
const jumpPerMs = 0.05; // m; a faster ball was put somewhere else
const capacity = 256; // frames remembered

interface Sighting extends Vec3 {
  at: number; // ms
}

/** Pale, wavering ghosts of the ball after a stroke off the paddle's rim. */
export class RimTrail {
  readonly ghosts: readonly Sprite[];
  private until = Number.NEGATIVE_INFINITY;
  private shown = false;

  // Where the ball was: a ring of records, the oldest first.
  private readonly path: readonly Sighting[] = Array.from({ length: capacity }, () => ({
    at: 0,
    x: 0,
    y: 0,
    z: 0,
  }));
  private first = 0;
  private count = 0;

  constructor(scene: Scene, texture: Texture) {
    this.ghosts = Array.from({ length: ghostCount }, () => {
      const ghost = new Sprite(new SpriteMaterial({ map: texture, color: tint, depthWrite: false }));
      ghost.visible = false;
      return ghost;
    });
    scene.add(...this.ghosts);
  }

  start(now: number): void {
    this.until = now + cfg.ms;
  }

  clear(): void {
    this.count = 0;
    this.shown = false;
    for (const ghost of this.ghosts) ghost.visible = false;
  }

  update(now: number, ball: Readonly<Vec3>, ballVisible: boolean, scale: number): void {
    if (now >= this.until) {
      if (this.shown) this.clear();
      return;
    }
    this.shown = true;
    this.remember(now, ball, ballVisible);
    let newer = this.count - 1; // walks back in time with the ghosts
    for (let i = 0; i < ghostsUsed; i++) {
      const age = (i + 1) / ghostsUsed;
      const at = now - cfg.ms * age;
      while (newer > 0 && this.sighting(newer - 1).at > at) newer--;
      const ghost = this.ghosts[i];
      ghost.visible = newer > 0;
      if (ghost.visible) this.place(ghost, i, age, at, this.sighting(newer - 1), this.sighting(newer), scale);
    }
  }

  private place(
    ghost: Sprite,
    i: number,
    age: number,
    at: number,
    from: Sighting,
    to: Sighting,
    scale: number,
  ): void {
    const share = (at - from.at) / (to.at - from.at || 1);
    ghost.position.set(
      from.x + (to.x - from.x) * share + 0.02 * age * Math.cos(1.7 * i),
      from.y + (to.y - from.y) * share + 0.02 * age * Math.sin(2.3 * i),
      from.z + (to.z - from.z) * share,
    );
    ghost.scale.setScalar(cfg.size * (0.6 + 0.8 * age) * scale);
    ghost.material.opacity = cfg.opacity * (1 - age) ** 1.5;
  }

  private sighting(index: number): Sighting {
    return this.path[(this.first + index) % capacity];
  }

  private remember(now: number, ball: Readonly<Vec3>, ballVisible: boolean): void {
    if (!ballVisible || this.jumped(now, ball)) this.count = 0;
    if (!ballVisible) return;
    if (this.count === capacity) this.dropOldest();
    const newest = this.sighting(this.count++);
    newest.at = now;
    newest.x = ball.x;
    newest.y = ball.y;
    newest.z = ball.z;
    while (this.count > 2 && this.sighting(1).at < now - cfg.ms) this.dropOldest();
  }

  private jumped(now: number, ball: Readonly<Vec3>): boolean {
    if (this.count === 0) return false;
    const last = this.sighting(this.count - 1);
    return distance(ball, last) > jumpPerMs * Math.max(1, now - last.at);
  }

  private dropOldest(): void {
    this.first = (this.first + 1) % capacity;
    this.count--;
  }
}
