/**
 * The physics artifact: what the calibration hands over, and the rules it must keep before the game believes it.
 *
 * Texts are carried along for people to read; only the numbers and the few words tested here have an effect.
 */
import { rubberKinds } from '#core/match/matchRules';

/**
 * Both ends may be equal, which makes a range of one point. The unit is neither checked nor
 * compiled.
 */
export interface ArtifactRange {
  readonly min: number;
  readonly max: number;
  readonly unit: string;
}

interface ContactDomain {
  readonly unAbs: ArtifactRange; // approach speed along the normal
  readonly utAbs: ArtifactRange; // slip speed at the contact point
}

/**
 * `en` and `alpha` hold exactly three numbers each and must match the measured racket when the
 * artifact brings its measurements along.
 */
export interface ArtifactRubber {
  readonly status: string;
  readonly en: readonly number[];
  readonly alpha: readonly number[];
  readonly features: string;
  readonly domain: ContactDomain;
  readonly source: string;
}

export interface PhysicsArtifact {
  readonly schemaVersion: number;
  readonly id: string;
  readonly status: string;
  readonly provenance: string;
  readonly checksum: string; // written by the calibration, carried unchecked
  readonly unitsFrame: string;
  readonly ball: { readonly mass: number; readonly radius: number };
  readonly integrator: { readonly kind: string; readonly substeps: number; readonly tickHz: number };
  readonly flight: {
    readonly status: string;
    readonly convention: string;
    readonly spinRatio: string;
    /**
     * With form 'const' the engine takes c[0] and ignores the three reference values.
     */
    readonly cd: {
      readonly form: string;
      readonly c: readonly number[];
      readonly reRef: number;
      readonly reScale: number;
      readonly sRef: number;
    };
    readonly cl: { readonly form: string; readonly k: number; readonly cap: number; readonly max: number };
    readonly cdMax: number;
    readonly rho: number; // kg/m³
    readonly nu: number; // m²/s
    readonly gravity: number; // m/s²
    readonly spinDecay: { readonly model: string; readonly tau: number; readonly calibrated: boolean };
    readonly domain: { readonly re: ArtifactRange; readonly s: ArtifactRange };
  };
  readonly table: {
    readonly status: string;
    readonly model: string;
    readonly en: { readonly features: string; readonly c: readonly number[] };
    readonly mu: number;
    readonly sideKick: number;
    readonly domain: ContactDomain;
    readonly source: string;
  };
  readonly rubbers: {
    readonly inverted: ArtifactRubber;
    readonly shortPips: ArtifactRubber;
    readonly longPips: ArtifactRubber;
    readonly anti: ArtifactRubber;
  };
  readonly categoryMap: {
    readonly inverted: string;
    readonly shortPips: string;
    readonly longPips: string;
    readonly anti: string;
  }; // which measured racket stands for each rubber
  /**
   * Optional: without it the category map can't be checked against anything, so each entry just
   * has to be a string.
   */
  readonly measuredEquipment?: {
    readonly [racket: string]: { readonly en: readonly number[]; readonly alpha: readonly number[] };
  };
}

/**
 * The blocks whose fields the rules below read without a guard, so their presence is settled
 * first.
 */
const blocks = ['ball', 'integrator', 'flight', 'table', 'rubbers', 'categoryMap'] as const;

/**
 * Number.isFinite doesn't convert, so a missing value, null or the text '1' fails here as surely
 * as NaN does.
 */
function isPositive(value: number): boolean {
  return Number.isFinite(value) && value > 0;
}

/**
 * `count` is the least length. Extra values are allowed, but they must be finite as well.
 */
function areFinite(values: readonly number[] | undefined, count: number): boolean {
  return Array.isArray(values) && values.length >= count && values.every(Number.isFinite);
}

/**
 * Stricter than areFinite: four finite numbers fail here.
 */
function isTriple(values: readonly number[] | undefined): boolean {
  return areFinite(values, 3) && values?.length === 3;
}

/**
 * Zero is a fair lower end, and min may equal max. A missing range counts as broken instead of
 * throwing.
 */
function isOrdered(range: ArtifactRange | undefined): boolean {
  if (!range || !Number.isFinite(range.min) || !Number.isFinite(range.max)) return false;
  return range.min >= 0 && range.min <= range.max;
}

