/*
 * Holds the keys of the looks table to exactly the ids of cities whose scene has a 'crowd'.
 */
import { expect, it } from 'vitest';
import { TOUR } from '#tour/data/index';
import { spectatorLooks } from './spectatorLooks';

it('every city with a front row has people of its own', () => {
  const crowded = TOUR.filter(({ scene }) => scene.props.includes('crowd')).map(({ id }) => id);
  expect(Object.keys(spectatorLooks).sort()).toEqual(crowded.sort());
});
