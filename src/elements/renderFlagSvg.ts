import { type FlagDesign, type FlagOverlay, flagDesigns } from './flagDesigns';

const width = 120;
const height = 80;
const bleed = 1; // each band runs under the next, so no hairline shows between them

const num = (value: number): string => String(Math.round(value * 100) / 100);

const rect = (x: number, y: number, w: number, h: number, fill: string): string =>
  `<rect x="${num(x)}" y="${num(y)}" width="${num(w)}" height="${num(h)}" fill="${fill}"/>`;

const disc = (x: number, y: number, r: number, fill: string): string =>
  `<circle cx="${num(x)}" cy="${num(y)}" r="${num(r)}" fill="${fill}"/>`;

const polygon = (points: readonly (readonly [x: number, y: number])[], fill: string): string =>
  `<polygon points="${points.map(([x, y]) => `${num(x)},${num(y)}`).join(' ')}" fill="${fill}"/>`;

function star(x: number, y: number, radius: number, tips: number, inner: number, fill: string): string {
  const corners = Array.from({ length: 2 * tips }, (_, corner) => {
    const angle = -Math.PI / 2 + (corner * Math.PI) / tips;
    const reach = corner % 2 === 0 ? radius : inner * radius;
    return [x + reach * Math.cos(angle), y + reach * Math.sin(angle)] as const;
  });
  return polygon(corners, fill);
}

/** A crossbar and an upright, from edge to edge. */
const bars = (centreX: number, thick: number, fill: string): string =>
  rect(0, (height - thick) / 2, width, thick, fill) + rect(centreX - thick / 2, 0, thick, height, fill);

function overlayMarkup(overlay: FlagOverlay): string {
  switch (overlay.o) {
    case 'disc':
      return disc(overlay.x * width, overlay.y * height, overlay.r * height, overlay.c);
    case 'ring':
      return `<circle cx="${num(overlay.x * width)}" cy="${num(overlay.y * height)}" r="${num(overlay.r * height)}" fill="none" stroke="${overlay.c}" stroke-width="${num(overlay.w * height)}"/>`;
    case 'star': {
      const { x, y, r, points = 5, inner = 0.4, c } = overlay;
      return star(x * width, y * height, r * height, points, inner, c);
    }
    case 'nordic': {
      const { w, c, inner, innerW = 0 } = overlay;
      const upright = 0.36 * width;
      return bars(upright, w * height, c) + (inner ? bars(upright, innerW * height, inner) : '');
    }
    case 'cross': {
      const thick = overlay.w * height;
      const long = overlay.len * height;
      return (
        rect((width - long) / 2, (height - thick) / 2, long, thick, overlay.c) +
        rect((width - thick) / 2, (height - long) / 2, thick, long, overlay.c)
      );
    }
    case 'fullcross':
      return bars(width / 2, overlay.w * height, overlay.c);
    case 'saltire':
      return `<path d="M0 0L${width} ${height}M${width} 0L0 ${height}" fill="none" stroke="${overlay.c}" stroke-width="${num(overlay.w * height)}"/>`;
    case 'diamond': {
      const x = overlay.inset * width;
      const y = overlay.inset * height;
      return polygon(
        [
          [width / 2, y],
          [width - x, height / 2],
          [width / 2, height - y],
          [x, height / 2],
        ],
        overlay.c,
      );
    }
    case 'triangle':
      return polygon(
        [
          [0, 0],
          [overlay.depth * width, height / 2],
          [0, height],
        ],
        overlay.c,
      );
    case 'canton':
      return rect(0, 0, overlay.w * width, overlay.h * height, overlay.c);
    case 'dots': {
      const { x, y, w, h, cols, rows, c } = overlay;
      return Array.from({ length: rows * cols }, (_, dot) =>
        disc(
          (x + (w * ((dot % cols) + 0.5)) / cols) * width,
          (y + (h * (Math.floor(dot / cols) + 0.5)) / rows) * height,
          0.018 * height,
          c,
        ),
      ).join('');
    }
    case 'taegeuk': {
      const radius = height / 4;
      const half = (sweep: 0 | 1, fill: string): string =>
        `<path d="M${width / 2 - radius} ${height / 2}A${radius} ${radius} 0 0 ${sweep} ${width / 2 + radius} ${height / 2}Z" fill="${fill}"/>`;
      const bar = (x: number, y: number): string =>
        rect(x * width - 0.06 * height, y * height - 0.05 * height, 0.12 * height, 0.1 * height, '#111');
      return (
        half(1, '#CD2E3A') +
        half(0, '#0047A0') +
        bar(0.2, 0.22) +
        bar(0.8, 0.22) +
        bar(0.2, 0.78) +
        bar(0.8, 0.78)
      );
    }
  }
}

function bandMarkup({ stripes, colors, weights = [] }: FlagDesign): string {
  const weight = (band: number): number => weights[band] ?? 1;
  const sum = colors.reduce((total, _, band) => total + weight(band), 0);
  let before = 0;
  return colors
    .map((color, band) => {
      const start = before / sum;
      const share = weight(band) / sum;
      before += weight(band);
      return stripes === 'h'
        ? rect(0, start * height, width, share * height + bleed, color)
        : rect(start * width, 0, share * width + bleed, height, color);
    })
    .join('');
}

/** The design of a country's flag. Codes come from outside, so only the table's own keys count. */
export function flagDesign(code: string): FlagDesign | undefined {
  return Object.hasOwn(flagDesigns, code) ? flagDesigns[code] : undefined;
}

/** The markup of a country's flag on a field of 120 by 80 units; an unknown country gets that of new players. */
export function renderFlagSvg(code: string): string {
  const design = flagDesign(code) ?? flagDesign('RO');
  if (!design) return '';
  return bandMarkup(design) + (design.overlays ?? []).map(overlayMarkup).join('');
}