/** Every rule that the artifact breaks, as a plain message; empty when it may be loaded. */
export function validateArtifact(artifact: PhysicsArtifact): string[] {
  const missing = blocks.filter((block) => !artifact[block]);
  // Stops here because the rules below would throw on a missing block. All missing blocks are
  // named, but nothing else is tested until they are there.
  if (missing.length > 0) return missing.map((block) => `${block} missing`);

  const problems: string[] = [];
  // Collects instead of throwing, so one run reports everything. The condition is worked out
  // before the call, which is why the rules reach into nested parts with `?.`.
  const rule = (kept: boolean, message: string) => {
    if (!kept) problems.push(message);
  };
  const ordered = (name: string, range: ArtifactRange | undefined) =>
    rule(isOrdered(range), `${name} must be an ordered finite range >= 0`);
  const { ball, integrator, flight, table } = artifact;

  rule(artifact.schemaVersion === 1, 'schemaVersion must be 1');
  rule(artifact.unitsFrame === 'game-SI', 'unitsFrame must be game-SI');
  rule(
    integrator.kind === 'rk2-midpoint' || integrator.kind === 'rk4',
    'integrator.kind must be rk2-midpoint or rk4',
  );
  rule(
    Number.isInteger(integrator.substeps) && integrator.substeps >= 1,
    'integrator.substeps must be an integer >= 1',
  );
  // A missing flight.cl gives undefined for its max, which isPositive turns into an ordinary
  // message.
  const positives: readonly (readonly [string, number])[] = [
    ['ball.radius', ball.radius],
    ['ball.mass', ball.mass],
    ['flight.rho', flight.rho],
    ['flight.nu', flight.nu],
    ['flight.gravity', flight.gravity],
    ['flight.cdMax', flight.cdMax],
    ['flight.cl.max', flight.cl?.max],
  ];
  for (const [name, value] of positives) rule(isPositive(value), `${name} must be finite and > 0`);

  const { cd, cl } = flight;
  rule(flight.convention === 'CL', 'flight.convention must be CL');
  // The text may go on after the first word, as the compiler writes a plain 'perpendicular'
  // whatever follows. The type test comes first because startsWith would throw on a missing value.
  rule(
    typeof flight.spinRatio === 'string' && flight.spinRatio.startsWith('perpendicular'),
    'flight.spinRatio must be perpendicular',
  );
  rule(cd?.form === 'const' || cd?.form === 'linear-Re-S', 'flight.cd.form unknown');
  // A const form needs one coefficient. Everything else needs three, an unknown form included, so
  // a single wrong form can bring two messages.
  rule(
    areFinite(cd?.c, cd?.form === 'const' ? 1 : 3),
    "flight.cd.c must hold the form's finite coefficients",
  );
  // Asked for this form alone; a const drag may leave reScale at 0.
  if (cd?.form === 'linear-Re-S') {
    rule(isPositive(cd.reScale), 'flight.cd.reScale must be finite and > 0');
  }
  rule(cl?.form === 'min(cap, k S)' || cl?.form === 'cap tanh(k S / cap)', 'flight.cl.form unknown');
  rule(Number.isFinite(cl?.k) && Number.isFinite(cl?.cap), 'flight.cl.k and cap must be finite');
  // NaN and a missing tau fail the comparison. Infinity passes and compiles to a decay rate of 0,
  // so the spin would not fade.
  rule(flight.spinDecay?.tau > 0, 'flight.spinDecay.tau must be > 0');
  ordered('flight.domain.re', flight.domain?.re);
  ordered('flight.domain.s', flight.domain?.s);

  rule(isTriple(table.en?.c), 'table.en.c must be 3 finite numbers');
  // A friction of 0 is allowed. The finite test is there for Infinity, which would satisfy >= 0.
  rule(Number.isFinite(table.mu) && table.mu >= 0, 'table.mu must be >= 0');
  rule(table.sideKick === 0, 'table.sideKick must be 0 (not modelled)');
  ordered('table.domain.unAbs', table.domain?.unAbs);
  ordered('table.domain.utAbs', table.domain?.utAbs);

  for (const kind of rubberKinds) {
    const rubber = artifact.rubbers[kind];
    rule(Boolean(rubber), `rubbers.${kind} missing`);
    // Reading the coefficients of a missing rubber would throw, and its absence has just been
    // reported.
    if (!rubber) continue;
    rule(isTriple(rubber.en), `rubbers.${kind}.en must be 3 finite numbers`);
    rule(isTriple(rubber.alpha), `rubbers.${kind}.alpha must be 3 finite numbers`);
    ordered(`rubbers.${kind}.domain.unAbs`, rubber.domain?.unAbs);
    ordered(`rubbers.${kind}.domain.utAbs`, rubber.domain?.utAbs);
    const code = artifact.categoryMap[kind];
    const measured = artifact.measuredEquipment;
    // hasOwn keeps inherited names such as 'toString' from passing as rackets.
    const isNamed = typeof code === 'string' && (!measured || Object.hasOwn(measured, code));
    rule(isNamed, `categoryMap.${kind} must name a measured racket`);
    // Compares only once the name is known to exist, so a wrong name isn't reported a second time
    // as a mismatch.
    if (isNamed && measured) {
      rule(isSameRacket(rubber, measured[code]), `rubbers.${kind} must equal its measured racket ${code}`);
    }
  }
  return problems;
}

/**
 * Compares the JSON texts, so order and every digit count: 0.5 and 0.5000001 differ. Status,
 * domain and source may differ freely.
 */
function isSameRacket(rubber: ArtifactRubber, racket: Pick<ArtifactRubber, 'en' | 'alpha'>): boolean {
  return JSON.stringify([rubber.en, rubber.alpha]) === JSON.stringify([racket.en, racket.alpha]);
}
