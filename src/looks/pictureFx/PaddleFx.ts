/** What lives on a picture paddle: its lights glow, its rim thickens on a hit, a shimmer crosses it, sparks fly. */
import {
  AdditiveBlending,
  type Blending,
  type Color,
  NormalBlending,
  Sprite,
  SpriteMaterial,
  type SpriteMaterialParameters,
  Vector3,
} from 'three';
import { clientConfig } from '#clientConfig';
import type { PaddleFx as PaddleFxKind } from '#core/catalogue/lookTypes';
import { copyInto, type Vec3, vec } from '#core/maths/vec3';
import { chance } from '#looks/chance';
import { glowPictureTexture } from '#paint/pictureTextures';
import type { LooksTargets } from '#view/sceneLooks';
import { flashAfter, shimmerPlace, waveAt } from './fxEnvelopes';
import { outlineTexture, paddleMaskTexture, shimmerBandTexture, sparkTexture } from './fxTextures';
import { GlintPoints } from './GlintPoints';
import { OwnedGroup } from './OwnedGroup';
import type { PictureFxSpec } from './pictureFxSpecs';

const tuning = clientConfig.visuals.looks.pictureFx.paddle;
const ink = 0x0b0a12;
/**
 * Shared by all paddles. It holds nothing between sparks, since randomDirection overwrites it at
 * the start of each one.
 */
const way = new Vector3(); // scratch

/**
 * The optional hit is for effects that must launch something at the point of contact. The others
 * learn of a hit from sinceHitS alone.
 */
interface Effect {
  update(timeS: number, dtS: number, sinceHitS: number): void;
  hit?(at: Readonly<Vec3>, velocity: Readonly<Vec3> | null): void;
}

interface Stage {
  readonly group: OwnedGroup;
  readonly targets: LooksTargets;
  readonly racket: Sprite;
  readonly spec: PictureFxSpec<PaddleFxKind>;
}

/**
 * Owns the effect's parts and the clock since the last hit, and leaves the drawing to one of the
 * functions in effects. The racket sprite is borrowed: it is read on update and never disposed
 * here.
 */
export class PaddleFx {
  readonly fx: PaddleFxKind;
  private readonly group: OwnedGroup;
  private readonly effect: Effect;
  /**
   * Infinity means no hit yet: flashAfter then returns its base, and the sparks stay hidden.
   * Adding dtS leaves it infinite.
   */
  private sinceHitS = Number.POSITIVE_INFINITY;

  constructor(spec: PictureFxSpec<PaddleFxKind>, targets: LooksTargets, racket: Sprite) {
    this.fx = spec.fx;
    this.group = new OwnedGroup(targets.scene, `paddle-fx-${spec.fx}`);
    this.effect = effects[spec.fx]({ group: this.group, targets, racket, spec });
  }

  /** The velocity is the ball's after the hit, when known. */
  hit(at: Readonly<Vec3>, velocity: Readonly<Vec3> | null): void {
    this.sinceHitS = 0;
    this.effect.hit?.(at, velocity);
  }

  /** After the paddles have been placed. */
  update(timeS: number, dtS: number): void {
    // The clock advances before the effect runs, so the first frame after a hit sees an age of dtS
    // and not 0.
    this.sinceHitS += dtS;
    this.effect.update(timeS, dtS, this.sinceHitS);
  }

  dispose(): void {
    this.group.dispose();
  }
}

/**
 * The constructor reads this table only when a paddle effect is made, by which time the module has
 * been evaluated, so it may stand below the class.
 */
const effects: Readonly<Record<PaddleFxKind, (stage: Stage) => Effect>> = {
  glow: glowing,
  outline: outlined,
  shimmer: shimmering,
  spark: sparking,
};

/** A picture that lies exactly over the paddle's, wherever that moves. */
class Overlay {
  private readonly sprite: Sprite;
  private readonly racket: Sprite;

  constructor(
    { group, racket }: Stage,
    look: SpriteMaterialParameters,
    blending: Blending = AdditiveBlending,
  ) {
    // Opacity 0 keeps it unseen until the first show. It writes no depth, so it can't hide what is
    // drawn after it.
    const material = new SpriteMaterial({ ...look, opacity: 0, depthWrite: false, blending });
    this.sprite = new Sprite(group.own(material));
    this.racket = racket;
    group.root.add(this.sprite);
  }

  /**
   * The material's own colour object, so a change to it shows without being set back.
   */
  get colour(): Color {
    return this.sprite.material.color;
  }

  /**
   * The racket's placement is read afresh on each call, so this must follow the placing of the
   * paddles. A hidden racket hides its overlay too.
   */
  show(opacity: number): void {
    const { racket, sprite } = this;
    sprite.visible = racket.visible && opacity > 0;
    if (!sprite.visible) return;
    sprite.position.copy(racket.position);
    sprite.scale.copy(racket.scale);
    sprite.center.copy(racket.center);
    // Just after the racket in the drawing order, so a racket at 9 has its overlay at 9.2. The
    // sparks, at + 0.5, come later still.
    sprite.renderOrder = racket.renderOrder + 0.2;
    sprite.material.rotation = racket.material.rotation;
    sprite.material.depthTest = racket.material.depthTest;
    sprite.material.opacity = opacity;
  }
}

