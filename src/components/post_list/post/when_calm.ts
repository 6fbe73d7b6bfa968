/** Longer than a scroll or an opening leaves between two rows. */
const CALM_MS = 400;

const waiting = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** For what can wait until no rows come any more. Then one runs after the other, so that none holds up a frame. */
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
