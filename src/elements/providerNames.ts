const names = new Map([
  ['google', 'Google'],
  ['facebook', 'Facebook'],
  ['tiktok', 'TikTok'],
  ['x', 'X'],
]);

/** Whom a player signs in with, by the server's ids for them. */
export function providerNames(ids: readonly string[] = []): string {
  return ids.map((id) => names.get(id) ?? id).join(' and ') || 'Google';
}
