export function MarkdownImage(_: object) {
  return null;
}
