import {requireNativeModule} from 'expo';
import {deleteDatabaseAsync} from 'expo-sqlite';

import {openConnection, type Store} from './connection';
import type {SqliteDriver} from './index';
import {FILE_ENDINGS} from './paths';

const store: Store = {
  locate,
  settings: [],
  keepsOrder: false,
  newStatement: () => new (requireNativeModule('ExpoSQLite').NativeStatement)(),
};

export const driver: SqliteDriver = {
  warmUpSqlite() {},

  openDriver: (path) => openConnection(path, store),

  async deleteDatabase(path) {
    const {directory, name} = locate(path);
    for (const ending of FILE_ENDINGS) {
      await deleteDatabaseAsync(name + ending, directory).catch(ignoreMissing);
    }
  },
};

function locate(path: string) {
  const plain = path.replace(/^file:\/\//, '');
  const slash = plain.lastIndexOf('/');
  return {directory: plain.slice(0, slash), name: plain.slice(slash + 1)};
}

function ignoreMissing(error: unknown) {
  if (!(error instanceof Error && error.message.includes('not found'))) {
    throw error;
  }
}
