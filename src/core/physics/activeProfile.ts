/**
 * The flight model that predictions use when the caller names none: a measured profile while the match engine
 * steps a measured match, the classic model otherwise.
 */
import type { MeasuredProfile } from './measuredFlight';

let active: MeasuredProfile | null = null;

export function setActiveFlightProfile(profile: MeasuredProfile | null): void {
  active = profile;
}

export function activeFlightProfile(): MeasuredProfile | null {
  return active;
}
