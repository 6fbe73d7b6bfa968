export type NewestRun = {
  /** Starts a run. Gives a function that tells whether this is still the newest one. */
  begin(): () => boolean;
  /** Starts no run. Gives a function that tells whether none has begun since. */
  watch(): () => boolean;
  /** From now on no run that has begun is the newest. */
  cancel(): void;
};

/** Keeps the late answer to an old question from replacing the answer to a newer one. */
export function newestRun(): NewestRun {
  let newest = 0;
  function watch() {
    const run = newest;
    return () => run === newest;
  }
  return {
    begin() {
      newest++;
      return watch();
    },
    watch,
    cancel() {
      newest++;
    },
  };
}
