/** Real servers send `null` for a list in which nothing is. */
export function toJson(body: unknown): string {
  return JSON.stringify(body, (_, value: unknown) => (Array.isArray(value) && value.length === 0 ? null : value)) ?? '';
}
