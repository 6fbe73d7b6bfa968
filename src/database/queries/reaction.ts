import {QX_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';

const {REACTION} = QX_TABLES.SERVER;

export function queryReactionsForPost(database: Database, postId: string) {
  return database.table(REACTION).where({postId});
}

export function observeReactionsForPost(database: Database, postId: string) {
  return queryReactionsForPost(database, postId).observe();
}

export function queryReaction(database: Database, emojiName: string, postId: string, userId: string) {
  return queryReactionsForPost(database, postId).where({emojiName, userId});
}
