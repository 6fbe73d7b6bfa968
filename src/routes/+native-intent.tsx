/** The router would open a link as a route, and find none. The launch and `listenForLinks` follow links instead. */
export function redirectSystemPath({initial}: {path: string; initial: boolean}): string | null {
  return initial ? '/' : null;
}
