/**
 * A table for a spreadsheet: each cell quoted, and none that it would run. Where commas stand in numbers, spreadsheets
 * part cells at semicolons instead, whatever the quotes say.
 */
export function csvOf(columns: readonly string[], rows: readonly (readonly string[])[]): string {
  return [columns, ...rows].map((row) => row.map(cellOf).join(',')).join('\r\n');
}

function cellOf(text: string): string {
  const harmless = text.replace(/(^|;)(?=[=+\-@\t\r])/g, "$1'");
  return `"${harmless.replaceAll('"', '""')}"`;
}
