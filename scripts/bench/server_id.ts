/** Makes ids that are as long and as scattered as those of a server. */
export function serverId(kind: string, count: number): string {
  return (Math.imul(count, 2654435761) >>> 0).toString(36).padEnd(26, `_${kind}`);
}
