import {type IndexedStore, openIndexedStore} from '@/platform/indexed_store';

import type {SecureStorageDriver} from './index';

/** The key cannot be exported. That is weaker than a phone's store: a script in our page could still use it. */
type Sealed = {secretKey: CryptoKey; iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer};

const CIPHER = 'AES-GCM';

export const driver: SecureStorageDriver = {
  async read(key) {
    const sealed = await (await store()).get(key);
    return sealed && unseal(sealed);
  },
  write: async (key, value) => change(key, await seal(value)),
  remove: (key) => change(key, undefined),
};

let opened: IndexedStore<Sealed> | undefined;

async function store(): Promise<IndexedStore<Sealed>> {
  opened ??= await openIndexedStore<Sealed>('secrets');
  return opened;
}

async function change(key: string, sealed: Sealed | undefined): Promise<true> {
  await (await store()).write([[key, sealed]]);
  return true;
}

async function seal(text: string): Promise<Sealed> {
  const secretKey = await crypto.subtle.generateKey({name: CIPHER, length: 256}, false, ['encrypt', 'decrypt']);
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const data = await crypto.subtle.encrypt({name: CIPHER, iv}, secretKey, new TextEncoder().encode(text));
  return {secretKey, iv, data};
}

async function unseal({secretKey, iv, data}: Sealed): Promise<string> {
  return new TextDecoder().decode(await crypto.subtle.decrypt({name: CIPHER, iv}, secretKey, data));
}
