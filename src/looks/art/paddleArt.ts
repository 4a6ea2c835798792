/*
 * Draws paddles as vector shapes, and lays a finer canvas picture over that drawing once there is
 * one. The picture is either cut from a loaded image or painted by code, and the result is kept by
 * key so that other thumbnails of the same paddle only copy it. Loading waits until the element is
 * seen, and painting also waits for its turn in the frame queue. When a picture fails, the drawing
 * stays and the whole load is tried again later.
 */
import type { LookItem, PaddlePattern } from '#core/catalogue/lookTypes';
import { makeElement } from '#elements/makeElement';
import { makeSvg } from '#elements/makeSvg';
import { cssColour } from '#paint/colours';
import { lookSeed, type PaddleStyle, resolvePaddleStyle } from '#paint/lookStyles';
import { PADDLE_TEMPLATE, paddlePathTexts } from '#paint/paddleOutline';
import { paddlePatternSpec, paintPaddle } from '#paint/paddlePainter';
import { cutPaddlePicture } from '#paint/paddlePictures';
import { markPictureLoaded } from '#paint/pictureFetch';
import { retryImageLater } from './imageRetries';
import { paintInTurn } from './paintInTurn';
import { area, disc, drawing, line, tinted, view } from './svg';
import { whenVisible } from './whenVisible';

/**
 * The template's height fills the 64 units; the width left over is halved to centre the paddle.
 */
const scale = view / PADDLE_TEMPLATE.height;
const left = (view - PADDLE_TEMPLATE.width * scale) / 2;
const paths = paddlePathTexts(scale);

/** Patterns are drawn on a blade of radius 22 about (32, 26). */
const bladeFrame = [
  `translate(32 ${PADDLE_TEMPLATE.cy * scale})`,
  `scale(${(PADDLE_TEMPLATE.bw * scale) / 22})`,
  'translate(-32 -26)',
].join(' ');

const dots = [
  [22, 18, 1.6],
  [38, 15, 1.2],
  [42, 30, 1.8],
  [27, 35, 1.2],
  [33, 25, 1],
] as const;

const patterns: Readonly<Partial<Record<PaddlePattern, (colour: string) => SVGElement[]>>> = {
  plain: () => [],
  swirl: (colour) => [
    line(
      'M32 6C46 6 51 17 50 27S40 44 31 43 16 35 17 26 25 13 33 14 43 21 42 28 35 36 30 34 25 27 29 24',
      colour,
      3,
    ),
  ],
  cracks: (colour) => [
    line('M15 17L23 20 26 27 34 29', colour, 2),
    line('M49 16L42 21 41 28 36 33 38 41', colour, 2),
    line('M19 38L25 35 28 39', colour, 2),
  ],
  weave: (colour) =>
    [-9, -4.5, 0, 4.5, 9].map((off) => {
      // Half the stripe's extent along x and y. For each offset both ends land √(2 · 180), about
      // 19 units, from the centre, which keeps the round ends inside the blade's 22. At offset 0
      // it is 13.4, at 9 it is 9.9.
      const reach = Math.sqrt(180 - off * off); // to the blade's edge
      const from = `M${32 + off - reach} ${26 - off - reach}`;
      return line(`${from}l${2 * reach} ${2 * reach}`, colour, 2.5, { opacity: 0.35 });
    }),
  feathers: (colour) => [
    area(
      'M32 47C20 45 15 37 17 28 20 33 22 33 23 31 22 25 25 20 29 17 28 23 31 25 33 28 35 25 36 22 35 18 41 22 43 27 41 32 44 32 46 30 47 27 49 37 44 45 32 47Z',
      colour,
      0.85,
    ),
  ],
};

export function paddleArt({ rubber, handle, pattern, accent, aura }: PaddleStyle): SVGElement {
  // A pattern without an entry in the table gets the dots, so new patterns still show something.
  const paintPattern = patterns[pattern] ?? ((colour) => dots.map(([x, y, r]) => disc(x, y, r, colour)));
  const blade = {
    d: paths.blade,
    fill: cssColour(rubber),
    stroke: 'black',
    'stroke-opacity': 0.25,
    'stroke-width': 1.2,
  };
  const place = { transform: `translate(${left} 0)` };
  // Back to front: the handle comes last and covers whatever of the pattern reaches down over it.
  return drawing([
    ...(aura === undefined ? [] : [disc(32, 26, 27, cssColour(aura), 0.35)]),
    makeSvg('g', place, area(paths.edge, tinted(handle, 0x555555)), makeSvg('path', blade)),
    makeSvg('g', { transform: bladeFrame }, ...(accent === undefined ? [] : paintPattern(cssColour(accent)))),
    makeSvg('g', place, area(paths.handle, cssColour(handle))),
  ]);
}

const finished = new Map<string, HTMLCanvasElement>(); // by picture address, or look id of painted ones

/** The paddle itself, cut from its picture or painted, over its drawing. */
export function paddlePictureArt({ id }: LookItem, url: string | null): HTMLElement {
  const style = resolvePaddleStyle(id);
  const canvas = makeElement('canvas');
  const art = makeElement('span', { class: 'look-pic look-pic-paddle' }, paddleArt(style), canvas);
  const key = url ?? id;

  // The finished canvas is kept and copied from, never put on the page itself, as one element
  // can't stand in several thumbnails. Setting the size clears the target, so it comes before the
  // copy.
  const show = (paddle: HTMLCanvasElement) => {
    finished.set(key, paddle);
    canvas.width = paddle.width;
    canvas.height = paddle.height;
    canvas.getContext('2d')?.drawImage(paddle, 0, 0);
    art.classList.add('loaded');
  };
  // A function, so that the pattern is worked out only if this thumbnail really has to paint.
  const spec = () => paddlePatternSpec(style, lookSeed(id), 'inverted');
  const load = () => {
    const known = finished.get(key);
    if (known) show(known);
    else if (url === null) paintInTurn(art, () => show(finished.get(key) ?? paintPaddle(spec(), 1)));
    else loadPicture(url);
  };
  const loadPicture = (address: string) => {
    const picture = new Image();
    picture.decoding = 'async';
    picture.onload = () => {
      markPictureLoaded(address);
      // Another thumbnail may have cut this picture while ours was loading. Otherwise the cut is
      // told how many picture pixels make one template unit: a picture twice as wide as the
      // template gives 2.
      show(finished.get(key) ?? cutPaddlePicture(picture, picture.naturalWidth / PADDLE_TEMPLATE.width));
    };
    // Retrying goes through load, which looks among the finished ones before it asks for the
    // picture again.
    picture.onerror = () => retryImageLater(art, load);
    picture.src = address;
  };
  if (finished.has(key)) load();
  else whenVisible(art, load);
  return art;
}
