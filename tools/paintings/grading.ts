/** Shifts a picture's colours to a wanted mean. Black stays black and white stays white: embers keep their heat. */
import { type Canvas, makeCanvas } from '#paint/canvas';

type Bytes = readonly [r: number, g: number, b: number];

/** Only what lies under the drawn part of `part` counts for the mean; all of the picture is graded. */
export function gradeTo(picture: HTMLCanvasElement, wanted: Bytes, part?: Canvas): void {
  const context = picture.getContext('2d');
  if (!context) return;
  const sample = samplePixels(picture, part);
  const image = context.getImageData(0, 0, picture.width, picture.height);
  for (const channel of [0, 1, 2] as const) {
    const curve = curveTo(
      sample.map((pixel) => pixel[channel]),
      wanted[channel],
    );
    for (let at = channel; at < image.data.length; at += 4) image.data[at] = curve[image.data[at]];
  }
  context.putImageData(image, 0, 0);
}

function samplePixels(picture: HTMLCanvasElement, part?: Canvas): Bytes[] {
  const [width, height] = part ? [part.canvas.width, part.canvas.height] : [128, 128];
  const { context } = makeCanvas(width, height);
  context.drawImage(picture, 0, 0, width, height);
  const { data } = context.getImageData(0, 0, width, height);
  const counted = part?.context.getImageData(0, 0, width, height).data;
  const pixels: Bytes[] = [];
  for (let at = 0; at < data.length; at += 4) {
    if (!counted || counted[at + 3] === 255) pixels.push([data[at], data[at + 1], data[at + 2]]);
  }
  return pixels;
}

/** The power curve that gives these values the wanted mean, found by halving. */
function curveTo(values: readonly number[], wanted: number): Uint8ClampedArray {
  let [low, high] = [0.1, 10];
  let curve = powerCurve(1);
  for (let i = 0; i < 16; i++) {
    const power = Math.sqrt(low * high);
    curve = powerCurve(power);
    const mean = values.reduce((sum, value) => sum + curve[value], 0) / values.length;
    if (mean > wanted) low = power;
    else high = power;
  }
  return curve;
}

function powerCurve(power: number): Uint8ClampedArray {
  return Uint8ClampedArray.from({ length: 256 }, (_, value) => 255 * (value / 255) ** power);
}
