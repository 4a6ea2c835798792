/** Runs one task after another, so that the last one asked for has the last word. A failed one is skipped. */
export function serialQueue(): (task: () => Promise<void>) => Promise<void> {
  let last = Promise.resolve();
  return (task) => {
    last = last.then(task).catch(() => {});
    return last;
  };
}
