/** The way back from a place on the table to the place of the screen that aims there. */

interface ScreenPoint {
  x: number;
  y: number;
}

interface PlanePoint {
  readonly x: number;
  readonly z: number;
}

const rounds = 8;
const closeEnough = 1e-5; // m
const probe = 0.001;
const longestStep = 0.5;

/** Newton's method; null when the plane can't be seen from there. */
export function solvePointerForTarget(
  target: PlanePoint,
  start: Readonly<ScreenPoint>,
  project: (x: number, y: number) => PlanePoint | null,
): ScreenPoint | null {
  // Read at once: the answers of `project` may all be one record.
  const missAt = (x: number, y: number): ScreenPoint | null => {
    const point = project(x, y);
    return point && { x: point.x - target.x, y: point.z - target.z };
  };
  let { x, y } = start;
  for (let round = 0; round < rounds; round++) {
    const miss = missAt(x, y);
    if (!miss) return null;
    if (Math.hypot(miss.x, miss.y) < closeEnough) break;
    const besideX = missAt(x + probe, y);
    const besideY = missAt(x, y + probe);
    if (!besideX || !besideY) return null;
    const a = (besideX.x - miss.x) / probe;
    const b = (besideY.x - miss.x) / probe;
    const c = (besideX.y - miss.y) / probe;
    const d = (besideY.y - miss.y) / probe;
    const determinant = a * d - b * c;
    if (!(Math.abs(determinant) >= 1e-9)) return null;
    const stepX = (b * miss.y - d * miss.x) / determinant;
    const stepY = (c * miss.x - a * miss.y) / determinant;
    const scale = Math.min(1, longestStep / Math.hypot(stepX, stepY));
    x += stepX * scale;
    y += stepY * scale;
  }
  return { x, y };
}
