/** The calibrated physics model `measured-v1`: figures as the calibration wrote them. */
import type { PhysicsArtifact } from './artifactValidator';

/**
 * Names the three inputs that the coefficients beside it weigh, in order: a constant 1, the size
 * of the normal speed over 10 and the slip over 10. The table's `en` and the `en` and `alpha` of
 * each rubber share this one text, so every such array must hold three numbers in this order. Read
 * as a weighted sum, `en` of the inverted rubber at 5 m/s normal speed and no slip is 0.9013 -
 * 0.2005 * 0.5, about 0.801. For the table the third weight is 0, so slip leaves its `en`
 * unchanged. Changing the text here relabels the arrays but refits no number.
 */
const features = '[1,|un|/10,slip/10]';

/**
 * Each block keeps its formula, coefficients and fitted range together, so they have to change
 * together. Lift grows as k S until it meets the cap at S = 0.1424 / 0.5420, about 0.263; more
 * spin than that adds none, and `max` at 0.6 lies well above the cap. The Reynolds range follows
 * from 2R|u|/nu: with R = 0.02 and nu = 1.5e-5, its ends are ball speeds of about 3.2 and 14.0
 * m/s. A change of radius or `nu` therefore shifts which speeds it covers. `categoryMap` has the
 * same four keys as `rubbers`, so a rubber added to one needs its entry in the other.
 */
export const measuredV1: PhysicsArtifact = {
  schemaVersion: 1,
  id: 'measured-v1',
  status: 'partial: see per-block status and evaluation.gates',
  provenance:
    'calibration/fit, final stage; flight and table from an outside spin-measurement data set, rubbers from an outside racket-contact data set; grouped splits, selection rule frozen before the test split was read',
  checksum: '2f9eebc47a4c696a9d348b088bd78bcc50f072a098076403076b6fd36489676f',
  unitsFrame: 'game-SI',
  ball: { mass: 0.0027, radius: 0.02 },
  integrator: { kind: 'rk2-midpoint', substeps: 1, tickHz: 120 },
  flight: {
    status: 'calibrated: passed frozen gate',
    convention: 'CL',
    spinRatio: 'perpendicular: S = R|w x u|/|u|^2',
    cd: { form: 'const', c: [0.5232481965258193], reRef: 2e4, reScale: 1e4, sRef: 0.5 },
    cl: { form: 'min(cap, k S)', k: 0.5420222715786618, cap: 0.1424447056399222, max: 0.6 },
    cdMax: 1.5,
    rho: 1.2,
    nu: 1.5e-5,
    gravity: 9.81,
    spinDecay: { model: 'exponential', tau: 2.5, calibrated: false },
    domain: {
      re: { min: 8589.644448919249, max: 37372.354638239616, unit: 'Reynolds (2R|u|/nu)' },
      s: { min: 0.05388493698789957, max: 7.229452597310486, unit: 'perpendicular spin ratio' },
    },
  },
  table: {
    status: 'candidate: frozen gate NOT passed',
    model: 'sliding-sticking: |J_t| = min(mu J_n, (2/5) m |u_t|)',
    en: { features, c: [1.4667475815467972, -2.0563030873705745, 0] },
    mu: 0.1838261690913754,
    sideKick: 0,
    domain: {
      unAbs: { min: 0.8527867351753744, max: 3.4070823314646925, unit: 'm/s' },
      utAbs: { min: 0.575474407969852, max: 44.77315988530905, unit: 'm/s' },
    },
    source:
      'spin-measurement data set, first bounces: 119 impacts of the training and validation splits; velocities in and out estimated from quadratic fits, no outgoing spin label',
  },
  rubbers: {
    inverted: {
      status: 'calibrated: passed frozen gate',
      en: [0.9013482815335726, -0.2004981047032697, -0.019776459277063986],
      alpha: [0.8110310965010769, -0.11095859265646835, -0.08549784172483789],
      features,
      domain: {
        unAbs: { min: 3.4624482183832894, max: 10.865076735684484, unit: 'm/s' },
        utAbs: { min: 0.09275729551989258, max: 14.738525142330799, unit: 'm/s' },
      },
      source: 'racket-contact data set: all-round blade, 2.0 mm sponge, inverted; spin unit (rad/s) inferred',
    },
    shortPips: {
      status: 'calibrated: passed frozen gate',
      en: [0.8771363973641412, -0.16383727756904937, -0.016606557496420506],
      alpha: [0.7835261265305884, -0.06765955880413577, -0.08960351419766896],
      features,
      domain: {
        unAbs: { min: 3.4642522994957003, max: 10.64755801862795, unit: 'm/s' },
        utAbs: { min: 0.06464710756536239, max: 14.844424503788744, unit: 'm/s' },
      },
      source:
        'racket-contact data set: all-round blade, 2.0 mm sponge, short pips; spin unit (rad/s) inferred',
    },
    longPips: {
      status: 'calibrated: passed frozen gate',
      en: [0.7875983370890608, -0.08370616142323094, -0.06833731266296922],
      alpha: [0.3285532199508998, -0.14968168954848543, 0.18404582143433504],
      features,
      domain: {
        unAbs: { min: 3.5889704441617982, max: 11.587786717711923, unit: 'm/s' },
        utAbs: { min: 0.0585389598654113, max: 14.67044664111911, unit: 'm/s' },
      },
      source: 'racket-contact data set: all-round blade, thin sponge, long pips; spin unit (rad/s) inferred',
    },
    anti: {
      status: 'calibrated: passed frozen gate',
      en: [0.5382983875945957, -0.0008689185508565278, -0.007949795019987082],
      alpha: [0.2670769807034834, 0.3192338595486051, -0.24813597712701946],
      features,
      domain: {
        unAbs: { min: 3.3422142838111015, max: 11.014534597796322, unit: 'm/s' },
        utAbs: { min: 0.07882196861545843, max: 14.870673717611375, unit: 'm/s' },
      },
      source:
        'racket-contact data set: all-round blade, 2.0 mm sponge, anti-spin; spin unit (rad/s) inferred',
    },
  },
  categoryMap: { inverted: 'racket-a', shortPips: 'racket-b', longPips: 'racket-c', anti: 'racket-d' },
};
