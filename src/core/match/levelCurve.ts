export const maxLevel = 50;

interface LevelProgress {
  level: number; // 1 to 50
  into: number; // XP gathered inside the level; at level 50 all beyond its total
  need: number; // XP that the level takes in all; 0 at level 50
}

/** XP from this level to the next. */
export function xpForLevel(level: number): number {
  return 200 + 50 * level;
}

export function levelFromXp(xp: number): LevelProgress {
  let into = Math.max(0, Math.floor(xp));
  let level = 1;
  while (level < maxLevel && into >= xpForLevel(level)) {
    into -= xpForLevel(level);
    level++;
  }
  return { level, into, need: level < maxLevel ? xpForLevel(level) : 0 };
}
