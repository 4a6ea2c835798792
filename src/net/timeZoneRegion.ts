/** The part of the world that the device is set to, such as "Europe", so that the queue can pair neighbours. */
export function timeZoneRegion(): string | null {
  try {
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
    return /^([A-Za-z]{2,12})\//.exec(timeZone)?.[1] ?? null;
  } catch {
    return null;
  }
}
