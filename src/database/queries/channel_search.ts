// The word searches come in two halves that share no row: matches at the start of a name (`matchStart`), and at a
// later word. A term that begins with "@" asks for people only.
import {type Observable, of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {UserModel} from '@/database/models/user';
import {above, anyOf, not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {integer, name, type Sql, sql} from '@/database/records/sql';

import {queryAllChannels, queryMyChannelsOf} from './channel';
import {containing, sqlWordPrefixMatch} from './search_words';
import {observeCurrentUserId} from './system';
import {observeTeammateNameDisplay} from './user';

const {CHANNEL, CHANNEL_MEMBERSHIP, MY_CHANNEL, USER} = QX_TABLES.SERVER;
const {DM_CHANNEL, GM_CHANNEL, OPEN_CHANNEL, PRIVATE_CHANNEL, TEAMMATE_NAME_DISPLAY} = General;

const DEFAULT_LIMIT = 20;
const AUTOCOMPLETE_LIMIT = 25;

/**
 * Two empty names give a single space, not an empty text, and `namedPeopleFirst` compares with
 * exactly that. The alias `u` has to be the user table wherever this is used.
 */
const FULL_NAME = sql`(u.first_name || ' ' || u.last_name)`;
/**
 * The left join keeps a member whose user is not stored, so a conversation can still be found by
 * its own name.
 */
const MEMBERS = sql`${name(CHANNEL_MEMBERSHIP)} m LEFT JOIN ${name(USER)} u ON u.id = m.user_id`;
/**
 * Holds both sides of each direct conversation, archived ones included. It is used with `NOT IN`,
 * which would match nobody if a `user_id` in it were null.
 */
const IN_DIRECT_CONVERSATIONS = sql`
  SELECT m.user_id FROM ${name(CHANNEL_MEMBERSHIP)} m JOIN ${name(CHANNEL)} c ON c.id = m.channel_id
  WHERE c.type = ${DM_CHANNEL}`;

/** Direct conversations, then groups, each by the last visit. A direct one is also found by the other's username. */
export function observeDirectChannelsByTerm(
  database: Database,
  term: string,
  limit = DEFAULT_LIMIT,
  {matchStart = false} = {},
): Observable<MyChannelModel[]> {
  // The "@" only steers the search and is in no name, so it is removed before matching.
  const matches = (column: Sql) => sqlWordPrefixMatch(column, withoutAt(term), matchStart);
  const types = asksForPeople(term) ? [DM_CHANNEL] : [DM_CHANNEL, GM_CHANNEL];
  // The current user is a member of these conversations too. Without the condition on `u.id`,
  // their own username would find each direct one. In the order, the comparison of the type counts
  // as 1 or 0, so descending puts direct conversations first.
  const found = (currentUserId: string) => sql`
    SELECT c.id FROM ${name(CHANNEL)} c JOIN ${name(MY_CHANNEL)} mine ON mine.id = c.id
    WHERE c.team_id = '' AND c.delete_at = 0 AND c.type IN ${types} AND EXISTS (
      SELECT 1 FROM ${MEMBERS} WHERE m.channel_id = c.id AND (
        ${matches(sql`c.display_name`)}
        OR (c.type = ${DM_CHANNEL} AND u.id != ${currentUserId} AND ${matches(sql`u.username`)})))
    ORDER BY c.type = ${DM_CHANNEL} DESC, mine.last_viewed_at DESC LIMIT ${integer(limit)}`;
  // The statement contains the user's id, so it is built again when that id changes.
  return observeCurrentUserId(database).pipe(
    switchMap((currentUserId) => database.table(MY_CHANNEL).select(found(currentUserId)).observe()),
  );
}

/** Active users with whom there is no direct conversation yet. */
export function observeNotDirectChannelsByTerm(
  database: Database,
  term: string,
  limit = DEFAULT_LIMIT,
  {matchStart = false} = {},
): Observable<UserModel[]> {
  const matches = (column: Sql) => sqlWordPrefixMatch(column, withoutAt(term), matchStart);
  const found = (nameDisplay: string) => sql`
    SELECT u.id FROM ${name(USER)} u
    WHERE u.delete_at = 0 AND u.id NOT IN (${IN_DIRECT_CONVERSATIONS})
      AND (${matches(FULL_NAME)} OR ${matches(sql`u.username`)} OR ${matches(sql`u.nickname`)})
    ORDER BY ${namedPeopleFirst(nameDisplay)} LIMIT ${integer(limit)}`;
  // The display setting decides the order, so a change of it runs a new statement.
  return observeTeammateNameDisplay(database).pipe(
    switchMap((nameDisplay) => database.table(USER).select(found(nameDisplay)).observe()),
  );
}

export function observeJoinedChannelsByTerm(
  database: Database,
  term: string,
  limit = DEFAULT_LIMIT,
  {matchStart = false} = {},
): Observable<MyChannelModel[]> {
  // Team channels are not people, so the answer is an empty list without a query.
  if (asksForPeople(term)) {
    return of([]);
  }
  // Conversations are left out by their empty team id; `observeDirectChannelsByTerm` finds those.
  const channels = queryAllChannels(database).where(
    {deleteAt: 0, teamId: not('')},
    sqlWordPrefixMatch(sql`${name(CHANNEL)}.display_name`, term, matchStart),
  );
  return queryMyChannelsOf(database, channels).sortBy('lastViewedAt', 'desc').take(limit).observe();
}

export function observeArchiveChannelsByTerm(
  database: Database,
  term: string,
  limit = DEFAULT_LIMIT,
): Observable<MyChannelModel[]> {
  if (asksForPeople(term)) {
    return of([]);
  }
  // The opposite of the joined search as to `deleteAt`: only archived channels pass, again without
  // conversations.
  const channels = queryAllChannels(database).where({
    deleteAt: above(0),
    teamId: not(''),
    displayName: containing(term),
  });
  return queryMyChannelsOf(database, channels).sortBy('lastViewedAt').take(limit).observe();
}

/**
 * The composer suggests the team's live channels. The message search finds archived ones too, and also conversations,
 * by the names of the people in them.
 */
export function queryChannelsForAutocomplete(database: Database, term: string, isSearch: boolean, teamId: string) {
  // One pattern serves both as a condition on channel columns and, through `on`, inside the SQL
  // for the members.
  const found = containing(term);
  const byName = anyOf<ChannelModel>({name: found}, {displayName: found});
  // Tied to the outer channel by its id, so a conversation appears once however many of its
  // members match. "boss" finds the one with Ann through her email.
  const byMember = sql`${name(CHANNEL)}.type IN ${[DM_CHANNEL, GM_CHANNEL]} AND EXISTS (
    SELECT 1 FROM ${MEMBERS} WHERE m.channel_id = ${name(CHANNEL)}.id AND (${found.on(FULL_NAME)}
      OR ${found.on(sql`u.nickname`)} OR ${found.on(sql`u.email`)} OR ${found.on(sql`u.username`)}))`;
  // Membership is not asked for in either case, so channels that the user has not joined can
  // appear.
  const channels = isSearch
    ? queryAllChannels(database).where({teamId: oneOf([teamId, ''])}, anyOf(byName, byMember))
    : queryAllChannels(database).where({teamId, type: oneOf([OPEN_CHANNEL, PRIVATE_CHANNEL]), deleteAt: 0}, byName);
  return channels.sortBy('displayName').sortBy('name').take(AUTOCOMPLETE_LIMIT);
}

/** The joined channels with the ids of the rows. */
export function retrieveChannels(
  database: Database,
  rows: ReadonlyArray<{id: string}>,
  {byLastViewedAt = false} = {},
): Observable<ChannelModel[]> {
  if (rows.length === 0) {
    return of([]);
  }
  // The time of the last visit is a column of the membership, which is why the ids are selected
  // from that table. The same choice drops rows whose channel the user has not joined.
  const order = byLastViewedAt ? sql`ORDER BY last_viewed_at DESC` : sql``;
  const joined = sql`SELECT id FROM ${name(MY_CHANNEL)} WHERE id IN ${rows.map(({id}) => id)} ${order}`;
  return database.table(CHANNEL).select(joined).observe();
}

function asksForPeople(term: string): boolean {
  return term.startsWith('@');
}

function withoutAt(term: string): string {
  return asksForPeople(term) ? term.slice(1) : term;
}

/**
 * Each comparison gives 0 for people who have the name and 1 for those who lack it, so the former
 * come first. With full names shown, "d1" with a full name stands before "ann.tran" without one.
 * With nicknames shown, having a nickname counts before having a full name. The username settles
 * what is left, and is the only key for other settings.
 */
function namedPeopleFirst(nameDisplay: string): Sql {
  const byFullName = sql`${FULL_NAME} = ' ', u.username`;
  if (nameDisplay === TEAMMATE_NAME_DISPLAY.SHOW_NICKNAME_FULLNAME) {
    return sql`u.nickname = '', ${byFullName}`;
  }
  return nameDisplay === TEAMMATE_NAME_DISPLAY.SHOW_FULLNAME ? byFullName : sql`u.username`;
}
