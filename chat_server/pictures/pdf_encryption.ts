import {createHash} from 'node:crypto';

/** Short passwords are filled up with these bytes, which the format prescribes. */
const PADDING = Buffer.from('28bf4e5e4e758a4164004e56fffa01082e2e00b6d0683e802f0ca9fe6453697a', 'hex');
const KEY_BYTES = 5;
const FILE_ID = Buffer.from('practice document');
const NO_RIGHTS = -64;

/** Uses the oldest encryption of PDF. Every reader can open it, and there is nothing here that needs protection. */
export function encryptor(password: string) {
  const padded = Buffer.concat([Buffer.from(password, 'latin1'), PADDING]).subarray(0, PADDING.length);
  const rights = Buffer.alloc(4);
  rights.writeInt32LE(NO_RIGHTS);
  const owner = rc4(md5(padded).subarray(0, KEY_BYTES), padded);
  const key = md5(padded, owner, rights, FILE_ID).subarray(0, KEY_BYTES);
  const user = rc4(key, PADDING);
  const hex = (bytes: Buffer) => `<${bytes.toString('hex')}>`;
  return {
    trailer:
      `/ID [${hex(FILE_ID)} ${hex(FILE_ID)}] ` +
      `/Encrypt << /Filter /Standard /V 1 /R 2 /O ${hex(owner)} /U ${hex(user)} /P ${NO_RIGHTS} >>`,

    /** Each character of the given and the returned text stands for one byte. */
    encrypt(text: string, objectId: number): string {
      const object = Buffer.alloc(5);
      object.writeUIntLE(objectId, 0, 3);
      return rc4(md5(key, object).subarray(0, KEY_BYTES + 5), Buffer.from(text, 'latin1')).toString('latin1');
    },
  };
}

function md5(...parts: Buffer[]): Buffer {
  return createHash('md5').update(Buffer.concat(parts)).digest();
}

/** Written out here because Node does not offer this cipher. */
function rc4(key: Buffer, data: Buffer): Buffer {
  const box = Uint8Array.from({length: 256}, (_, index) => index);
  const swap = (one: number, other: number) => ([box[one], box[other]] = [box[other], box[one]]);
  for (let index = 0, other = 0; index < 256; index++) {
    other = (other + box[index] + key[index % key.length]) % 256;
    swap(index, other);
  }
  let one = 0;
  let other = 0;
  return Buffer.from(
    data.map((byte) => {
      one = (one + 1) % 256;
      other = (other + box[one]) % 256;
      swap(one, other);
      return byte ^ box[(box[one] + box[other]) % 256];
    }),
  );
}
