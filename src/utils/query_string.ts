export type QueryParameters = Record<string, string | number | boolean | null | undefined>;

/** "?a=1&b=2". A parameter without a value is left out; false and 0 are values. */
export function buildQueryString(parameters: QueryParameters): string {
  const entries = Object.entries(parameters);
  const pairs = entries.flatMap(([key, value]) =>
    value === null || value === undefined ? [] : `${key}=${encodeURIComponent(value)}`,
  );
  return entries.length ? `?${pairs.join('&')}` : '';
}
