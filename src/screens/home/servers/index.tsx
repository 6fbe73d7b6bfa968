// Not built yet.
export function Servers() {
  return null;
}
