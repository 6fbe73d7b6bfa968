/**
 * Reads a picture's size straight from its header, without decoding the image. The first bytes
 * choose the format, and each format has its own offsets and byte order.
 */
type Measures = {mimeType: string; width: number; height: number};

/** The kind and size of a PNG, GIF, WebP or JPEG; nothing for other bytes, or where they break off. */
export function measurePicture(bytes: Buffer): Measures | undefined {
  const head = bytes.toString('latin1', 0, 16);
  // Reading beyond the end of a buffer throws, which is how cut-off files end in the catch.
  try {
    if (head.startsWith('\x89PNG')) {
      return {mimeType: 'image/png', width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20)};
    }
    if (head.startsWith('GIF8')) {
      return {mimeType: 'image/gif', width: bytes.readUInt16LE(6), height: bytes.readUInt16LE(8)};
    }
    if (head.startsWith('WEBP', 8)) {
      return {mimeType: 'image/webp', ...measureWebp(bytes, head.slice(12))};
    }
    return head.startsWith('\xff\xd8') ? {mimeType: 'image/jpeg', ...measureJpeg(bytes)} : undefined;
  } catch {
    return undefined;
  }
}

function measureWebp(bytes: Buffer, variant: string) {
  if (variant === 'VP8X') {
    // Sizes are stored less one, in three bytes each.
    return {width: bytes.readUIntLE(24, 3) + 1, height: bytes.readUIntLE(27, 3) + 1};
  }
  if (variant === 'VP8L') {
    // Two sizes of 14 bits each, also stored less one, share this number.
    const bits = bytes.readUInt32LE(21);
    return {width: (bits & 0x3fff) + 1, height: ((bits >> 14) & 0x3fff) + 1};
  }
  return {width: bytes.readUInt16LE(26) & 0x3fff, height: bytes.readUInt16LE(28) & 0x3fff};
}

const JPEG_FRAME_MARKERS = [0xffc0, 0xffc1, 0xffc2];

function measureJpeg(bytes: Buffer) {
  let segment = 2;
  while (!JPEG_FRAME_MARKERS.includes(bytes.readUInt16BE(segment))) {
    // The length counts its own two bytes but not the marker's: a segment at 2 with length 16
    // leads to 20.
    segment += 2 + bytes.readUInt16BE(segment + 2);
  }
  return {width: bytes.readUInt16BE(segment + 7), height: bytes.readUInt16BE(segment + 5)};
}
