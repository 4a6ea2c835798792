import { expect, it } from 'vitest';
import type { CityScene } from '#core/tour/tourTypes';
import { colourLuminance } from '#paint/colours';
import { TOUR } from '#tour/data/index';
import { matRecipe } from './courtMat';
import { matRecipes } from './matRecipes';

const night: CityScene = {
  palette: { primary: '#000', accent: '#000', light: '#000', floor: '#000' },
  backdrop: 'atlantis',
  props: [],
  timeOfDay: 'night',
  crowd: 0,
};

it('each city has a mat of its own', () => {
  expect(Object.keys(matRecipes).sort()).toEqual(TOUR.map(({ id }) => id).sort());
});

it('a place without one gets it from its palette, dark enough for the ball whatever the palette', () => {
  const palette = { primary: '#fff', accent: '#ff0', light: '#fff', floor: '#fff' };
  for (const scene of [night, { ...night, palette }]) {
    const { motif, base, band, ink } = matRecipe('atlantis', scene);
    expect(motif).toBe('stripes');
    expect(colourLuminance(base)).toBeCloseTo(0.035, 2);
    expect(colourLuminance(band)).toBeCloseTo(0.018, 2);
    expect(colourLuminance(ink)).toBeCloseTo(0.22, 2);
  }
});
