import { expect, it } from 'vitest';
import { countryCodes, countryName } from './countryFlags';
import { renderFlagSvg } from './renderFlagSvg';

it('lists the countries by name', () => {
  expect(countryCodes.join(' ')).toBe(
    'AR AU AT BE BR BG CA CL CN TW CO HR CU CZ DK EG FI FR DE GR HK HU IN ID IR IE IT JP MX MA NL NG NO PE PL ' +
      'PT RO RU SG ZA KR ES SE CH TH TR UA GB US VN',
  );
});

it.each(['XX', 'constructor', ''])(
  'gives the unknown country %j its code as name and a whole flag',
  (code) => {
    expect(countryName(code)).toBe(code);
    expect(renderFlagSvg(code)).toBe(renderFlagSvg('RO'));
  },
);

it('lays the bands edge to edge, each a little under the next', () => {
  expect(renderFlagSvg('DE')).toBe(
    '<rect x="0" y="0" width="120" height="27.67" fill="#111111"/>' +
      '<rect x="0" y="26.67" width="120" height="27.67" fill="#DD0000"/>' +
      '<rect x="0" y="53.33" width="120" height="27.67" fill="#FFCE00"/>',
  );
  expect(renderFlagSvg('ES')).toContain('y="20" width="120" height="41"');
});

it('gives the United States 13 bands, a canton over seven of them and a grid of stars', () => {
  const flag = renderFlagSvg('US');
  expect(flag.match(/fill="#B22234"/g)).toHaveLength(7);
  expect(flag.match(/fill="#FFFFFF"/g)).toHaveLength(6 + 30);
  expect(flag).toContain('<rect x="0" y="0" width="48" height="43.08" fill="#3C3B6E"/>');
  expect(flag).toContain('<circle cx="6" cy="6.24" r="1.44"');
});

it('draws every flag with numbers that a browser can read', () => {
  for (const code of countryCodes) expect(renderFlagSvg(code)).not.toMatch(/NaN|undefined|Infinity/);
});
