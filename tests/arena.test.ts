import type { JSHandle, Page } from 'playwright-core';
import { beforeAll, expect, inject, it } from 'vitest';
import { type Vec3, vec } from '#core/maths/vec3';
import type { RacketPose } from '#core/physics/physicsConfig';
import type * as Looks from '#looks/SceneLooks';
import type * as Render from '#render/Arena';
import { launchBrowser } from './browser';

/** The arena alone, which draws when it is told to. */
let arena: JSHandle<Render.Arena>;
let page: Page; // that it stands on

beforeAll(async () => {
  page = await (await launchBrowser()).newPage({ viewport: { width: 480, height: 270 } });
  await page.goto(`${inject('gallery')}hud.html?debug&gfx=low`);
  const render = await page.evaluateHandle<typeof Render>("import('/src/render/Arena.ts')");
  const looks = await page.evaluateHandle<typeof Looks>("import('/src/looks/SceneLooks.ts')");
  arena = await page.evaluateHandle(
    ([{ Arena }, { SceneLooks }]) => {
      const canvas = document.body.appendChild(document.createElement('canvas'));
      const made = new Arena(canvas, { looks: (targets) => new SceneLooks(targets) });
      made.resize(innerWidth, innerHeight);
      return made;
    },
    [render, looks] as const,
  );
});

const paddle = (x: number, z: number): RacketPose => ({
  pos: vec(x, 0.95, z),
  vel: vec(),
  normal: vec(0, 0, -Math.sign(z)),
});

/** Red, green and blue of what shows at a place. */
async function colourAt(place: Vec3): Promise<number[]> {
  const { x, y } = await arena.evaluate((stage, at) => stage.project(at.x, at.y, at.z), place);
  const [colour] = await page.evaluate<number[][]>(`__brimScene.probe([[${x}, ${y}]])`);
  return colour;
}

it('shows the ball that is about to be served in front of the own paddle', async () => {
  const ball = vec(0.2, 0.95, 1.5);
  const frame = { ball, ballVisible: true, rackets: [paddle(0.2, 1.6), paddle(0, -1.6)] } as const;
  await arena.evaluate((stage, held) => stage.render(held, 1), frame);
  const [, green] = await colourAt(ball);
  expect(green).toBeGreaterThan(200); // the ball is yellow, the rubber red
});

it.each([
  [0, 0, 'gold'],
  [0, 1, 'white'],
  [1, 0, 'white'],
  [1, 1, 'gold'],
] as const)('side %d sees a point of side %d shine in %s', async (side, winner, colour) => {
  const ball = vec(0, 0.8, side === 0 ? 0.5 : -0.5);
  const frame = { ball, ballVisible: true, rackets: [paddle(1, 1.6), paddle(1, -1.6)] } as const;
  await arena.evaluate(
    (stage, [still, viewSide, wonBy]) => {
      stage.setViewSide(viewSide);
      stage.render(still, 1); // what shone before is over
      stage.pointFx(wonBy);
      stage.render(still, 0.05);
    },
    [frame, side, winner] as const,
  );
  const [red, , blue] = await colourAt({ ...ball, x: 0.1 });
  expect(red > blue ? 'gold' : 'white').toBe(colour);
});
