/** What lives on a picture table: light that breathes or flows, rings where the ball bounces, glints, vapour. */
import {
  AdditiveBlending,
  Mesh,
  MeshBasicMaterial,
  NormalBlending,
  PlaneGeometry,
  RepeatWrapping,
  type Texture,
} from 'three';
import { clientConfig } from '#clientConfig';
import type { TableFx as TableFxKind } from '#core/catalogue/lookTypes';
import { type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import { TableVapour } from '#looks/backgrounds/TableVapour';
import { chance } from '#looks/chance';
import { glowPictureTexture } from '#paint/pictureTextures';
import type { LooksTargets } from '#view/sceneLooks';
import {
  flashAfter,
  rippleOpacity,
  rippleSize,
  sparkleOpacity,
  sweepOpacity,
  sweepShare,
  waveAt,
} from './fxEnvelopes';
import { rippleRingTexture, rippleSpan, sparkleTexture, sweepBandTexture } from './fxTextures';
import { GlintPoints } from './GlintPoints';
import { OwnedGroup } from './OwnedGroup';
import type { PictureFxSpec } from './pictureFxSpecs';

const tuning = clientConfig.visuals.looks.pictureFx.table;
const { width, length, height } = basePhysicsConfig.table;

/** One frame, as the effects see it. */
interface Moment {
  /**
   * Effects get the same object on each frame, so they must read it during the update and not keep
   * it.
   */
  timeS: number;
  dtS: number;
  sinceBounceS: number;
  ball: Readonly<Vec3> | null; // null while there is none in sight
  viewSide: Side;
}

/**
 * Effects that need the place of a bounce implement bounce; for the others sinceBounceS is enough.
 */
interface Effect {
  update(now: Readonly<Moment>): void;
  bounce?(x: number, z: number): void;
}

interface Stage {
  readonly group: OwnedGroup;
  readonly targets: LooksTargets;
  readonly spec: PictureFxSpec<TableFxKind>;
}

type FlatPlane = Mesh<PlaneGeometry, MeshBasicMaterial>;

/**
 * Collects the state of the frame and passes it to the one effect that its kind selects. A bounce
 * or a change of side is stored at once but shows only on the next update.
 */
export class TableFx {
  readonly fx: TableFxKind;
  private readonly group: OwnedGroup;
  private readonly effect: Effect;
  private readonly now: Moment = {
    timeS: 0,
    dtS: 0,
    sinceBounceS: Number.POSITIVE_INFINITY,
    ball: null,
    viewSide: 0,
  };

  constructor(spec: PictureFxSpec<TableFxKind>, targets: LooksTargets) {
    this.fx = spec.fx;
    this.group = new OwnedGroup(targets.scene, `table-fx-${spec.fx}`);
    // The overlay getter depends on fx, so this has to come after fx is set.
    this.group.root.userData.tableOverlay = this.overlay; // counts as light of the table top
    this.effect = effects[spec.fx]({ group: this.group, targets, spec });
  }

  /** The ball may be behind it, and has to be drawn in its turn. */
  get coversBall(): boolean {
    return this.fx === 'smoke' || this.fx === 'fire' || this.fx === 'steam';
  }

  /** It lies over the whole table top, where no shadow falls then. */
  get overlay(): boolean {
    return this.fx === 'pulse' || this.fx === 'flow';
  }

  setViewSide(side: Side): void {
    this.now.viewSide = side;
  }

  bounce(x: number, z: number): void {
    this.now.sinceBounceS = 0;
    this.effect.bounce?.(x, z);
  }

  /**
   * The bounce clock advances before the effect runs, so a bounce is already dtS old when it is
   * first drawn.
   */
  update(timeS: number, dtS: number, ball: Readonly<Vec3> | null): void {
    const { now } = this;
    now.timeS = timeS;
    now.dtS = dtS;
    now.sinceBounceS += dtS;
    now.ball = ball;
    this.effect.update(now);
  }

  dispose(): void {
    this.group.dispose();
  }
}

const effects: Readonly<Record<TableFxKind, (stage: Stage) => Effect>> = {
  // Pulse and flow are the same effect with different waves; a speed of 0 keeps the picture still.
  pulse: (stage) => glowing(stage, tuning.pulse, 0),
  flow: (stage) => glowing(stage, tuning.flow, tuning.flow.uvPerS),
  ripple: rippling,
  sweep: sweeping,
  sparkle: sparkling,
  smoke: (stage) => steaming(stage, 'smoke'),
  fire: (stage) => steaming(stage, 'fire'),
  steam: (stage) => steaming(stage, 'steam'),
};

/**
 * A unit square laid flat with its face up. The turn about x puts the plane's own y along the
 * table's length, so callers scale x for width and y for length. Geometry and material go to the
 * group, but the map must be owned by the caller, as several planes may share it.
 */
function flatPlane(
  { group, spec }: Stage,
  map: Texture,
  above: number, // m over the table top
  renderOrder: number,
  blending: typeof AdditiveBlending | typeof NormalBlending = AdditiveBlending,
): FlatPlane {
  const material = new MeshBasicMaterial({
    map,
    color: spec.accent,
    transparent: true,
    opacity: 0,
    depthWrite: false,
    blending,
  });
  const plane = new Mesh(group.own(new PlaneGeometry(1, 1)), group.own(material));
  plane.rotation.x = -Math.PI / 2;
  // The small gap over the table top keeps the two surfaces from flickering through each other.
  plane.position.y = height + above;
  plane.renderOrder = renderOrder;
  group.root.add(plane);
  return plane;
}

/** The glowing parts of the picture breathe, and flash when the ball bounces. */
function glowing(stage: Stage, wave: typeof tuning.pulse | typeof tuning.flow, uvPerS: number): Effect {
  const map = stage.group.own(glowPictureTexture(stage.spec.glow ?? '', false));
  // The offset of a flowing picture runs past the edge, and without repeat the last row of pixels
  // would be smeared across the table.
  map.wrapS = RepeatWrapping;
  map.wrapT = RepeatWrapping;
  const plane = flatPlane(stage, map, 0.0008, 1);
  plane.scale.set(width, length, 1);
  return {
    update({ timeS, dtS, sinceBounceS }) {
      // The remainder keeps the offset small over a long game, and a repeating picture looks the
      // same after a whole turn. At 0.25 per second it would wrap every 4 seconds.
      map.offset.y = (map.offset.y + uvPerS * dtS) % 1;
      // The base wave differs between the two kinds, but the flash times come from the pulse
      // tuning for both.
      const light = flashAfter(sinceBounceS, waveAt(timeS, wave), tuning.pulse);
      plane.material.opacity = tuning.glowCap * light;
    },
  };
}

/** Rings where the ball bounces; the oldest one serves again. */
function rippling(stage: Stage): Effect {
  const map = stage.group.own(rippleRingTexture());
  // Each ring lies 0.0001 m over the one before, so overlapping rings don't flicker. An infinite
  // age makes rippleSize return null, which hides the ring until it is used.
  const rings = Array.from({ length: tuning.ripple.pool }, (_, i) => ({
    plane: flatPlane(stage, map, 0.0012 + 0.0001 * i, 1.2, NormalBlending),
    ageS: Number.POSITIVE_INFINITY,
  }));
  let next = 0;
  return {
    bounce(x, z) {
      // All rings live equally long, so going round the pool always takes the oldest. With four
      // rings the fifth bounce takes the first one again, even if it is still spreading.
      const ring = rings[next];
      next = (next + 1) % rings.length;
      ring.ageS = 0;
      ring.plane.position.x = x;
      ring.plane.position.z = z;
    },
    update({ dtS }) {
      for (const ring of rings) {
        ring.ageS += dtS;
        const size = rippleSize(ring.ageS);
        ring.plane.visible = size !== null;
        // Past its life the ring's opacity would come out negative, so it is skipped before that
        // is worked out.
        if (size === null) continue;
        // The bright line is narrower than the picture, so the plane is made larger to match. For
        // a size of 2 and a ball of 0.05 m, 0.1 / 0.88 gives a plane of about 0.114 m.
        const across = (size * stage.targets.ballSize) / rippleSpan;
        ring.plane.scale.set(across, across, 1);
        ring.plane.material.opacity = rippleOpacity(ring.ageS);
      }
    },
  };
}

/** A band of light that runs from end to end. */
function sweeping(stage: Stage): Effect {
  const plane = flatPlane(stage, stage.group.own(sweepBandTexture()), 0.0011, 1.1);
  return {
    update({ timeS }) {
      const share = sweepShare(timeS);
      plane.visible = share !== null;
      if (share === null) return;
      plane.scale.set(width, tuning.sweep.width * stage.targets.ballSize, 1);
      // The table's middle is at z = 0, so shares from 0 to 1 run from -length / 2 to length / 2.
      // A share of 0.25 is a quarter of the length before the middle.
      plane.position.z = (share - 0.5) * length;
      // The band fades in over the first sixth of the way and out over the last, so it doesn't pop
      // up at the ends.
      plane.material.opacity = sweepOpacity(share);
    },
  };
}

/** Glints all over the table, but none by the ball, which must be easy to see. */
function sparkling({ group, targets, spec }: Stage): Effect {
  const { count, lifeS, size, clear } = tuning.sparkle;
  const batch = group.own(new GlintPoints(count, group.own(sparkleTexture()), spec.accent, 4));
  batch.points.renderOrder = 1.3;
  group.root.add(batch.points);

  // The distance is measured flat, without the height, so a ball high in the air also clears the
  // glints beneath it.
  const isByBall = (at: Readonly<Vec3>, ball: Readonly<Vec3> | null) =>
    ball !== null && Math.hypot(at.x - ball.x, at.z - ball.z) < clear * targets.ballSize;
  const glints = Array.from({ length: count }, (_, slot) => ({
    slot,
    at: vec(0, height + 0.0015),
    ageS: 0,
    lifeS: 0,
    size: 0,
  }));
  // Starts a new life at a random place, 0.03 m or more from the edges. After four failed tries
  // the last place is kept even if it is by the ball; update then keeps the glint dark.
  const place = (glint: (typeof glints)[number], ball: Readonly<Vec3> | null) => {
    for (let tries = 0; tries < 4; tries++) {
      glint.at.x = chance.range(-1, 1) * (width / 2 - 0.03);
      glint.at.z = chance.range(-1, 1) * (length / 2 - 0.03);
      if (!isByBall(glint.at, ball)) break;
    }
    glint.ageS = 0;
    glint.lifeS = chance.range(lifeS[0], lifeS[1]);
    glint.size = chance.range(0.5, 1) * size;
  };
  for (const glint of glints) {
    place(glint, null);
    // Must follow place, which sets the age to 0.
    glint.ageS = chance.next() * glint.lifeS; // they don't all begin at once
  }
  return {
    update({ dtS, ball }) {
      for (const glint of glints) {
        glint.ageS += dtS;
        if (glint.ageS >= glint.lifeS) place(glint, ball);
        // Tested on each frame because the ball moves on after a glint has been placed. The glint
        // keeps ageing in the dark and shines again if the ball leaves before its life ends.
        const opacity = isByBall(glint.at, ball) ? 0 : sparkleOpacity(glint.ageS, glint.lifeS);
        batch.set(glint.slot, glint.at, glint.size * targets.ballSize, opacity);
      }
      batch.flush(targets);
    },
  };
}

function steaming({ group, targets, spec }: Stage, kind: 'smoke' | 'fire' | 'steam'): Effect {
  // The vapour gets the scene and not the group's root, so it is given back through its own
  // dispose, which the group calls.
  const vapour = group.own(new TableVapour(targets.scene, kind, spec.accent));
  return { update: ({ timeS, sinceBounceS, viewSide }) => vapour.update(timeS, sinceBounceS, viewSide) };
}
