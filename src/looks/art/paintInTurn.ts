/** What takes long to paint, one picture a frame: a shelf that opens must not hold up the game behind it. */

const jobs: (() => void)[] = [];

export function paintInTurn(job: () => void): void {
  jobs.push(job);
  if (jobs.length === 1) requestAnimationFrame(paintNext);
}

function paintNext(): void {
  const [job] = jobs;
  try {
    job();
  } finally {
    jobs.shift();
    if (jobs.length > 0) requestAnimationFrame(paintNext);
  }
}
