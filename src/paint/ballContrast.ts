import { builtInTableStyles } from './builtInStyles';
import { colourFromBytes, colourLuminance } from './colours';

export const leastBallContrast = 3; // what can just be followed in play

/** How well a drawn ball stands out on the classic table: the contrast of its mean light, from 1 up. */
export function ballContrast(pixels: Uint8ClampedArray): number {
  let light = 0;
  let count = 0;
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at + 3] < 255) continue;
    light += colourLuminance(colourFromBytes(pixels[at], pixels[at + 1], pixels[at + 2]));
    count++;
  }
  const table = colourLuminance(builtInTableStyles['table-classic'].surface);
  return (light / count + 0.05) / (table + 0.05);
}
