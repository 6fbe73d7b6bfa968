import {deleteItemAsync, getItemAsync, setItemAsync} from 'expo-secure-store';

import type {SecureStorageDriver} from './index';

export const driver: SecureStorageDriver = {
  read: async (key) => (await getItemAsync(key)) ?? undefined,
  write: (key, value) => setItemAsync(key, value).then(() => true),
  remove: (key) => deleteItemAsync(key).then(() => true),
};
