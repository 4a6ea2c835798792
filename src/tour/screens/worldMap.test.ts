import { expect, test } from 'vitest';
import { tourCities, tourRegions } from '#core/tour/tourProgression';
import { tourCity } from '#tour/data/index';
import { labelSide, type MapDot, pickMapCity, projectMap } from './worldMap';

const dot = (id: string, lon: number, lat: number): MapDot => ({
  id,
  lon,
  lat,
  color: '#8db3d9',
  state: 'open',
});

test('the map runs from corner to corner of the world that the tour visits', () => {
  expect(projectMap(-128, 68)).toEqual({ x: 0, y: 0 });
  expect(projectMap(168, -46)).toEqual({ x: 1, y: 1 });
  const newYork = projectMap(-74, 40.71);
  expect(newYork.x).toBeCloseTo(0.182, 3);
  expect(newYork.y).toBeCloseTo(0.239, 3);
});

test('a press picks the nearest city within reach, as far up and down as to the sides', () => {
  const west = dot('west', -20, 0);
  const east = dot('east', 0, 0);
  const dots = [west, east];
  const degrees = 1 / 296; // in map widths
  const pick = (lon: number, lat: number, reach: number) =>
    pickMapCity(dots, projectMap(lon, lat), reach * degrees)?.id ?? null;
  expect(pick(-6, 0, 12)).toBe('east');
  expect(pick(-10, 0, 10.1)).toBe('west'); // halfway: the first in the list
  expect(pick(0, 9.9, 10)).toBe('east');
  expect(pick(0, 10.1, 10)).toBeNull();
  expect(pick(10.1, 0, 10)).toBeNull();
});

test('the name at the pin stays on the map, in every city', () => {
  const reach = { right: [0.24, 0], left: [-0.24, 0], above: [0.1, -0.24], below: [0.1, 0.24] } as const;
  for (const region of tourRegions) {
    const dots = tourCities.flatMap(({ id, region: home }) => {
      const city = home === region ? tourCity(id) : null;
      return city ? [dot(id, city.lon, city.lat)] : [];
    });
    expect(dots).toHaveLength(5);
    for (const each of dots) {
      const { x, y } = projectMap(each.lon, each.lat);
      const [dx, dy] = reach[labelSide(each, dots)];
      expect(x + dx, each.id).toBeGreaterThanOrEqual(0);
      expect(x + dx, each.id).toBeLessThanOrEqual(1);
      expect(y + dy, each.id).toBeGreaterThanOrEqual(0);
      expect(y + dy, each.id).toBeLessThanOrEqual(1);
    }
  }
});
