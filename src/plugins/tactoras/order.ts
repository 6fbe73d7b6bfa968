/** What the order does not name comes last, as it stood. */
export function sortByOrder<Entry extends {id: string}>(entries: readonly Entry[], order: readonly string[]): Entry[] {
  const places = new Map(order.map((id, index) => [id, index]));
  const placeOf = ({id}: Entry) => places.get(id) ?? order.length;
  return [...entries].sort((a, b) => placeOf(a) - placeOf(b));
}

export function areItemsOrdersEqual(order: readonly string[], other?: readonly string[]): boolean {
  return order.length === other?.length && order.every((id, index) => id === other[index]);
}
