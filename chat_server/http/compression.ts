import {promisify} from 'node:util';
import {brotliCompress, constants} from 'node:zlib';

// The best quality would save another seventh, and keep the first visitor waiting for a quarter of a minute.
const OPTIONS = {params: {[constants.BROTLI_PARAM_QUALITY]: 5}};

const known = new Map<string, {bytes: Buffer; result: Promise<Buffer>}>();

/** In Brotli, which every browser takes from the secure addresses that the app needs. Each file is compressed once. */
export function compressed(name: string, bytes: Buffer): Promise<Buffer> {
  const earlier = known.get(name);
  if (earlier?.bytes.equals(bytes)) {
    return earlier.result;
  }
  const result = promisify(brotliCompress)(bytes, OPTIONS);
  known.set(name, {bytes, result});
  return result;
}
