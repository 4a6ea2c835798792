/**
 * The forces of the air on a ball, from fitted coefficients, with the stronger lift of arcade spin.
 *
 * Strokes and predictions ask for them hundreds of thousands of times within one tick. So the numbers of the profile
 * in use lie in one flat record, and nothing here allocates.
 */
import { clamp, detTanh } from '#core/maths/detMath';
import type {
  ArcadeSpinLayer,
  DragForm,
  FlightCoefficients,
  LiftForm,
  MeasuredProfile,
} from './measuredFlight';

/** The numbers of the profile in use, laid flat. */
const flown = {
  profile: null as MeasuredProfile | null,
  scale: 0.88, // game speed over real speed
  scaleSquared: 0.77,
  gravity: 9.81,
  radius: 0.02,
  viscosity: 1.5e-5,
  pressure: 0.1, // ρ·π·R² / 2m: force per coefficient and squared speed, by mass
  reMin: 0.1,
  reMax: 0.1,
  ratioMin: 0.1,
  ratioMax: 0.1,
};

/** What the forces of one moment are worked out from, in real units, and the acceleration in game units. */
export const moment = {
  ux: 0.1, // velocity through the air
  uy: 0.1,
  uz: 0.1,
  wx: 0.1, // spin
  wy: 0.1,
  wz: 0.1,
  lift: 0.1, // times ω × u: the lift as measured
  liftX: 0.1,
  liftY: 0.1,
  liftZ: 0.1,
  ax: 0.1,
  ay: 0.1,
  az: 0.1,
};

/** To be called before `aeroAcceleration` whenever the profile may have changed. */
export function useProfile(profile: MeasuredProfile): void {
  if (flown.profile === profile) return;
  const { air, ball, flight } = profile;
  flown.profile = profile;
  flown.scale = profile.timeScale;
  flown.scaleSquared = profile.timeScale * profile.timeScale;
  flown.gravity = air.gravity;
  flown.radius = ball.radius;
  flown.viscosity = air.kinematicViscosity;
  flown.pressure = (air.density * Math.PI * ball.radius * ball.radius) / (2 * ball.mass);
  const { reynolds, spinRatio } = flight.domain;
  flown.reMin = reynolds[0];
  flown.reMax = reynolds[1];
  flown.ratioMin = spinRatio[0];
  flown.ratioMax = spinRatio[1];
}

// One function for each of the two, because each then meets one kind of form, and the compiler keeps its numbers in
// registers.

function dragCoefficient(form: DragForm, speed: number, ratio: number): number {
  if (form.kind === 'const') return form.value;
  const { c, reRef, reScale, sRef } = form;
  const re = clamp((2 * flown.radius * speed) / flown.viscosity, flown.reMin, flown.reMax);
  return c[0] + (c[1] * (re - reRef)) / reScale + c[2] * (ratio - sRef);
}

function liftCoefficient(form: LiftForm, ratio: number): number {
  if (form.kind === 'slopeCap') return Math.min(form.slope * ratio, form.cap);
  return form.cap > 0 ? form.cap * detTanh((form.slope * ratio) / form.cap) : 0;
}

/** How much harder a heavy spin bites: 1 up to the knee, then growing with the square to its cap. */
export function heavySpinFactor(layer: ArcadeSpinLayer, spin: number): number {
  if (!(spin > layer.heavyKnee)) return 1;
  const over = (spin - layer.heavyKnee) / layer.heavySpan;
  return 1 + layer.heavyGain * Math.min(over * over, layer.heavyMax);
}

