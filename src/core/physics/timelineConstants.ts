/** What the contact timeline runs on besides the calibration: its limits, and surfaces nobody has measured. */

import type { CoulombResponse } from './measuredContacts';
import type { TimelineLimits } from './measuredFlight';

/**
 * Typed as `TimelineLimits`, so a limit that is missing or misspelt here fails to compile.
 */
export const timelineLimits: TimelineLimits = {
  contactBudget: 4,
  separation: 1e-5,
  refineIters: 40,
  paddleSamples: 4,
  restSpeed: 0.05,
};

/**
 * One object serves all three surfaces below, so a change to either range reaches each of them.
 * `as const` keeps the ranges as fixed pairs instead of plain number arrays.
 */
const domain = { normalSpeed: [0, 40], slipSpeed: [0, 40] } as const;

/**
 * The entries share model and domain, and differ only in `en`, `mu` and `source`.
 */
export const surfaceApproximations: {
  readonly tableSide: CoulombResponse;
  readonly post: CoulombResponse;
  readonly floor: CoulombResponse;
} = {
  tableSide: {
    model: 'coulomb',
    en: [0.5, 0, 0],
    mu: 0.32,
    domain,
    source: 'uncalibrated approximation (classic table.sideRestitution / friction)',
  },
  post: {
    model: 'coulomb',
    en: [0.45, 0, 0],
    mu: 0.2,
    domain,
    source: 'uncalibrated approximation (classic net.postRestitution / postFriction)',
  },
  floor: {
    model: 'coulomb',
    en: [0.7, 0, 0],
    mu: 0.3,
    domain,
    source: 'uncalibrated approximation (classic ball.floorRestitution)',
  },
};
