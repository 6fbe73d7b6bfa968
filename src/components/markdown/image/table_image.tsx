export function MarkTableImage(_: object) {
  return null;
}
