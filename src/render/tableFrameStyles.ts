/**
 * The table frames that are built from data. Metres, in the room, for the standard table.
 *
 * A part's place in its list shifts the picture it is painted with, so that neighbours don't look sawn from one piece.
 */
import type { TableFrameId } from '#view/tableFrames';
import type { Point } from './bakedSolids';

export type FramePart = 'apron' | 'frame' | 'emissive';

interface Box {
  c: Point; // centre
  s: Point; // size
}

interface Beam {
  a: Point;
  b: Point;
  section: number; // side of its square cross-section
}

export type FramePrim = { name: string; part: FramePart } & (
  | { box: Box; beam?: undefined }
  | { beam: Beam; box?: undefined }
);

export interface TableFrameStyle {
  apronHex: number;
  frameHex: number;
  emissiveHex: number | null;
  roughness: number;
  metalness: number;
  prims: readonly FramePrim[];
}

export type BuiltFrameId = Exclude<TableFrameId, 'classic'>;

const box = (name: string, c: Point, s: Point, part: FramePart = 'frame'): FramePrim => ({
  name,
  part,
  box: { c, s },
});

const beam = (name: string, a: Point, b: Point, section: number): FramePrim => ({
  name,
  part: 'frame',
  beam: { a, b, section },
});

type Sign = -1 | 1;
const signs: readonly Sign[] = [-1, 1];

const sides = (make: (x: Sign) => readonly FramePrim[]) => signs.flatMap(make);

/** What stands at each end of the table, then what stands at its two corners there. */
const ends = (
  atEnd: (z: Sign) => readonly FramePrim[],
  atCorner: (x: Sign, z: Sign, name: string) => readonly FramePrim[],
) => signs.flatMap((z) => [...atEnd(z), ...sides((x) => atCorner(x, z, `${x},${z}`))]);

const apron: readonly FramePrim[] = [
  ...signs.map((x) => box(`apron-long-${x}`, [0.735 * x, 0.7025, 0], [0.025, 0.055, 2.71], 'apron')),
  ...signs.map((z) => box(`apron-end-${z}`, [0, 0.7025, 1.3425 * z], [1.445, 0.055, 0.025], 'apron')),
];

/** A trestle table. */
const wood: TableFrameStyle = {
  apronHex: 0xb77d43,
  frameHex: 0xa97038,
  emissiveHex: null,
  roughness: 0.46,
  metalness: 0,
  prims: [
    ...apron,
    ...ends(
      (z) => [
        box(`trestle-foot-beam-${z}`, [0, 0.064, 1.07 * z], [1.4, 0.08, 0.14]),
        box(`trestle-upper-crossbar-${z}`, [0, 0.685, z], [1.32, 0.075, 0.1]),
      ],
      (x, z, corner) => [
        box(`foot-pad-${corner}`, [0.64 * x, 0.012, 1.07 * z], [0.1, 0.024, 0.14]),
        beam(`square-leg-${corner}`, [0.64 * x, 0.09, 1.07 * z], [0.54 * x, 0.69, z], 0.08),
        beam(`knee-brace-${corner}`, [0.59 * x, 0.37, 1.035 * z], [0.22 * x, 0.67, z], 0.045),
      ],
    ),
    beam('central-long-stretcher', [0, 0.12, -1.07], [0, 0.12, 1.07], 0.075),
  ],
};

/** Square tubes. */
const metal: TableFrameStyle = {
  apronHex: 0x42474d,
  frameHex: 0x333940,
  emissiveHex: null,
  roughness: 0.4,
  metalness: 0.82,
  prims: [
    ...apron,
    ...ends(
      (z) => [beam(`upper-end-rail-${z}`, [-0.64, 0.6525, 1.07 * z], [0.64, 0.6525, 1.07 * z], 0.045)],
      (x, z, corner) => [
        box(`foot-${corner}`, [0.64 * x, 0.015, 1.07 * z], [0.065, 0.03, 0.065]),
        beam(`square-tube-leg-${corner}`, [0.64 * x, 0.03, 1.07 * z], [0.64 * x, 0.69, 1.07 * z], 0.045),
        beam(`end-knee-brace-${corner}`, [0.64 * x, 0.47, 1.07 * z], [0.44 * x, 0.65, 1.07 * z], 0.025),
      ],
    ),
    ...sides((x) => [beam(`upper-long-rail-${x}`, [0.64 * x, 0.6925, -1.1], [0.64 * x, 0.6925, 1.1], 0.06)]),
  ],
};

/** Block legs with glowing seams. */
const futuristic: TableFrameStyle = {
  apronHex: 0x202a33,
  frameHex: 0x17212b,
  emissiveHex: 0x00dfff,
  roughness: 0.38,
  metalness: 0.7,
  prims: [
    ...apron,
    ...ends(
      (z) => [box(`upper-end-rail-${z}`, [0, 0.6725, 1.04 * z], [1.38, 0.075, 0.16])],
      (x, z, corner) => [
        box(`monolith-leg-${corner}`, [0.62 * x, 0.35, 1.04 * z], [0.15, 0.62, 0.28]),
        box(`foot-${corner}`, [0.62 * x, 0.02, 1.04 * z], [0.17, 0.04, 0.3]),
        box(`vertical-cyan-seam-${corner}`, [0.696 * x, 0.35, 1.04 * z], [0.002, 0.55, 0.006], 'emissive'),
      ],
    ),
    ...sides((x) => [
      box(`upper-long-rail-${x}`, [0.62 * x, 0.6925, 0], [0.15, 0.075, 2.22]),
      box(`cyan-apron-long-${x}`, [0.7485 * x, 0.7025, 0], [0.002, 0.003, 2.68], 'emissive'),
    ]),
    ...signs.map((z) => box(`cyan-apron-end-${z}`, [0, 0.7025, 1.356 * z], [1.47, 0.003, 0.002], 'emissive')),
  ],
};

export const tableFrameStyles: Readonly<Record<BuiltFrameId, TableFrameStyle>> = { wood, metal, futuristic };
