/*
 * Flies each named debug ball with the match physics and checks its first predicted contact, so a
 * change in physics that spoils a feed shows up here.
 */
import { expect, it } from 'vitest';
import { matchPhysicsConfig } from '#core/physics/physicsConfig';
import { predictFlight } from '#core/physics/prediction';
import { debugShotFeed, debugStrokeFeed } from './testFeeds';

it.each([
  ['edge', { type: 'table', side: 1, edge: true }],
  ['corner', { type: 'table', side: 1, edge: true }],
  ['side', { type: 'tableSide' }],
  ['post', { type: 'net', post: true }],
  ['graze', { type: 'net', cord: true }],
  ['clip', { type: 'net', cord: true }],
  ['around', { type: 'table', side: 1 }],
])('makes the rare ball %s', (name, contact) => {
  const ball = debugShotFeed(name, matchPhysicsConfig);
  // Compares just the fields listed. A feed that finds no ball gives null, which fails the match
  // as well.
  expect(ball && predictFlight(ball, matchPhysicsConfig).contact).toMatchObject(contact);
});

it.each(['lob', 'deep', 'smash'])("plays the computer's %s onto the player's half", (name) => {
  const feed = debugStrokeFeed(name, matchPhysicsConfig);
  expect(feed && predictFlight(feed.ball, matchPhysicsConfig).contact).toMatchObject({
    type: 'table',
    side: 0,
  });
});
