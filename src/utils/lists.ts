/** Cuts a list into lists of at most `size`. */
export function chunk<T>(list: readonly T[], size: number): T[][] {
  return Array.from({length: Math.ceil(list.length / size)}, (_, index) =>
    list.slice(index * size, (index + 1) * size),
  );
}

/** Each value once, in the order of first appearance. */
export function unique<T>(values: Iterable<T>): T[] {
  return [...new Set(values)];
}

/** Whether the lengths or the sets of values differ; order does not count. */
export function hasArrayChanged<T>(a: readonly T[], b: readonly T[]): boolean {
  const inA = new Set(a);
  return a.length !== b.length || inA.size !== new Set(b).size || b.some((value) => !inA.has(value));
}

export function sum(numbers: readonly number[]): number {
  return numbers.reduce((total, number) => total + number, 0);
}
