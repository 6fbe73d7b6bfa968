import {base64url, uuidV4} from '@/platform/crypto';

export function generateId(prefix?: string): string {
  return prefix ? `${prefix}-${uuidV4()}` : uuidV4();
}

/** Never change this: the names of database files and cache folders, and stored ids, come from it. */
export function urlSafeBase64Encode(text: string): string {
  return base64url(new TextEncoder().encode(text));
}
