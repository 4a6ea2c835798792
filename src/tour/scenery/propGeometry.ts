/**
 * The shapes of a city's props, as two meshes: what is solid, and what glows.
 *
 * Pictures of people, plants and banners stand as flat cards; lanterns, flags and tubes take their colour from their
 * corners and touch only the white spot of the atlas.
 */
import type { BufferGeometry } from 'three';
import { clientConfig } from '#clientConfig';
import type { CityScene } from '#core/tour/tourTypes';
import { type LinearColour, mixLight, scaleLight, whiteLight } from '#paint/colours';
import { type Random, seededRandom } from '#paint/seeds';
import { surroundPoint } from '#view/surround';
import { atlasCells, atlasUv, whiteUv } from './atlasCells';
import { type Point, PropMeshBuilder, type UvRect } from './PropMeshBuilder';
import { type PropColours, propColours } from './propColours';
import type { PropItem } from './propLayout';

interface Workshop {
  readonly solid: PropMeshBuilder;
  readonly glow: PropMeshBuilder | null; // none on devices that must be spared
  readonly colours: PropColours;
  readonly flags: readonly LinearColour[];
  readonly candle: LinearColour; // around a lantern
  readonly random: Random;
}

const { camera } = clientConfig;
const wholeUv: UvRect = [0, 0, 1, 1];
const dark: LinearColour = [0.03, 0.03, 0.03];
const gold: LinearColour = [0.45, 0.28, 0.05];
const black: LinearColour = [0, 0, 0];

export function buildPropGeometry(
  items: readonly PropItem[],
  scene: CityScene,
  cityId: string,
  withGlow: boolean,
): { solid: BufferGeometry | null; glow: BufferGeometry | null } {
  const colours = propColours(scene);
  const { accent, light, cloth } = colours;
  const workshop: Workshop = {
    solid: new PropMeshBuilder(),
    glow: withGlow ? new PropMeshBuilder() : null,
    colours,
    flags: [
      scaleLight(accent, 0.9),
      scaleLight(mixLight(light, accent, 0.2), 0.6),
      cloth,
      scaleLight(light, 0.75),
    ],
    candle: scaleLight([0.35, 0.09, 0.02], scene.timeOfDay === 'day' ? 0.25 : 1),
    random: seededRandom(`${cityId}:geo`),
  };
  for (const item of items) makers[item.kind](workshop, item);
  return { solid: workshop.solid.build(), glow: workshop.glow?.build() ?? null };
}

const middle = ({ x, y, z }: PropItem): Point => [x, y, z];

const makers: Record<PropItem['kind'], (workshop: Workshop, item: PropItem) => void> = {
  lanterns: addLantern,
  bunting: addBunting,
  neon: addNeon,
  spotlights: addSpotlight,

  /** Turned to the player. Behind the people they follow the wall, and nobody sees a pot. */
  plants({ solid, colours, random }, item) {
    const { x, z, w, h, variant, yaw = Math.atan2(-x, camera.distance - z) } = item;
    const light = scaleLight(whiteLight, 0.85 + 0.3 * random());
    solid.card(middle(item), w, h, atlasUv(atlasCells.plants[variant], x < 0), light, yaw);
    if (item.yaw === undefined) addPot(solid, item, colours.primary);
  },

  banners({ solid }, item) {
    solid.card(middle(item), item.w, item.h, atlasUv(atlasCells.banners[item.variant]), whiteLight, item.yaw);
  },

  crowd({ solid }, item) {
    const [, bottom, , top] = atlasUv(atlasCells.crowd[item.variant]);
    const [from, to] = item.part ?? [0, 1];
    const uv: UvRect = item.variant === 0 ? [1 - to, bottom, 1 - from, top] : [from, bottom, to, top];
    solid.card(middle(item), item.w, item.h, uv, whiteLight, item.yaw);
  },

  /** Lies on the floor. */
  confetti({ solid, flags, random }, { x, y, z, w, d, variant }) {
    const angle = Math.PI * random();
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const corner = (along: number, across: number): Point => [
      x + along * w * cos - across * d * sin,
      y,
      z + along * w * sin + across * d * cos,
    ];
    solid.quad(
      [corner(-0.5, 0.5), corner(0.5, 0.5), corner(0.5, -0.5), corner(-0.5, -0.5)],
      whiteUv,
      scaleLight(flags[variant], 0.8),
    );
  },
};

