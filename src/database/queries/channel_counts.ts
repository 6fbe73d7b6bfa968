import {distinctUntilChanged, map, type Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import {above, anyOf, has, notLike, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {name, sql} from '@/database/records/sql';

import {
  queryAllChannels,
  queryAllMyChannel,
  queryAllMyChannelSettings,
  queryChannelsByTypes,
  queryMyChannelsByTeam,
  queryMyChannelsOf,
} from './channel';

const {CHANNEL, MY_CHANNEL, MY_CHANNEL_SETTINGS} = QX_TABLES.SERVER;

/** Conditions see a JSON column as its compact text. */
const MUTED = `%"mark_unread":"${General.MENTION}"%`;
const MUTED_CHANNEL_IDS = sql`SELECT id FROM ${name(MY_CHANNEL_SETTINGS)} WHERE notify_props LIKE ${MUTED}`;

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

/** The mentions in channels that are not muted: of one team, or without a team of everything, conversations too. */
export function observeMyChannelMentionCount(database: Database, teamId?: string): Observable<number> {
  const channels = queryAllChannels(database).where({deleteAt: 0, ...(teamId && {teamId})});
  const audible = queryAllMyChannelSettings(database).where({notifyProps: notLike(MUTED)});
  return queryMyChannelsOf(database, channels)
    .where({mentionsCount: above(0)}, has(audible))
    .observe(['mentionsCount'])
    .pipe(
      map((myChannels) => myChannels.reduce((sum, {mentionsCount}) => sum + mentionsCount, 0)),
      distinctUntilChanged(),
    );
}

/** Whether a channel of the team is unread and not muted. */
export function observeMyChannelUnreads(database: Database, teamId: string): Observable<boolean> {
  return queryMyChannelsByTeam(database, teamId)
    .where({isUnread: true}, sql`${name(MY_CHANNEL)}.id NOT IN (${MUTED_CHANNEL_IDS})`)
    .take(1)
    .observe()
    .pipe(
      map((unread) => unread.length > 0),
      distinctUntilChanged(),
    );
}

/** The channels of the memberships, newest first. One without posts stands where it was created. */
export function observeChannelsByLastPostAt(
  database: Database,
  myChannels: ReadonlyArray<{id: string}>,
): Observable<ChannelModel[]> {
  const newestFirst = sql`
    SELECT c.id FROM ${name(CHANNEL)} c JOIN ${name(MY_CHANNEL)} mine ON mine.id = c.id
    WHERE c.id IN ${myChannels.map(({id}) => id)}
    ORDER BY IIF(mine.last_post_at = 0, c.create_at, mine.last_post_at) DESC`;
  return database.table(CHANNEL).select(newestFirst).observe();
}
