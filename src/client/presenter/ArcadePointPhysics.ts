import { newArcade } from '#core/match/arcadeRules';
import { type ArcadeFlags, usualRubbers } from '#core/match/matchRules';
import { PointPhysics } from '#core/match/PointPhysics';
import { measuredModel } from '#core/physics/artifact';
import type { PhysicsConfig } from '#core/physics/physicsConfig';
import type { ArcadeView } from '#wire/engineProtocol';

/** What the player's paddle reckons with in an arcade match: wind and slow motion change from point to point. */
export class ArcadePointPhysics {
  private readonly physics: PointPhysics;
  private readonly point = newArcade(0); // scratch

  constructor(config: PhysicsConfig, flags: ArcadeFlags) {
    this.physics = new PointPhysics(config, 'classic', measuredModel, usualRubbers, flags);
  }

  inForce({ wind, slow }: ArcadeView): PhysicsConfig {
    this.point.wind = wind;
    this.point.slow = slow;
    return this.physics.inForce(this.point).config;
  }
}
