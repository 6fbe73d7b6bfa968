/** Longer than the pause between two new rows while a list opens or scrolls. */
const CALM_MS = 400;

const waiting = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** Runs something once no new rows are being drawn. Waiting calls run one by one, so they never hold up a frame. */
export function whenCalm(run: () => void): () => void {
  waiting.add(run);
  clearTimeout(timer);
  timer = setTimeout(runNext, CALM_MS);
  return () => waiting.delete(run);
}

function runNext() {
  const [next] = waiting;
  if (next) {
    waiting.delete(next);
    timer = setTimeout(runNext);
    next();
  }
}
