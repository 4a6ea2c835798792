/**
 * From the calibrated artifact to the profile that flies the ball: compiled, fingerprinted, and joined to a line that
 * says which parts passed calibration and where the engine departs from the fit.
 */
import { rubberKinds } from '#core/match/matchRules';
import { canonicalJson } from '#core/maths/canonicalJson';
import { sha256Hex } from '#core/maths/sha256';
import {
  type ArtifactRange,
  type ArtifactRubber,
  type PhysicsArtifact,
  validateArtifact,
} from './artifactValidator';
import type { CoulombResponse, ElasticResponse, ResponseModel } from './measuredContacts';
import type { DragForm, MeasuredProfile, Range } from './measuredFlight';
import { measuredTuning } from './measuredTuning';
import { measuredV1 } from './measuredV1';
import { gameTimeScale } from './physicsConfig';
import { surfaceApproximations, timelineLimits } from './timelineConstants';

/**
 * The blocks that compileArtifact works out. They are spread into the profile and into the
 * fingerprint, so both come from the same numbers.
 */
type CompiledBlocks = Pick<MeasuredProfile, 'integrator' | 'air' | 'ball' | 'flight' | 'table' | 'rubbers'>;

/** Below two steps a tick, contact times are off. */
const leastSubsteps = 2;
/** Slow bounces lie outside the fit, which would let them gain height. */
const tableRestitutionCap = 0.88;
/**
 * Part of the fingerprint: raising it gives every artifact a new hash even when no coefficient has
 * changed.
 */
const mathsVersion = 1;

/**
 * Keeps the first three values. The validator has made sure that they exist; a longer drag list
 * loses its tail here.
 */
function triple(c: readonly number[]): [number, number, number] {
  return [c[0], c[1], c[2]];
}

/**
 * The unit is dropped, so rewording it can't change the fingerprint.
 */
function range({ min, max }: ArtifactRange): Range {
  return [min, max];
}

function responseDomain({ unAbs, utAbs }: ArtifactRubber['domain']): ResponseModel['domain'] {
  return { normalSpeed: range(unAbs), slipSpeed: range(utAbs) };
}

/**
 * Any form but const is compiled as linear, which holds because the validator lets just two forms
 * through. A const drag leaves the reference values behind, so they don't reach its fingerprint.
 */
function compileDrag({ form, c, reRef, reScale, sRef }: PhysicsArtifact['flight']['cd']): DragForm {
  if (form === 'const') return { kind: 'const', value: c[0] };
  return { kind: 'linearReS', c: triple(c), reRef, reScale, sRef };
}

/**
 * Status and features stay behind. The source goes along for people to read and is stripped again
 * before hashing.
 */
function compileRubber({ en, alpha, domain, source }: ArtifactRubber): ElasticResponse {
  return { model: 'elastic', en: triple(en), alpha: triple(alpha), domain: responseDomain(domain), source };
}

/**
 * Expects an artifact that has passed validateArtifact, since nothing is checked here and nested
 * fields are read directly. The side kick isn't carried over: the validator insists that it is 0.
 */
function compileArtifact(artifact: PhysicsArtifact): CompiledBlocks {
  const { ball, integrator, flight, table, rubbers } = artifact;
  const { cl, spinDecay, domain } = flight;
  // Two values differ from what the artifact says. Substeps are raised to the least count, so 1
  // becomes 2 while 4 stays 4. The decay time becomes a rate, so a tau of 2.5 s gives 0.4 per
  // second.
  return {
    integrator: {
      kind: integrator.kind === 'rk4' ? 'rk4' : 'rk2',
      substeps: Math.max(integrator.substeps, leastSubsteps),
    },
    air: { density: flight.rho, kinematicViscosity: flight.nu, gravity: flight.gravity },
    ball: { radius: ball.radius, mass: ball.mass },
    flight: {
      convention: 'CL',
      spinRatio: 'perpendicular',
      cd: compileDrag(flight.cd),
      cl: { kind: cl.form === 'min(cap, k S)' ? 'slopeCap' : 'tanhCap', slope: cl.k, cap: cl.cap },
      cdMax: flight.cdMax,
      clMax: cl.max,
      spinDecay: spinDecay.tau > 0 ? 1 / spinDecay.tau : 0,
      domain: { reynolds: range(domain.re), spinRatio: range(domain.s) },
    },
    table: {
      model: 'coulomb',
      en: triple(table.en.c),
      enMax: tableRestitutionCap,
      mu: table.mu,
      domain: responseDomain(table.domain),
      source: table.source,
    },
    rubbers: {
      inverted: compileRubber(rubbers.inverted),
      shortPips: compileRubber(rubbers.shortPips),
      longPips: compileRubber(rubbers.longPips),
      anti: compileRubber(rubbers.anti),
    },
  };
}

