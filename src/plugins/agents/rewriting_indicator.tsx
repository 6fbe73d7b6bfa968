// Not built yet.
export function RewritingIndicator() {
  return null;
}