interface Ring {
  readonly radius: number;
  readonly y: number;
}

/** A body turned about an upright axis, its rings from the top down. */
function addTurned(
  solid: PropMeshBuilder,
  { x, z }: PropItem,
  rings: readonly Ring[],
  sides: number,
  colourAt: (ring: number, side: number) => LinearColour,
): void {
  const [u, v] = whiteUv;
  const corners = rings.map(({ radius, y }, ring) =>
    Array.from({ length: sides + 1 }, (_, side) => {
      const angle = (2 * Math.PI * side) / sides;
      const at: Point = [x + radius * Math.cos(angle), y, z + radius * Math.sin(angle)];
      return solid.vertex(at, u, v, colourAt(ring, side));
    }),
  );
  for (const [ring, below] of corners.slice(1).entries()) {
    const above = corners[ring];
    for (let side = 0; side < sides; side++) {
      solid.triangle(above[side], below[side], above[side + 1]);
      solid.triangle(above[side + 1], below[side], below[side + 1]);
    }
  }
}

/** Clay, lit from the left, with earth in it, on the dark without which it would seem to float. */
function addPot(solid: PropMeshBuilder, item: PropItem, primary: LinearColour): void {
  const { w, h } = item;
  const clay = mixLight(scaleLight(primary, 0.9), [0.25, 0.12, 0.06], 0.4);
  const sides = 16;
  const rings = [
    { radius: 0, y: 0.185 * h },
    { radius: 0.17 * w, y: 0.185 * h },
    { radius: 0.2 * w, y: 0.2 * h },
    { radius: 0.14 * w, y: 0.01 },
  ];
  addTurned(solid, item, rings, sides, (ring, side) =>
    ring < 2 ? dark : scaleLight(clay, 0.75 - 0.4 * Math.cos((2 * Math.PI * side) / sides)),
  );
  const shadow = [
    { radius: 0, y: 0.006 },
    { radius: 0.17 * w, y: 0.006 },
  ];
  addTurned(solid, item, shadow, sides, () => dark);
}

/** A cord that leads up, higher than anybody sees. */
function hang(solid: PropMeshBuilder, [x, y, z]: Point): void {
  const ceiling = 8;
  solid.card([x, (y + ceiling) / 2, z], 0.015, ceiling - y, whiteUv, dark);
}

/** A ribbed paper body between two caps, on a cord, with a tassel. */
function addLantern({ solid, glow, colours, candle }: Workshop, item: PropItem): void {
  const { x, y, z, w, h } = item;
  const body = mixLight([0.55, 0.035, 0.02], colours.accent, 0.15);
  const polars = Array.from({ length: 8 }, (_, ring) => Math.PI * ((0.86 * ring) / 7 + 0.07));
  const rings = polars.map((polar) => ({
    radius: (w / 2) * Math.sin(polar),
    y: y + (h / 2) * Math.cos(polar),
  }));
  addTurned(solid, item, rings, 10, (ring, rib) =>
    scaleLight(body, (0.45 + 0.75 * Math.sin(polars[ring]) ** 3) * (rib % 2 === 0 ? 1 : 0.85)),
  );
  for (const end of [-1, 1]) {
    solid.card([x, y + end * 0.49 * h, z + 0.001], 0.55 * w, 0.1 * h, whiteUv, gold);
  }
  hang(solid, [x, y + h / 2, z]);
  solid.card([x, y - h / 2 - 0.12, z + 0.002], 0.03, 0.22, whiteUv, gold);
  glow?.card([x, y, z + w / 2 + 0.02], 2.6 * w, 2.2 * h, wholeUv, candle);
}