/**
 * Builds a new object without the source; the model passed in keeps its own.
 */
function withoutSource({ source: _, ...physics }: CoulombResponse | ElasticResponse) {
  return physics;
}

function withoutSources(models: Readonly<Record<string, ResponseModel>>) {
  return Object.fromEntries(Object.entries(models).map(([name, model]) => [name, withoutSource(model)]));
}

/** What makes two models the same physics: every number that moves a ball, and no text about it. */
function modelIdentity(artifact: PhysicsArtifact) {
  // Table and rubbers are taken out of the blocks because their sources must go before hashing.
  // The artifact's id, status, provenance and checksum are left out too, so a renamed artifact
  // with the same numbers keeps its hash.
  const { table, rubbers, ...blocks } = compileArtifact(artifact);
  return {
    schemaVersion: artifact.schemaVersion,
    unitsFrame: artifact.unitsFrame,
    ...blocks,
    table: withoutSource(table),
    rubbers: withoutSources(rubbers),
    approximations: withoutSources(surfaceApproximations),
    timeline: timelineLimits,
    math: mathsVersion,
  };
}

/**
 * Looks at the start of the text, so a status may go on to explain itself. 'candidate: frozen gate
 * NOT passed' fails, and so would 'uncalibrated'.
 */
function isCalibrated(status: string): boolean {
  return status.startsWith('calibrated');
}

/**
 * Takes the compiled substeps to compare them with the artifact's own. The order of the notes is
 * the order in the provenance line.
 */
function departures(artifact: PhysicsArtifact, substeps: number): string[] {
  const { flight, table, rubbers, integrator } = artifact;
  const notes: string[] = [];
  if (!isCalibrated(flight.status)) notes.push(`flight: ${flight.status}`);
  if (!isCalibrated(table.status)) notes.push(`table: ${table.status}`);
  for (const kind of rubberKinds) {
    if (!isCalibrated(rubbers[kind].status)) notes.push(`${kind}: ${rubbers[kind].status}`);
  }
  if (!flight.spinDecay.calibrated) {
    notes.push(`spin decay: tau ${flight.spinDecay.tau} s, not calibrated`);
  }
  // Pushed without a condition, so the list is never empty and the provenance doesn't end in a
  // bare separator.
  notes.push(
    `engine: table restitution capped at ${tableRestitutionCap} (engineering clamp on the uncalibrated low-speed region, not a fit)`,
  );
  // An artifact with 1 substep is flown with 2 and gets this note; one with 2 or more flies as
  // written and gets none.
  if (substeps !== integrator.substeps) {
    notes.push(
      `engine: ${substeps} integrator substeps per tick (artifact ${integrator.substeps}; contact-time gate)`,
    );
  }
  return notes;
}

