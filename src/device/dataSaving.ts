/** The two ways in which a player asks pages to fetch less. */

/** The browser's own switch, where the browser tells. */
export function dataSaverOn(): boolean {
  const connection = 'connection' in navigator ? navigator.connection : null;
  return (
    typeof connection === 'object' &&
    connection !== null &&
    'saveData' in connection &&
    connection.saveData === true
  );
}

export function prefersReducedData(): boolean {
  return matchMedia('(prefers-reduced-data: reduce)').matches;
}
