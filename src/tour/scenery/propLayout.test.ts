import { expect, it } from 'vitest';
import { clientConfig } from '#clientConfig';
import type { CityScene, SceneProp } from '#core/tour/tourTypes';
import { TOUR } from '#tour/data/index';
import { cityPropLayout, hidesTable, type PropItem } from './propLayout';

const { surround } = clientConfig.visuals.tour;
const street: CityScene = {
  palette: { primary: '#3a2d2a', accent: '#b0563c', light: '#ffd9a8', floor: '#3a2a22' },
  backdrop: 'street',
  props: ['banners', 'spotlights', 'banners', 'crowd'],
  timeOfDay: 'dusk',
  crowd: 0.5,
};
const countOf = (kind: SceneProp, scene: CityScene) =>
  cityPropLayout(scene, 'street', false).filter((item) => item.kind === kind).length;

it.each([
  ['behind the far end', { x: 0, y: 1, z: -3 }, true],
  ['at the edge of the table', { x: 0.9, y: 1, z: 0 }, true],
  ['high over the far wall', { x: 0, y: 3.4, z: -4 }, false],
  ['far to the side', { x: 4.2, y: 1, z: -1 }, false],
  ['behind the player', { x: 0, y: 1, z: 4 }, false],
])('a prop %s hides the table or not', (_, place, hides) => {
  expect(hidesTable({ ...place, w: 0.4, h: 0.4, d: 0.4 })).toBe(hides);
});

it('lays out each kind once, and no crowd where nobody comes', () => {
  expect([countOf('banners', street), countOf('crowd', street)]).toEqual([4, 8]);
  expect(countOf('crowd', { ...street, crowd: 0 })).toBe(0);
});

it('in the front row, cards show the same people where they cut into each other', () => {
  const cards = cityPropLayout(street, 'street', false).filter(({ kind, x }) => kind === 'crowd' && x > 0);
  /** The place in the row's picture at which a card meets another. */
  const meeting = (card: PropItem, other: PropItem): number => {
    const { x, z, yaw = 0, part: [from, to] = [0, 1] } = card;
    const facing = other.yaw ?? 0;
    const apart = (other.x - x) * Math.sin(facing) + (other.z - z) * Math.cos(facing);
    const along = apart / Math.sin(facing - yaw);
    return from + (along / card.w + 0.5) * (to - from);
  };
  expect(cards).toHaveLength(4);
  for (const [i, card] of cards.slice(1).entries())
    expect(meeting(cards[i], card)).toBeCloseTo(meeting(card, cards[i]), 4);
});

it.each(TOUR.map(({ id, scene }) => [id, scene] as const))(
  '%s looks the same at every visit, and even on both sides on a weak device',
  (id, scene) => {
    const items = cityPropLayout(scene, id, false);
    expect(items.length).toBeGreaterThan(0);
    expect(cityPropLayout(scene, id, false)).toEqual(items);

    const few = cityPropLayout(scene, id, true).filter(({ kind }) => kind !== 'confetti');
    const balance = few.reduce((sum, { x }) => sum + Math.sign(Math.round(x * 100)), 0);
    expect(balance).toBe(0);
    expect(few.some(({ kind }) => kind === 'spotlights')).toBe(false);
  },
);

it('confetti keeps clear of the mat, and lies where it always lay', () => {
  const pieces = cityPropLayout({ ...street, props: ['confetti'] }, 'mumbai', false);
  expect(pieces.filter(({ x, z }) => Math.abs(x) < 3.25 && z > -3.35)).toEqual([]);
  expect(pieces.slice(0, 2).map(({ x, z, variant }) => [x.toFixed(4), z.toFixed(4), variant])).toEqual([
    ['-3.7637', '-0.9423', 2],
    ['-3.4333', '-0.6631', 2],
  ]);
});

it('plants stand behind the people, never before them', () => {
  const fromWall = ({ x, z }: PropItem): number => surround.radius - Math.hypot(x, z - surround.centerZ);
  const items = cityPropLayout({ ...street, props: ['plants', 'crowd'] }, 'street', false);
  const [plants, people] = ['plants', 'crowd'].map((kind) =>
    items.filter((item) => item.kind === kind).map(fromWall),
  );
  expect(plants).toHaveLength(6);
  expect(Math.max(...plants)).toBeLessThan(Math.min(...people));
});
