import {crc32, deflateSync} from 'node:zlib';

/** The colour as 0xRRGGBB at a point, both of whose coordinates run from 0 to 1; nothing where it is transparent. */
type Painter = (x: number, y: number) => number | undefined;

const SIGNATURE = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');
const EIGHT_BIT_RGBA = [8, 6, 0, 0, 0];

/** The points at which each pixel is painted. Their mean makes smooth edges. */
const PROBES = [
  [0.375, 0.125],
  [0.875, 0.375],
  [0.625, 0.875],
  [0.125, 0.625],
];

export function paintPng(width: number, height: number, paint: Painter): Buffer {
  // Each row begins with the number of its filter, and 0 is none.
  const rowLength = 1 + width * 4;
  const rows = Buffer.alloc(rowLength * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const colours = PROBES.map((probe) => paint((x + probe[0]) / width, (y + probe[1]) / height));
      rows.writeUInt32BE(blend(colours), y * rowLength + 1 + x * 4);
    }
  }
  const header = Buffer.concat([uint32(width), uint32(height), Buffer.from(EIGHT_BIT_RGBA)]);
  return Buffer.concat([
    SIGNATURE,
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

export function mix(from: number, to: number, share: number): number {
  const channel = (shift: number) => (((from >> shift) & 255) * (1 - share) + ((to >> shift) & 255) * share) << shift;
  return channel(16) | channel(8) | channel(0);
}

/** As 0xRRGGBBAA. */
function blend(colours: (number | undefined)[]): number {
  const painted = colours.filter((colour) => colour !== undefined);
  const mean = painted.reduce(
    (sum, colour, index) => (sum === colour ? sum : mix(sum, colour, 1 / (index + 1))),
    painted[0] ?? 0,
  );
  return mean * 256 + Math.round((255 * painted.length) / colours.length);
}

function chunk(type: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(type), data]);
  return Buffer.concat([uint32(data.length), content, uint32(crc32(content))]);
}

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(value);
  return bytes;
}
