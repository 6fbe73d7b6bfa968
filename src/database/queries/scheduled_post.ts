import {QX_TABLES} from '@/constants/database';
import {above, has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {getConfigBooleanValue, observeConfigBooleanValue} from './config';
import {observeCount} from './count';

const {CHANNEL, SCHEDULED_POST} = QX_TABLES.SERVER;

export function getIsScheduledPostEnabled(database: Database) {
  return getConfigBooleanValue(database, 'ScheduledPosts');
}

export function observeScheduledPostEnabled(database: Database) {
  return observeConfigBooleanValue(database, 'ScheduledPosts');
}

export function queryScheduledPost(database: Database, channelId: string, rootId = '') {
  return database.table(SCHEDULED_POST).where({channelId, rootId});
}

export function observeScheduledPostById(database: Database, id: string) {
  return database.table(SCHEDULED_POST).where({id}).observeFirst();
}

export function queryScheduledPostsForTeam(
  database: Database,
  teamId: string,
  {includeDirectChannelPosts = false} = {},
) {
  const channels = database.table(CHANNEL).where({teamId: oneOf(includeDirectChannelPosts ? [teamId, ''] : [teamId])});
  return database.table(SCHEDULED_POST).where(has(channels)).sortBy('scheduledAt');
}

/**
 * The archived channels for which posts are scheduled: the user can still open them from the list of these, and read
 * them.
 */
export async function getArchivedChannelIdsWithScheduledPosts(database: Database): Promise<string[]> {
  const archived = database.table(CHANNEL).where({deleteAt: above(0)});
  const posts = await database.table(SCHEDULED_POST).where(has(archived)).fetch();
  return posts.map(({channelId}) => channelId);
}

export function observeScheduledPostsForTeam(
  database: Database,
  teamId: string,
  options?: {includeDirectChannelPosts?: boolean},
) {
  return queryScheduledPostsForTeam(database, teamId, options).observe(['updateAt', 'errorCode']);
}

/** Counts what will show in the channel: no post that has failed, and no reply while threads are collapsed. */
export function observeScheduledPostCountForChannel(database: Database, channelId: string, isCRTEnabled: boolean) {
  const waiting = database.table(SCHEDULED_POST).where({channelId, errorCode: ''});
  return observeCount(isCRTEnabled ? waiting.where({rootId: ''}) : waiting);
}

export function observeScheduledPostCountForThread(database: Database, rootId: string) {
  return observeCount(database.table(SCHEDULED_POST).where({rootId}));
}
