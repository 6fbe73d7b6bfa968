// Not built yet.
export function ConnectionBanner() {
  return null;
}
