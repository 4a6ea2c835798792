import { modelLabel } from '#client/sessions/offlinePhysics';
import { onlineProfile } from '#core/physics/artifact';
import type { PhysicsInfo } from '#view/physicsInfo';

/** Of a match whose physics, with this hash, both devices run. */
export function onlinePhysicsInfo(hash: string): PhysicsInfo {
  const { timeScale } = onlineProfile;
  const pace = timeScale === 1 ? '' : ` · ×${timeScale}`;
  return {
    engine: 'measured',
    profile: `${modelLabel} · arcade spin${pace} · match ${hash.slice(0, 8)}`,
    measured: onlineProfile,
  };
}
