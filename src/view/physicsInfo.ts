import type { EngineName } from '#core/match/matchState';
import type { MeasuredProfile } from '#core/physics/measuredFlight';

/** What the statistics panel tells of the physics that a session runs. */
export interface PhysicsInfo {
  engine: EngineName;
  profile: string;
  measured: MeasuredProfile | null; // null for the classic engine
}

export const physicsLabels: Readonly<Record<EngineName, string>> = {
  classic: 'Classic',
  measured: 'Measured',
  lab: 'Lab (beta)',
};
