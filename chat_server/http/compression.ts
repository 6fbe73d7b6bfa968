import {promisify} from 'node:util';
import {brotliCompress, constants} from 'node:zlib';

// The best quality would make files a seventh smaller, but the first visitor would wait 15 seconds.
const OPTIONS = {params: {[constants.BROTLI_PARAM_QUALITY]: 5}};

const known = new Map<string, {bytes: Buffer; result: Promise<Buffer>}>();

/** Compresses each file once. All browsers accept Brotli from secure addresses, which the app needs anyway. */
export function compressed(name: string, bytes: Buffer): Promise<Buffer> {
  const earlier = known.get(name);
  if (earlier?.bytes.equals(bytes)) {
    return earlier.result;
  }
  const result = promisify(brotliCompress)(bytes, OPTIONS);
  known.set(name, {bytes, result});
  return result;
}
