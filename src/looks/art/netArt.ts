/*
 * Draws a net between two posts, in one of two ways that the resolved style decides. Woven nets
 * are a single path per weave, cut off at the net's edges by a clip. Picture nets fill two strips
 * with patterns that hold images, over strips in the accent colour that show until the images
 * come. Clips and patterns are referred to by id, and ids count for the whole page, so a running
 * number keeps those of several nets apart.
 */
import type { LookItem, NetWeave } from '#core/catalogue/lookTypes';
import { makeSvg } from '#elements/makeSvg';
import { cssColour } from '#paint/colours';
import { catalogFileUrl } from '#paint/lookPictures';
import { isPictureNet, type PictureNet, resolveNetStyle } from '#paint/lookStyles';
import { markPictureLoaded } from '#paint/pictureFetch';
import { retryImageLater } from './imageRetries';
import { loadWhenSeen } from './pictureArt';
import { area, box, drawing, line } from './svg';

const [left, right, top, bottom] = [8, 56, 25, 43]; // of the cords

let drawn = 0; // nets on this page: what one refers to has the number in its id

export function netArt({ id }: LookItem): SVGElement {
  const style = resolveNetStyle(id);
  drawn++;
  if (isPictureNet(style)) return pictureNetArt(style, drawn);
  const { cords, tape, weave } = style;
  const { path, width } = weaves[weave];
  const isDyed = cords !== 0xffffff; // plain cords are black
  const clip = `look-net-clip-${drawn}`;
  return drawing([
    makeSvg('clipPath', { id: clip }, box(left, top, right - left, bottom - top, 'none')),
    box(left, top, right - left, bottom - top, isDyed ? 'rgba(16,24,40,0.6)' : 'rgba(214,226,240,0.55)'),
    line(path, isDyed ? cssColour(cords) : '#26262a', width, { 'clip-path': `url(#${clip})` }),
    box(left, 22, 48, 4, cssColour(tape)),
    ...frame(style.posts),
  ]);
}

const frame = (posts = 0x2a2a2a): SVGElement[] => [
  ...[4, 56].map((x) => makeSvg('rect', { x, y: 20, width: 4, height: 26, rx: 1, fill: cssColour(posts) })),
  line('M2 46H62', '#1d7a46', 3, { 'stroke-linecap': 'butt' }),
];

/** Every number from one up to the other, which is left out. */
function steps(from: number, to: number, step: number): number[] {
  // From 12 to 56 by 6 the count is 44 / 6 rounded up, so 8 numbers, 12 to 54. A last step that
  // falls short of the end is still included.
  return Array.from({ length: Math.ceil((to - from) / step) }, (_, i) => from + step * i);
}

const upright = (xs: readonly number[]) => xs.map((x) => `M${x} ${top}V${bottom}`).join('');
const level = (ys: readonly number[]) => ys.map((y) => `M${left} ${y}H${right}`).join('');

function honeycomb(): string {
  // Cells stand on a corner and are 6 wide, which makes a side about 3.46. Rows lie 1.5 sides
  // apart, and odd ones shift by half a cell to interlock.
  const side = 6 / Math.sqrt(3);
  const cells = steps(0, 22, 1.5 * side).flatMap((down, row) =>
    steps(row % 2 === 0 ? left : left + 3, 62, 6).map((x) => [x, top + down]),
  );
  // Three sides a cell are enough: the left one and the two upper ones. The neighbour to the right
  // and the row below draw the others, so no cord is laid twice.
  return cells
    .map(([x, y]) => `M${x - 3} ${y + side / 2}V${y - side / 2}L${x} ${y - side}L${x + 3} ${y - side / 2}`)
    .join('');
}

/**
 * Worked out once, as the module loads, so the consts used here must be declared further up.
 * Diamonds start at -14 because their cords lean 18 units across the net's height; what overshoots
 * is clipped.
 */
const weaves: Readonly<Record<NetWeave, { path: string; width: number }>> = {
  square: { path: upright(steps(12, right, 6)) + level([29, 34, 39]), width: 1.2 },
  fine: { path: upright(steps(9.5, right, 3)) + level(steps(27, bottom, 2.5)), width: 0.7 },
  diamond: {
    path: steps(-14, 60, 6)
      .map((x) => `M${x} ${top}L${x + 18} ${bottom}M${x + 18} ${top}L${x} ${bottom}`)
      .join(''),
    width: 1.1,
  },
  hex: { path: honeycomb(), width: 0.9 },
};

function pictureNetArt({ picture, accent, posts }: PictureNet, number: number): SVGElement {
  const parts = [
    { name: 'mesh', y: 26, tile: 68, height: 17, url: catalogFileUrl(picture.mesh), standIn: 0.3 },
    { name: 'tape', y: 22, tile: 64, height: 4, url: catalogFileUrl(picture.tape), standIn: 1 },
  ].map(({ name, y, tile, height, url, standIn }) => {
    const id = `look-net-${name}-${number}`;
    const image = makeSvg('image', { width: tile, height, preserveAspectRatio: 'none' });
    const pattern = { id, x: left, y, width: tile, height, patternUnits: 'userSpaceOnUse' };
    const strip = `M${left} ${y}H${right}V${y + height}H${left}Z`;
    return {
      url,
      image,
      shapes: [
        makeSvg('pattern', pattern, image),
        area(strip, cssColour(accent), standIn),
        area(strip, `url(#${id})`),
      ],
    };
  });
  const art = drawing([...parts.flatMap(({ shapes }) => shapes), ...frame(posts)]);

  // The listeners go on first, since loadWhenSeen may set the addresses before it returns.
  for (const { image, url } of parts) {
    image.addEventListener('load', () => markPictureLoaded(url));
    image.addEventListener('error', () =>
      retryImageLater(image, () => {
        // The address is the same as before, so it is taken off first to make the browser ask
        // anew.
        image.removeAttribute('href');
        image.setAttribute('href', url);
      }),
    );
  }
  const urls = parts.map(({ url }) => url);
  loadWhenSeen(art, urls, () => {
    for (const { image, url } of parts) image.setAttribute('href', url);
  });
  return art;
}
