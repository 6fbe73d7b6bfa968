type Class = new (...args: never[]) => object;

/** What has the members of every type in a union. */
type Intersection<Union> = (Union extends unknown ? (one: Union) => void : never) extends (all: infer All) => void
  ? All
  : never;

/** One subclass of `Base` with the methods of all parts. Each part is a subclass of `Base` without own fields. */
export function mix<Args extends unknown[], Part extends Class>(
  Base: new (...args: Args) => object,
  parts: readonly Part[],
) {
  class Mixed extends Base {}
  for (const part of parts) {
    const {constructor: _, ...methods} = Object.getOwnPropertyDescriptors<object>(part.prototype);
    Object.defineProperties(Mixed.prototype, methods);
  }
  return Mixed as new (...args: Args) => Intersection<InstanceType<Part>>;
}