/** Fills the lift of `moment` with the arcade one. */
function liftArcade(layer: ArcadeSpinLayer): void {
  const { ux, uy, uz, wx, wy, wz, lift } = moment;
  const g = flown.gravity;
  // The lift of topspin, backspin and corkscrew, and that of sidespin, which is level.
  const topX = -wz * uy;
  const topY = wz * ux - wx * uz;
  const topZ = wx * uy;
  const sideX = wy * uz;
  const sideZ = -wy * ux;
  const gained = lift * layer.liftGain;
  let top = gained * heavySpinFactor(layer, Math.sqrt(wx * wx + wz * wz));
  let side = gained * layer.sideLiftGain * (1 + (heavySpinFactor(layer, Math.abs(wy)) - 1) * layer.sideHeavy);

  const sideCap = layer.sideCapG * g;
  const sideSquared = sideX * sideX + sideZ * sideZ;
  if (side * side * sideSquared > sideCap * sideCap) side = sideCap / Math.sqrt(sideSquared);

  const allX = top * topX + side * sideX;
  const allY = top * topY;
  const allZ = top * topZ + side * sideZ;
  const allSquared = allX * allX + allY * allY + allZ * allZ;
  const cap = layer.liftCapG * g;
  if (allSquared > cap * cap) {
    const shrink = cap / Math.sqrt(allSquared);
    top *= shrink;
    side *= shrink;
  }
  const upCap = layer.liftMaxG * g;
  if (top * topY > upCap) top = upCap / topY;

  moment.liftX = top * topX + side * sideX;
  moment.liftY = top * topY;
  moment.liftZ = top * topZ + side * sideZ;
}

/** Fills the acceleration of `moment` from its velocity and spin. */
function feelAir({ cd, cl, cdMax, clMax }: FlightCoefficients, arcade: ArcadeSpinLayer | null): void {
  const { ux, uy, uz, wx, wy, wz } = moment;
  const { scaleSquared, gravity, radius, pressure, ratioMin } = flown;
  const speedSquared = ux * ux + uy * uy + uz * uz;
  if (speedSquared <= 1e-12) {
    moment.ax = 0;
    moment.ay = -gravity * scaleSquared;
    moment.az = 0;
    return;
  }

  const speed = Math.sqrt(speedSquared);
  const cx = wy * uz - wz * uy;
  const cy = wz * ux - wx * uz;
  const cz = wx * uy - wy * ux;
  const cross = Math.sqrt(cx * cx + cy * cy + cz * cz);
  const ratio = (radius * cross) / speedSquared;
  const fittedRatio = clamp(ratio, ratioMin, flown.ratioMax);

  const drag = pressure * clamp(dragCoefficient(cd, speed, fittedRatio), 0, cdMax) * speed;
  if (cross <= 1e-9) {
    moment.ax = -drag * ux * scaleSquared;
    moment.ay = (-gravity - drag * uy) * scaleSquared;
    moment.az = -drag * uz * scaleSquared;
    return;
  }

  let coefficient = clamp(liftCoefficient(cl, fittedRatio), 0, clMax);
  if (ratio < ratioMin) coefficient *= ratio / ratioMin; // below the fit, lift fades to nothing
  const lift = (pressure * coefficient * speedSquared) / cross;
  moment.lift = lift;
  if (arcade) {
    liftArcade(arcade);
  } else {
    moment.liftX = lift * cx;
    moment.liftY = lift * cy;
    moment.liftZ = lift * cz;
  }
  moment.ax = (-drag * ux + moment.liftX) * scaleSquared;
  moment.ay = (-gravity - drag * uy + moment.liftY) * scaleSquared;
  moment.az = (-drag * uz + moment.liftZ) * scaleSquared;
}

/**
 * Fills the acceleration of `moment` with that of a ball moving and spinning so: gravity, drag and lift. All in game
 * units, the velocity as seen from the moving air. Kept small, so that the compiler takes it into the integrator.
 */
export function aeroAcceleration(
  profile: MeasuredProfile,
  vx: number,
  vy: number,
  vz: number,
  wx: number,
  wy: number,
  wz: number,
): void {
  const { scale } = flown;
  moment.ux = vx / scale;
  moment.uy = vy / scale;
  moment.uz = vz / scale;
  moment.wx = wx / scale;
  moment.wy = wy / scale;
  moment.wz = wz / scale;
  feelAir(profile.flight, profile.arcade);
}
