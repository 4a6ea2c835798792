/*
 * Checks how the built-in artifact becomes a flying profile: which rules stop it, what its
 * provenance admits, what its fingerprint covers and when two profiles are one record. Most cases
 * start from measuredV1 and change a copy, then hand it to the validator or the loader. The
 * expected messages are whole texts in the order the code pushes them, so rewording or reordering
 * a rule breaks them.
 */
import { expect, it } from 'vitest';
import { loadArtifact, measuredModel, profileForEngine, withArcadeSpin, withTimeScale } from './artifact';
import { type PhysicsArtifact, validateArtifact } from './artifactValidator';
import { measuredV1 } from './measuredV1';

type Editable<T> = { -readonly [K in keyof T]: Editable<T[K]> };

/**
 * The JSON round trip gives a deep copy, so an edit can't leak into measuredV1, which the other
 * tests share. The edit runs after the copy, which lets a test plant NaN; JSON would have turned
 * it into null.
 */
function edited(edit: (artifact: Editable<PhysicsArtifact>) => void): PhysicsArtifact {
  const copy: Editable<PhysicsArtifact> = JSON.parse(JSON.stringify(measuredV1));
  edit(copy);
  return copy;
}

it('the built-in model says what is not calibrated and where the engine departs', () => {
  expect(validateArtifact(measuredV1)).toEqual([]);
  // Cutting off the artifact's own provenance leaves just the notes that loading appended.
  expect(measuredModel.provenance.slice(measuredV1.provenance.length)).toBe(
    '; table: candidate: frozen gate NOT passed' +
      '; spin decay: tau 2.5 s, not calibrated' +
      '; engine: table restitution capped at 0.88 (engineering clamp on the uncalibrated low-speed region, not a fit)' +
      '; engine: 2 integrator substeps per tick (artifact 1; contact-time gate)',
  );
  expect(measuredModel.calibrated).toBe(false);
  expect(measuredModel.calibration).toEqual({ flight: true, table: false, rubbers: true, spinDecay: false });
});

it('every broken rule is reported at once', () => {
  const broken = edited((artifact) => {
    artifact.schemaVersion = 2;
    artifact.integrator.substeps = 1.5;
    artifact.ball.mass = 0;
    artifact.flight.cd = { form: 'linear-Re-S', c: [0.5, 0.1], reRef: 0, reScale: 0, sRef: 0 };
    artifact.flight.domain.s.min = 9;
    artifact.table.en.c = [1, Number.NaN, 0];
    // A missing rubber yields a single message, because the validator skips its remaining rules.
    Reflect.deleteProperty(artifact.rubbers, 'longPips');
    Reflect.deleteProperty(artifact.categoryMap, 'anti');
  });
  const problems = [
    'schemaVersion must be 1',
    'integrator.substeps must be an integer >= 1',
    'ball.mass must be finite and > 0',
    "flight.cd.c must hold the form's finite coefficients",
    'flight.cd.reScale must be finite and > 0',
    'flight.domain.s must be an ordered finite range >= 0',
    'table.en.c must be 3 finite numbers',
    'rubbers.longPips missing',
    'categoryMap.anti must name a measured racket',
  ];
  expect(validateArtifact(broken)).toEqual(problems);
  expect(() => loadArtifact(broken)).toThrow(`invalid physics artifact measured-v1: ${problems.join('; ')}`);
  // Without a whole block the validator stops early, as the later rules read straight into it.
  const gone = edited((artifact) => Reflect.deleteProperty(artifact, 'flight'));
  expect(validateArtifact(gone)).toEqual(['flight missing']);
});

it('a rubber must be the measured racket it names', () => {
  const { inverted, shortPips, longPips, anti } = measuredV1.rubbers;
  const rackets = { 'racket-a': inverted, 'racket-b': shortPips, 'racket-c': longPips, 'racket-d': anti };
  expect(validateArtifact({ ...measuredV1, measuredEquipment: rackets })).toEqual([]);
  // Here racket-c holds the wrong coefficients and racket-d is absent, so one rubber fails on
  // equality and the other on its name.
  const swapped = { 'racket-a': inverted, 'racket-b': shortPips, 'racket-c': anti };
  expect(validateArtifact({ ...measuredV1, measuredEquipment: swapped })).toEqual([
    'rubbers.longPips must equal its measured racket racket-c',
    'categoryMap.anti must name a measured racket',
  ]);
});

it('the fingerprint covers numbers, not texts', () => {
  const reworded = edited((artifact) => {
    artifact.provenance = 'elsewhere';
    artifact.table.source = 'unknown';
    artifact.rubbers.anti.status = 'candidate';
  });
  expect(loadArtifact(reworded).hash).toBe(measuredModel.hash);
  // The smallest change must show. A step of 1e-16 alters a double below 1, but would be rounded
  // away at 2, so this relies on a small coefficient.
  const nudged = edited((artifact) => {
    artifact.rubbers.anti.alpha[2] += 1e-16;
  });
  expect(loadArtifact(nudged).hash).not.toBe(measuredModel.hash);
});

// Identity matters here, not equality: toBe would fail on an equal copy.
it('variants are shared where nothing differs', () => {
  expect(withTimeScale(measuredModel, 1)).toBe(measuredModel);
  expect(() => withTimeScale(measuredModel, 0)).toThrow('time scale must be > 0, got 0');
  const layered = withArcadeSpin(measuredModel);
  expect(withArcadeSpin(measuredModel)).toBe(layered);
  expect(withArcadeSpin(layered)).toBe(layered);
  expect(profileForEngine('measured')).toBe(profileForEngine('measured'));
  expect(profileForEngine('classic')).toBeNull();
});
