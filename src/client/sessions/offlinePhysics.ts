import type { EngineName } from '#core/match/matchState';
import { measuredModel, profileForEngine } from '#core/physics/artifact';
import { paddleContactTuning } from '#core/physics/measuredTuning';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { InitSingle } from '#wire/engineProtocol';

const engines: readonly EngineName[] = ['measured', 'classic', 'lab'];

/** The engine of matches on this device. The page's address may name another than the usual one. */
export function physicsFromUrl(query: string): EngineName {
  const wanted = new URLSearchParams(query).get('physics');
  return engines.find((engine) => engine === wanted) ?? 'measured';
}

/** As the worker's start message has it. */
export function physicsOption(engine: EngineName): Pick<InitSingle, 'physics'> {
  return engine === 'classic' ? {} : { physics: engine };
}

/** The measured model that every engine but the classic one runs. */
export const modelLabel = `${measuredModel.id} ${measuredModel.hash.slice(0, 12)}`;
const measured = profileForEngine('measured');

const infos: Readonly<Record<EngineName, PhysicsInfo>> = {
  classic: { engine: 'classic', profile: 'Classic physics', measured: null },
  measured: {
    engine: 'measured',
    profile: `${modelLabel} · arcade spin · ×${measured?.timeScale}`,
    measured,
  },
  lab: {
    engine: 'lab',
    profile: `${modelLabel} · assist ${paddleContactTuning.assist.level}`,
    measured: profileForEngine('lab'),
  },
};

export function offlinePhysicsInfo(engine: EngineName = 'measured'): PhysicsInfo {
  return infos[engine];
}
