import {General} from '@/constants/general';
import {above, anyOf, has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {queryAllChannels, queryAllMyChannel, queryChannelsByTypes, queryMyChannelsOf} from './channel';

/** What is unread or holds a mention, in the team and in conversations, newest first. */
export function queryMyChannelUnreads(database: Database, teamId: string) {
  return queryMyChannelsOf(database, queryAllChannels(database).where({teamId: oneOf([teamId, '']), deleteAt: 0}))
    .where(anyOf({isUnread: true}, {mentionsCount: above(0)}))
    .sortBy('lastPostAt', 'desc');
}

export function queryAllUnreadDMsAndGMsIds(database: Database) {
  const unread = queryAllMyChannel(database).where(anyOf({mentionsCount: above(0)}, {messageCount: above(0)}));
  return queryChannelsByTypes(database, [General.GM_CHANNEL, General.DM_CHANNEL]).where(has(unread));
}
