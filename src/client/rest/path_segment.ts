/** The encoded forms of `$ & + , : ; = @`, which may stand in a segment as they are. */
const HARMLESS_ESCAPES = /%(24|26|2B|2C|3A|3B|3D|40)/g;

/**
 * Encodes an id or a name as one segment of a path. Some come from other people's posts: with a "/" in them, they could
 * send the user's token to any route.
 */
export function pathSegment(value: string | number): string {
  return fullyEncodedSegment(value).replace(HARMLESS_ESCAPES, decodeURIComponent);
}

export function fullyEncodedSegment(value: string | number): string {
  if (/(^|[/\\])\.\.?($|[/\\])/.test(String(value))) {
    throw new Error('A part of a request path leads to another route');
  }
  return encodeURIComponent(value);
}
