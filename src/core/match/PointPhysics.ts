/**
 * The physics of a match, point by point: wind and slow motion change between points, and each side's rubber and
 * the computer's blade have configs of their own.
 *
 * A variant is kept for some points after its own, because the caches of the flight and stroke code go by the identity
 * of a config. Variants are found by their values, so that a restored state finds the same ones.
 */

import { scale, type Vec3, vec } from '#core/maths/vec3';
import { withArcadeSpin } from '#core/physics/artifact';
import { type MeasuredProfile, type MeasuredSetup, measuredSetup } from '#core/physics/measuredFlight';
import { measuredTuning } from '#core/physics/measuredTuning';
import {
  derivedConstants,
  hybridRacketConfig,
  type PhysicsConfig,
  rubberConfig,
  scaleConfigTime,
} from '#core/physics/physicsConfig';
import { type ArcadeFlags, arcadeTuning, type RubberKind } from './matchRules';
import type { ArcadeState, EngineName } from './matchState';

export interface PhysicsVariant {
  readonly wind: Vec3; // m/s, before the time scale
  readonly slow: boolean;
  readonly config: PhysicsConfig;
  readonly dt: number; // s in a tick
  readonly bySide: readonly [PhysicsConfig, PhysicsConfig]; // with the side's rubber
  readonly computer: PhysicsConfig; // with the blade of a computer player
  readonly setup: MeasuredSetup | null; // null in the classic engine
}

const calm = vec();
const kept = 8; // variants

export class PointPhysics {
  readonly profile: MeasuredProfile | null; // null in the classic engine

  private readonly base: PhysicsConfig;
  private readonly engine: EngineName;
  private readonly rubbers: readonly [RubberKind, RubberKind];
  private readonly variants: PhysicsVariant[] = [];
  private latest: PhysicsVariant;

  constructor(
    config: PhysicsConfig,
    engine: EngineName,
    profile: MeasuredProfile,
    rubbers: readonly [RubberKind, RubberKind],
    arcade: ArcadeFlags | null,
  ) {
    const { swingScale } = config.racket;
    if (engine !== 'classic' && profile.timeScale !== 1 && profile.timeScale !== swingScale) {
      throw new Error(`profile time scale ${profile.timeScale} does not match the config's ${swingScale}`);
    }
    this.engine = engine;
    this.rubbers = rubbers;
    this.profile = profileFor(engine, profile);
    const withBall = arcade?.bigBall
      ? { ...config, ball: { ...config.ball, ...arcadeTuning.bigBall } }
      : config;
    this.base = engine === 'measured' ? hybridRacketConfig(withBall) : withBall;
    this.latest = this.variant(calm, false);
  }

  /** What is in force in the point that `arcade` describes; null for a match without arcade rules. */
  inForce(arcade: ArcadeState | null): PhysicsVariant {
    const wind = arcade ? arcade.wind : calm;
    const slow = arcade ? arcade.slow : false;
    if (!isVariant(this.latest, wind, slow)) this.latest = this.variant(wind, slow);
    return this.latest;
  }

  private variant(wind: Vec3, slow: boolean): PhysicsVariant {
    const known = this.variants.find((variant) => isVariant(variant, wind, slow));
    if (known) return known;
    const made = this.makeVariant(wind, slow);
    this.variants.push(made);
    if (this.variants.length > kept) this.variants.shift();
    return made;
  }

  private makeVariant(wind: Vec3, slow: boolean): PhysicsVariant {
    let config = this.base;
    if (wind.x !== 0 || wind.y !== 0 || wind.z !== 0) {
      config = { ...config, ball: { ...config.ball, wind: scale(wind, config.racket.swingScale) } };
    }
    if (slow) config = scaleConfigTime(config, arcadeTuning.slowMotion.speed);
    return {
      wind: { ...wind },
      slow,
      config,
      dt: derivedConstants(config).dt,
      bySide: [rubberConfig(config, this.rubbers[0]), rubberConfig(config, this.rubbers[1])],
      computer:
        this.engine === 'measured'
          ? { ...config, racket: { ...config.racket, ...measuredTuning.computer } }
          : config,
      setup: this.profile && measuredSetup(config, this.profile),
    };
  }
}

/** Only the measured engine lets heavy spin bite harder than in life. */
function profileFor(engine: EngineName, profile: MeasuredProfile): MeasuredProfile | null {
  if (engine === 'classic') return null;
  return engine === 'measured' ? withArcadeSpin(profile) : profile;
}

function isVariant(variant: PhysicsVariant, wind: Vec3, slow: boolean): boolean {
  const known = variant.wind;
  return variant.slow === slow && known.x === wind.x && known.y === wind.y && known.z === wind.z;
}
