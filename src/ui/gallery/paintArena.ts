/** A table under lamps, bright where the play is: the hardest ground that words have to stand on. */
export function paintArena(canvas: HTMLCanvasElement): void {
  canvas.width = innerWidth;
  canvas.height = innerHeight;
  const pen = canvas.getContext('2d');
  if (!pen) return;
  const { width, height } = canvas;
  const shape = (color: string, corners: readonly (readonly [number, number])[]): void => {
    pen.fillStyle = color;
    pen.beginPath();
    for (const [x, y] of corners) pen.lineTo(width / 2 + x * height, y * height);
    pen.fill();
  };
  const wall = pen.createLinearGradient(0, 0, 0, height);
  wall.addColorStop(0, '#27384c');
  wall.addColorStop(0.42, '#5d7488');
  wall.addColorStop(0.43, '#a2542f');
  wall.addColorStop(1, '#7c3a1d');
  pen.fillStyle = wall;
  pen.fillRect(0, 0, width, height);
  shape('#e8edf2', [
    [-0.255, 0.395],
    [0.255, 0.395],
    [0.47, 0.8],
    [-0.47, 0.8],
  ]);
  shape('#2a6fc4', [
    [-0.25, 0.4],
    [0.25, 0.4],
    [0.457, 0.79],
    [-0.457, 0.79],
  ]);
  shape('#dfe7ee', [
    [-0.36, 0.46],
    [0.36, 0.46],
    [0.36, 0.47],
    [-0.36, 0.47],
  ]);
  shape('#10182366', [
    [-0.36, 0.47],
    [0.36, 0.47],
    [0.36, 0.52],
    [-0.36, 0.52],
  ]);
}
