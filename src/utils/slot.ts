type Slot<Call> = Call & {fill(call: Call): void};

/**
 * A typed call from a low module to one above it, which it could not import without a cycle.
 * `start_up.ts` fills every slot; until then the fallback answers.
 */
export function declareSlot<Args extends unknown[], Result>(
  name: string,
  fallback: (...args: Args) => Result,
): Slot<(...args: Args) => Result> {
  let current = fallback;
  const slot = (...args: Args) => current(...args);
  // Stack traces show the slot under its own name.
  Object.defineProperty(slot, 'name', {value: name});
  return Object.assign(slot, {
    fill(call: typeof fallback) {
      current = call;
    },
  });
}
