export type Choose = <T>(choices: readonly T[]) => T;

/** The same choices for the same seed. */
export function chooser(seed: number): Choose {
  let value = seed * 7919;
  return (choices) => {
    value = (value * 48271) % 2147483647;
    return choices[value % choices.length];
  };
}

/** `SEEDS=1-200` tries others than the usual ones, and `SEEDS=17` or `SEEDS=17,31` repeats some. */
export function seedsOr(usual: string): number[] {
  return String(process.env.SEEDS ?? usual)
    .split(',')
    .map((range) => range.split('-').map(Number))
    .flatMap(([from, to = from]) => Array.from({length: to - from + 1}, (_, index) => from + index));
}
