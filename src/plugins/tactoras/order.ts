/** Entries that `order` does not name come last, in their former order. */
export function sortByOrder<Entry extends {id: string}>(entries: readonly Entry[], order: readonly string[]): Entry[] {
  const places = new Map(order.map((id, index) => [id, index]));
  const placeOf = ({id}: Entry) => places.get(id) ?? order.length;
  return [...entries].sort((a, b) => placeOf(a) - placeOf(b));
}
