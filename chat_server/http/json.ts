/** Real servers send `null` for an empty list. */
export function toJson(body: unknown): string {
  return JSON.stringify(body, (_, value: unknown) => (Array.isArray(value) && value.length === 0 ? null : value)) ?? '';
}
