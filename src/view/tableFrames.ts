/** What may stand under the table top, as the player's settings name it. */
export const tableFrameIds = ['classic', 'wood', 'metal', 'futuristic'] as const;
export type TableFrameId = (typeof tableFrameIds)[number];

export function normalizeTableFrame(id: string): TableFrameId {
  return tableFrameIds.find((known) => known === id) ?? 'classic';
}
