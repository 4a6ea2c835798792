const markerKey = 'brimvale.internal.v1';

/** Whether this browser belongs to the team. `?internal=1` on any visit marks it, `?internal=0` clears the mark. */
export function isInternalBrowser(query: string, storage: () => Storage = () => localStorage): boolean {
  try {
    const store = storage();
    const wanted = new URLSearchParams(query).get('internal');
    if (wanted === '1') store.setItem(markerKey, '1');
    if (wanted === '0') store.removeItem(markerKey);
    return store.getItem(markerKey) === '1';
  } catch {
    return false;
  }
}
