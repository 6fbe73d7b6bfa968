/** The router would open a link as a route, and find none: the launch decides where the app starts. */
// Not built yet.
export function redirectSystemPath({initial}: {path: string; initial: boolean}): string | null {
  return initial ? '/' : null;
}