/** Triangles of cloth on a rope that sags between its ends. */
function addBunting({ solid, flags }: Workshop, { x, y, z, w, h, variant, run }: PropItem): void {
  const length = run ? Math.abs(run.to - run.from) : w;
  const sag = variant / 100;
  const on = (share: number, below = 0): Point => {
    const height = y + h / 2 - 4 * sag * share * (1 - share) - below;
    if (!run) return [x + (share - 0.5) * w, height, z];
    const point = surroundPoint(run.from + share * (run.to - run.from), run.inset);
    return [point.x, height, point.z];
  };
  const [u, v] = whiteUv;
  hang(solid, on(0));
  hang(solid, on(1));
  const count = Math.max(1, Math.floor(length / 0.36));
  for (let i = 0; i < count; i++) {
    const [start, end] = [i / count, (i + 1) / count];
    solid.quad([on(start, 0.012), on(end, 0.012), on(end, -0.012), on(start, -0.012)], whiteUv, dark);
    const [left, right] = [on(start + 0.1 / count), on(end - 0.1 / count)];
    const [tipX, , tipZ] = on((start + end) / 2);
    const tip: Point = [tipX, (left[1] + right[1]) / 2 - 0.3, tipZ];
    const colour = flags[i % flags.length];
    solid.triangle(
      solid.vertex(left, u, v, colour),
      solid.vertex(tip, u, v, scaleLight(colour, 0.75)),
      solid.vertex(right, u, v, colour),
    );
  }
}

/** A tube with a halo; along the wall it is bent, as a row of short pieces. */
function addNeon({ solid, glow, colours }: Workshop, item: PropItem): void {
  const { y, h, run } = item;
  const halo = 0.16;
  const piece = (x: number, z: number, w: number, yaw: number): void => {
    solid.card([x, y, z], w, h, whiteUv, colours.neon, yaw);
    glow?.card(
      [x, y, z + 0.02 * Math.cos(yaw)],
      w + 2 * halo,
      h + 2 * halo,
      wholeUv,
      scaleLight(colours.neon, 0.32),
      yaw,
    );
  };
  if (!run) {
    piece(item.x, item.z, item.w, item.yaw ?? 0);
    return;
  }
  const length = run.to - run.from;
  const pieces = Math.max(1, Math.ceil(Math.abs(length) / 0.5));
  for (let i = 0; i < pieces; i++) {
    const { x, z, yaw } = surroundPoint(run.from + ((i + 0.5) / pieces) * length, run.inset);
    piece(x, z, Math.abs(length) / pieces + 0.01, yaw);
  }
}

/** A cone of light from above, soft toward its edges as the player sees them, and the pool that it throws on the floor. */
function addSpotlight({ glow, colours }: Workshop, { x, y, z, w, h }: PropItem): void {
  if (!glow) return;
  const light = mixLight(colours.light, whiteLight, 0.3);
  const sides = 14;
  const sight = Math.atan2(x, camera.distance - z);
  const [top, foot] = [y + h / 2, 0.02];
  const ring = (side: number) => {
    const angle = (2 * Math.PI * side) / sides;
    const [along, across] = [Math.cos(angle), Math.sin(angle)];
    const at = (radius: number, height: number): Point => [x + radius * along, height, z + radius * across];
    const u = 0.5 + 0.5 * Math.cos(angle - sight);
    return {
      low: glow.vertex(at(w / 2, foot), u, 0.5, black),
      high: glow.vertex(at(0.05, top), u, 0.5, scaleLight(light, 0.06)),
    };
  };
  for (let side = 0, from = ring(0); side < sides; side++) {
    const to = ring(side + 1);
    glow.triangle(from.low, to.low, to.high);
    glow.triangle(from.low, to.high, from.high);
    from = to;
  }
  const half = (1.15 * w) / 2;
  glow.quad(
    [
      [x - half, 0.012, z + half],
      [x + half, 0.012, z + half],
      [x + half, 0.012, z - half],
      [x - half, 0.012, z - half],
    ],
    wholeUv,
    scaleLight(light, 0.08),
  );
}