function glowing(stage: Stage): Effect {
  const { group, spec } = stage;
  const map = group.own(glowPictureTexture(spec.glow ?? '', true));
  const overlay = new Overlay(stage, { map, color: spec.accent });
  return {
    update(timeS, _dtS, sinceHitS) {
      // The wave is the base to which a hit's flash returns. With a base of 0.4, the light is 1
      // during the flash, 0.7 halfway through the fade and 0.4 after it; the intensity then scales
      // the result.
      overlay.show(tuning.glow.intensity * flashAfter(sinceHitS, waveAt(timeS, tuning.glow), tuning.glow));
    },
  };
}

function outlined(stage: Stage): Effect {
  const { hitMs: flashMs, fadeMs } = tuning.outline;
  const flash = { flashMs, fadeMs };
  // Normal blending, because dark ink would add almost no light and stay invisible with the
  // additive default.
  const overlay = new Overlay(stage, { map: stage.group.own(outlineTexture()), color: ink }, NormalBlending);
  // The base is 0, so the rim is hidden except for a while after a hit.
  return { update: (_timeS, _dtS, sinceHitS) => overlay.show(flashAfter(sinceHitS, 0, flash)) };
}

/** A band of light crosses the blade; its tint drifts through the rainbow. */
function shimmering(stage: Stage): Effect {
  const { group } = stage;
  const map = group.own(shimmerBandTexture());
  // The band runs over the whole sprite, and the alpha map cuts it to the blade.
  const overlay = new Overlay(stage, { map, alphaMap: group.own(paddleMaskTexture()) });
  return {
    update(timeS) {
      const place = shimmerPlace(timeS);
      overlay.show(place === null ? 0 : tuning.shimmer.opacity);
      if (place === null) return;
      // An offset moves the picture the opposite way, hence the minus. At place 0.5 the offset is
      // 0 and the band is in the middle; the crossing runs from 0.9 at place -0.4 towards -0.9 at
      // 1.4.
      map.offset.x = 0.5 - place;
      // The hue goes once round in 1 / 0.07, about 14 seconds.
      overlay.colour.setHSL((0.07 * timeS) % 1, 0.35, 0.85);
    },
  };
}

/** Sparks fly from a hit, most of them along with the ball. */
function sparking({ group, racket, targets, spec }: Stage): Effect {
  const { count, ms, speed, gravity, size } = tuning.spark;
  // The batch doesn't dispose its picture, so the texture is owned separately.
  const batch = group.own(new GlintPoints(count, group.own(sparkTexture()), spec.accent, 2));
  batch.points.visible = false;
  group.root.add(batch.points);
  // One set of sparks for all hits: a new hit relaunches all of them, even those still in flight.
  const sparks = Array.from({ length: count }, (_, slot) => ({
    slot,
    at: vec(),
    velocity: vec(),
    lifeS: 0,
    size: 0,
  }));
  return {
    hit(at, velocity) {
      const ballSpeed = velocity ? Math.hypot(velocity.x, velocity.y, velocity.z) : 0;
      for (const spark of sparks) {
        way.randomDirection();
        // The ball's direction is added at 0.7 of a unit to a random unit vector, so sparks lean
        // along with the ball but still scatter. The speed test prevents a division by nearly 0;
        // without a usable direction they lean upwards instead.
        if (velocity && ballSpeed > 0.1) way.addScaledVector(velocity, 0.7 / ballSpeed);
        else way.y += 0.7 * 0.3;
        way.y += 0.4;
        // The length is set last, so the leanings above change the direction and not the speed.
        way.setLength(chance.range(speed[0], speed[1]));
        copyInto(spark.velocity, way);
        copyInto(spark.at, at);
        // At most ms, which is why update may hide the whole batch at that age without cutting a
        // spark short.
        spark.lifeS = (chance.range(0.55, 1) * ms) / 1000;
        spark.size = chance.range(0.6, 1) * size;
      }
    },
    update(_timeS, dtS, sinceHitS) {
      batch.points.visible = 1000 * sinceHitS < ms;
      if (!batch.points.visible) return;
      for (const spark of sparks) {
        const { at, velocity } = spark;
        // The share of life left, which is also the opacity. A spark of 0.25 s has 0.6 left after
        // 0.1 s and is drawn at 0.4 + 0.36 = 0.76 of its size.
        const left = Math.max(0, 1 - sinceHitS / spark.lifeS);
        velocity.y -= gravity * dtS;
        at.x += velocity.x * dtS;
        at.y += velocity.y * dtS;
        at.z += velocity.z * dtS;
        batch.set(spark.slot, at, spark.size * (0.4 + 0.6 * left), left);
      }
      batch.points.material.depthTest = racket.material.depthTest;
      batch.points.renderOrder = racket.renderOrder + 0.5;
      batch.flush(targets);
    },
  };
}
