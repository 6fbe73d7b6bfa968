// Not built yet.
export function QxBlocksComponentLibrary() {
  return null;
}
