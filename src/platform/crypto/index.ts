import {sha256 as hash} from '@noble/hashes/sha2.js';
import {bytesToHex} from '@noble/hashes/utils.js';

import {driver} from './driver';

export interface CryptoDriver {
  fillRandomly(bytes: Uint8Array<ArrayBuffer>): void;
}

export function randomBytes(length: number): Uint8Array {
  const bytes = new Uint8Array(length);
  driver.fillRandomly(bytes);
  return bytes;
}

export function sha256(data: Uint8Array): Uint8Array {
  return hash(data);
}

/** Base64 with "-" and "_", and without padding. */
export function base64url(data: Uint8Array): string {
  const binary = Array.from(data, (byte) => String.fromCharCode(byte)).join('');
  return btoa(binary).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
}

export function uuidV4(): string {
  const bytes = randomBytes(16);
  // Marks it as a random UUID, which is version 4.
  bytes[6] = (bytes[6] & 0x0f) | 0x40;
  bytes[8] = (bytes[8] & 0x3f) | 0x80;
  return bytesToHex(bytes).replace(/(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