/** Throws when the artifact breaks a rule. */
export function loadArtifact(artifact: PhysicsArtifact): MeasuredProfile {
  // Must come before compiling, which would fail on a missing block with a far less helpful error.
  const problems = validateArtifact(artifact);
  if (problems.length > 0) {
    throw new Error(`invalid physics artifact ${artifact.id}: ${problems.join('; ')}`);
  }
  const blocks = compileArtifact(artifact);
  // Spin decay is listed here but doesn't count towards the profile's `calibrated`, which asks for
  // flight, table and all rubbers.
  const calibration = {
    flight: isCalibrated(artifact.flight.status),
    table: isCalibrated(artifact.table.status),
    rubbers: rubberKinds.every((kind) => isCalibrated(artifact.rubbers[kind].status)),
    spinDecay: artifact.flight.spinDecay.calibrated,
  };
  const notes = departures(artifact, blocks.integrator.substeps);
  return {
    id: artifact.id,
    hash: sha256Hex(canonicalJson(modelIdentity(artifact))),
    checksum: artifact.checksum,
    status: artifact.status,
    provenance: `${artifact.provenance}; ${notes.join('; ')}`,
    calibrated: calibration.flight && calibration.table && calibration.rubbers,
    calibration,
    ...blocks,
    approximations: surfaceApproximations,
    timeline: timelineLimits,
    timeScale: 1,
    math: mathsVersion,
    arcade: null,
  };
}

export function withTimeScale(profile: MeasuredProfile, timeScale: number): MeasuredProfile {
  // The finite test is needed for NaN, which is not <= 0 and would slip past the second condition.
  if (!Number.isFinite(timeScale) || timeScale <= 0)
    throw new Error(`time scale must be > 0, got ${timeScale}`);
  // Handing back the same record when nothing changes keeps the caches below useful, as they go by
  // identity. A changed copy keeps the hash, which is taken once, at loading.
  return timeScale === profile.timeScale ? profile : { ...profile, timeScale };
}

export function withBall(profile: MeasuredProfile, radius: number, mass: number): MeasuredProfile {
  // Compared exactly, without a tolerance; any difference makes a new profile.
  const isSame = profile.ball.radius === radius && profile.ball.mass === mass;
  return isSame ? profile : { ...profile, ball: { radius, mass } };
}

/**
 * Keyed by the profile record, so repeated calls share one copy, and an entry can go once its
 * profile is no longer used.
 */
const quick = new WeakMap<MeasuredProfile, MeasuredProfile>();

/** The profile for looking ahead, where speed counts for more than the last millimetre. */
export function withOneSubstep(profile: MeasuredProfile): MeasuredProfile {
  let copy = quick.get(profile);
  if (!copy) {
    // The integrator is copied as well, so the original keeps its substeps. The least count
    // applies when compiling and doesn't hold this 1 back.
    copy = { ...profile, integrator: { ...profile.integrator, substeps: 1 } };
    quick.set(profile, copy);
  }
  return copy;
}

const layered = new WeakMap<MeasuredProfile, MeasuredProfile>();

/** The profile with the arcade spin layer on top; always the same record for the same profile. */
export function withArcadeSpin(profile: MeasuredProfile): MeasuredProfile {
  // A layered profile is its own answer; without this line a second call would make and cache
  // another copy.
  if (profile.arcade) return profile;
  let copy = layered.get(profile);
  if (!copy) {
    // The tuning is copied on the first call, so a number replaced in it later doesn't reach a
    // profile that already exists.
    copy = { ...profile, arcade: { ...measuredTuning.spin } };
    layered.set(profile, copy);
  }
  return copy;
}

/**
 * Runs when the module is imported, so a built-in artifact that breaks a rule stops the import
 * itself.
 */
export const measuredModel = loadArtifact(measuredV1);

/** For matches against the computer, practice and drills. */
export const labProfile = withTimeScale(measuredModel, gameTimeScale);

/** For matches between two devices. */
export const onlineProfile = withTimeScale(withArcadeSpin(measuredModel), gameTimeScale);

/** The classic engine flies without a profile. */
export function profileForEngine(engine: string): MeasuredProfile | null {
  // Equal calls return the same record, because labProfile is a constant and withArcadeSpin
  // remembers its copy.
  if (engine === 'measured') return withArcadeSpin(labProfile);
  // Any other name gives null too, not just the classic one.
  return engine === 'lab' ? labProfile : null;
}
