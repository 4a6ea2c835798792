import { isRecord } from '#core/maths/canonicalJson';
import { makeElement } from '#elements/makeElement';
import { dataTable } from './blocks';
import { formatDateTime } from './times';

/** Each member of a value by its path, such as `bans[0].kind`, as JSON text. */
export function flattenPaths(
  value: unknown,
  prefix = '',
  paths = new Map<string, string>(),
): Map<string, string> {
  if (value === undefined) return paths;
  const isList = Array.isArray(value);
  if (!isList && !isRecord(value)) return paths.set(prefix || '(value)', JSON.stringify(value));
  const members = Object.entries(value);
  if (members.length === 0) return paths.set(prefix || '(root)', isList ? '[]' : '{}');
  for (const [name, member] of members) {
    const path = isList ? `${prefix}[${name}]` : prefix ? `${prefix}.${name}` : name;
    flattenPaths(member, path, paths);
  }
  return paths;
}

/** Two forms of a record side by side; what differs stands out. */
export function diffTable(before: unknown, after: unknown, testId = 'admin-diff'): HTMLElement {
  const [old, now] = [flattenPaths(before), flattenPaths(after)];
  const paths = [...new Set([...old.keys(), ...now.keys()])].sort();
  if (paths.length === 0) {
    return makeElement('p', { class: 'adm-dim', testid: testId }, 'Nothing recorded.');
  }
  const code = (path: string, text = '—') => {
    const time = path.endsWith('At') ? Number(text) : Number.NaN;
    return makeElement('code', {}, Number.isNaN(time) ? text : formatDateTime(time));
  };
  const table = dataTable(
    testId,
    ['Field', 'Before', 'After'],
    paths.map((path) => ({
      id: path,
      className: old.get(path) === now.get(path) ? '' : 'changed',
      cells: [path, code(path, old.get(path)), code(path, now.get(path))],
    })),
  );
  table.classList.add('adm-diff');
  return table;
}
