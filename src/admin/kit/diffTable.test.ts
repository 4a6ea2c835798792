import { expect, it } from 'vitest';
import { flattenPaths } from './diffTable';

it.each<[unknown, Record<string, string>]>([
  [
    { xs: [1, { y: null }], gone: undefined },
    { 'xs[0]': '1', 'xs[1].y': 'null' },
  ],
  [
    { a: {}, b: [] },
    { a: '{}', b: '[]' },
  ],
  [{}, { '(root)': '{}' }],
  ['on', { '(value)': '"on"' }],
  [undefined, {}],
])('%j by its paths', (value, paths) => expect(Object.fromEntries(flattenPaths(value))).toEqual(paths));
