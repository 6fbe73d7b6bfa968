import {QX_TABLES} from '@/constants/database';
import type {FileModel} from '@/database/models/file';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {findOrNothing} from './find';

const {FILE} = QX_TABLES.SERVER;

export function getFileById(database: Database, fileId: string) {
  return findOrNothing(database, FILE, fileId);
}

export function observeFileById(database: Database, fileId: string) {
  return database.table(FILE).where({id: fileId}).observeFirst();
}

export function queryFilesForPost(database: Database, postId: string) {
  return database.table(FILE).where({postId});
}

export function queryFilesForPosts(database: Database, postIds: readonly string[]) {
  return database.table(FILE).where({postId: oneOf(postIds)});
}

export function observeFilesForPost(database: Database, postId: string) {
  return queryFilesForPost(database, postId).observe();
}

export async function getFilesByIds(database: Database, fileIds: string[]): Promise<FileModel[]> {
  if (fileIds.length === 0) {
    return [];
  }
  const query = database.table(FILE).where({id: oneOf(fileIds)});
  return query.fetch().catch(() => []);
}
