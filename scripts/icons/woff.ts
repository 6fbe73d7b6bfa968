/*
 * Unpacks a WOFF font into a plain OpenType one: it writes a new header and table directory, then
 * appends each table, unpacked.
 */
import {inflateSync} from 'node:zlib';

const WOFF = {header: 44, entry: 20};
const OPEN_TYPE = {header: 12, entry: 16};

/** A WOFF file is an OpenType font with each table packed by zlib. */
export function unpackWoff(woff: Buffer): Buffer {
  const count = woff.readUInt16BE(12);
  const directory = Buffer.alloc(OPEN_TYPE.header + count * OPEN_TYPE.entry);
  // With 10 tables: 3 steps, a range of 8 * 16 = 128, and 160 - 128 = 32 left over.
  const searchSteps = Math.floor(Math.log2(count));
  const searchRange = 2 ** searchSteps * OPEN_TYPE.entry;
  woff.copy(directory, 0, 4, 8);
  [count, searchRange, searchSteps, count * OPEN_TYPE.entry - searchRange].forEach((value, index) =>
    directory.writeUInt16BE(value, 4 + 2 * index),
  );

  let font = directory;
  for (let table = 0; table < count; table++) {
    const [tag, start, packedLength, length, checksum] = [0, 4, 8, 12, 16].map((field) =>
      woff.readUInt32BE(WOFF.header + table * WOFF.entry + field),
    );
    // The table is appended next, so the present length of `font` is its offset.
    [tag, checksum, font.length, length].forEach((value, index) =>
      font.writeUInt32BE(value, OPEN_TYPE.header + table * OPEN_TYPE.entry + 4 * index),
    );
    const stored = woff.subarray(start, start + packedLength);
    // Tables start at multiples of four: a length of 10 gets 2 zero bytes.
    const padding = Buffer.alloc((4 - (length % 4)) % 4);
    font = Buffer.concat([font, packedLength < length ? inflateSync(stored) : stored, padding]);
  }
  return font;
}
