/*
 * Reads the stored channels and what belongs to them: header and counts, the current user's
 * memberships and settings, the members, and the state of automatic translation. Some functions
 * return a query that the caller can narrow, sort, fetch or observe, others read once, and others
 * give a stream that follows the stored rows. Conditions on channels reach the membership table
 * through `queryMyChannelsOf`, which turns a channel query into a condition on memberships.
 * Nothing here writes a row or keeps state between calls.
 */
import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';
import type {ChannelModel} from '@/database/models/channel';
import type {MyChannelSettingsModel} from '@/database/models/my_channel_settings';
import {has, like, not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Query} from '@/database/records/query';
import type {ChannelNotifyProps, ChannelType} from '@/types/channel';
import {isDefaultChannel, isDMorGM} from '@/utils/channel';
import {hasPermission} from '@/utils/role';
import {select} from '@/utils/select';
import {isSystemAdmin} from '@/utils/user';

import {observeConfigBooleanValue} from './config';
import {findOrNothing} from './find';
import {queryRoles} from './role';
import {getCurrentChannelId, getCurrentTeamId, observeCurrentTeamId} from './system';
import {observeCurrentUserRoles} from './user';

/**
 * Channels, their info, the current user's memberships and the settings are all looked up by the
 * channel's id. Rows of `CHANNEL_MEMBERSHIP` are different: they pair a `channelId` with a
 * `userId`, so one channel has many.
 */
const {CHANNEL, CHANNEL_INFO, CHANNEL_MEMBERSHIP, MY_CHANNEL, MY_CHANNEL_SETTINGS, USER} = QX_TABLES.SERVER;

// Channels

export function getChannelById(database: Database, channelId: string) {
  return findOrNothing(database, CHANNEL, channelId);
}

export function observeChannel(database: Database, channelId: string) {
  return database.table(CHANNEL).where({id: channelId}).observeFirst();
}

/** A direct or group message belongs to no team: it counts as part of the current one. */
export async function getTeamIdOfChannel(database: Database, channelId: string): Promise<string> {
  // `||` rather than `??`, because a conversation has an empty team id, not a missing one. A
  // channel that is not stored falls back to the current team as well.
  return (await getChannelById(database, channelId))?.teamId || (await getCurrentTeamId(database));
}

/**
 * Follows both sources, so the id given for a conversation changes when the user switches teams,
 * while that of a team channel stays.
 */
export function observeTeamIdOfChannel(database: Database, channelId: string): Observable<string> {
  const sources = combineLatest([observeChannel(database, channelId), observeCurrentTeamId(database)]);
  return select(sources, ([channel, currentTeamId]) => channel?.teamId || currentTeamId);
}

export async function getCurrentChannel(database: Database) {
  return getChannelById(database, await getCurrentChannelId(database));
}

/** With an empty team id, the first channel of that name wherever it is. */
export function getChannelByName(database: Database, teamId: string, name: string) {
  // With a team id, conversations are not found, as they are stored without one.
  const channels = teamId ? queryAllChannelsForTeam(database, teamId) : queryAllChannels(database);
  return channels.where({name}).fetchFirst();
}

export function queryAllChannels(database: Database) {
  return database.table(CHANNEL);
}

export function queryAllChannelsForTeam(database: Database, teamId: string) {
  return database.table(CHANNEL).where({teamId});
}

export function queryChannelsById(database: Database, channelIds: readonly string[]) {
  return database.table(CHANNEL).where({id: oneOf(channelIds)});
}

export function queryChannelsByTypes(database: Database, types: readonly ChannelType[]) {
  return database.table(CHANNEL).where({type: oneOf(types)});
}

/**
 * Works for whichever user is given, since it goes by the stored members of the channels and not
 * by the current user's own memberships.
 */
export function queryUserChannelsByTypes(database: Database, userId: string, types: readonly ChannelType[]) {
  return queryChannelsByTypes(database, types).where(has(database.table(CHANNEL_MEMBERSHIP).where({userId})));
}

/** The channel to open when nothing says which. None for a user who could join the default channel, but has not. */
export async function getDefaultChannelForTeam(database: Database, teamId: string, skippedId = '') {
  // The two reads do not depend on each other, so they run side by side. Only open channels that
  // are not archived and that the user has joined are candidates, sorted so that the first one is
  // the fallback.
  const [roles, joined] = await Promise.all([
    queryRoles(database).fetch(),
    queryAllChannelsForTeam(database, teamId)
      .where({id: not(skippedId), deleteAt: 0, type: General.OPEN_CHANNEL}, has(queryAllMyChannel(database)))
      .sortBy('displayName')
      .fetch(),
  ]);
  // The permission is looked for in the stored roles without naming a user or a channel.
  const canJoin = hasPermission(roles, Permissions.JOIN_PUBLIC_CHANNELS);
  // A joined default channel wins wherever it stands in the order. Otherwise, with "Art" and "Bán
  // hàng" joined, the user gets "Art", or "Bán hàng" if "Art" is the skipped one. With the right
  // to join, the result is undefined even though other channels are joined.
  return joined.find(isDefaultChannel) ?? (canJoin ? undefined : joined.at(0));
}

/**
 * True only if the server setting is on, the channel is the default one and the user is not a
 * system admin. While no roles are known the user counts as an ordinary one.
 */
export function observeIsReadOnlyChannel(database: Database, channelId: string): Observable<boolean> {
  return combineLatest([
    observeChannel(database, channelId),
    observeCurrentUserRoles(database),
    observeConfigBooleanValue(database, 'ExperimentalTownSquareIsReadOnly'),
  ]).pipe(
    map(([channel, roles = '', isReadOnly]) => isReadOnly && isDefaultChannel(channel) && !isSystemAdmin(roles)),
    distinctUntilChanged(),
  );
}

// Header, purpose and counts

export function getChannelInfo(database: Database, channelId: string) {
  return findOrNothing(database, CHANNEL_INFO, channelId);
}

export function observeChannelInfo(database: Database, channelId: string) {
  return database.table(CHANNEL_INFO).where({id: channelId}).observeFirst();
}

export function queryAllChannelsInfo(database: Database) {
  return database.table(CHANNEL_INFO);
}

// The current user's own memberships

export function getMyChannel(database: Database, channelId: string) {
  return findOrNothing(database, MY_CHANNEL, channelId);
}

export function observeMyChannel(database: Database, channelId: string) {
  return database.table(MY_CHANNEL).where({id: channelId}).observeFirst();
}

/**
 * Undefined while there is no membership, which a caller can tell from a membership with empty
 * roles.
 */
export function observeMyChannelRoles(database: Database, channelId: string): Observable<string | undefined> {
  return select(observeMyChannel(database, channelId), (myChannel) => myChannel?.roles);
}

export function queryAllMyChannel(database: Database) {
  return database.table(MY_CHANNEL);
}

/** The user's memberships of those channels. */
export function queryMyChannelsOf(database: Database, channels: Query<ChannelModel>) {
  // The rows are memberships, so callers can go on to filter and sort by membership columns such
  // as `lastViewedAt`, while the conditions on the channels stay in force.
  return database.table(MY_CHANNEL).where(has(channels));
}

/** With the direct and group conversations, which belong to no team. */
export function queryAllMyChannelsForTeam(database: Database, teamId: string) {
  // Archived channels are included, since nothing here looks at `deleteAt`.
  return queryMyChannelsOf(database, queryAllChannels(database).where({teamId: oneOf([teamId, ''])}));
}

export function queryMyChannelsByChannelIds(database: Database, channelIds: readonly string[]) {
  return database.table(MY_CHANNEL).where({id: oneOf(channelIds)});
}

/**
 * Channels that are not archived, the last visited first. A limit of zero or less means no limit.
 */
export function queryMyRecentChannels(database: Database, limit: number) {
  const live = queryAllChannels(database).where({deleteAt: 0});
  const recent = queryMyChannelsOf(database, live).sortBy('lastViewedAt', 'desc');
  return limit > 0 ? recent.take(limit) : recent;
}

// The current user's settings

function queryAllMyChannelSettings(database: Database) {
  return database.table(MY_CHANNEL_SETTINGS);
}

export function queryMyChannelSettingsByIds(database: Database, channelIds: readonly string[]) {
  return database.table(MY_CHANNEL_SETTINGS).where({id: oneOf(channelIds)});
}

export function observeChannelSettings(database: Database, channelId: string) {
  return database.table(MY_CHANNEL_SETTINGS).where({id: channelId}).observeFirst();
}

export function observeIsMutedSetting(database: Database, channelId: string): Observable<boolean> {
  return select(observeChannelSettings(database, channelId), (settings) => isMuted(settings?.notifyProps));
}

/**
 * Without settings, or with settings that do not mention `mark_unread`, a channel counts as not
 * muted.
 */
export function isMuted(notifyProps?: ChannelNotifyProps | null): boolean {
  return notifyProps?.mark_unread === General.MENTION;
}

/** Reads the settings of the muted channels only. */
export function observeMutedChannelIds(database: Database): Observable<Set<string>> {
  // The pattern searches the JSON text of the column, so it has to keep the compact form, without
  // a space after the colon. It must select the same channels as `isMuted`: whoever changes one
  // has to change the other.
  return queryAllMyChannelSettings(database)
    .where({notifyProps: like(`%"mark_unread":"${General.MENTION}"%`)})
    .observe()
    .pipe(map((settings) => new Set(settings.map(({id}) => id))));
}

export function observeAllMyChannelNotifyProps(database: Database) {
  return observeNotifyProps(queryAllMyChannelSettings(database));
}

export function observeNotifyPropsByChannels(database: Database, channels: ReadonlyArray<{id: string}>) {
  const channelIds = channels.map(({id}) => id);
  return observeNotifyProps(queryMyChannelSettingsByIds(database, channelIds));
}

/** By channel id. */
function observeNotifyProps(query: Query<MyChannelSettingsModel>): Observable<Map<string, ChannelNotifyProps>> {
  // A change of the settings leaves the same rows in the result, so the column to watch is named.
  // Settings without props appear as an empty object, whereas a channel without a settings row has
  // no entry in the map.
  return query
    .observe(['notifyProps'])
    .pipe(map((settings) => new Map(settings.map(({id, notifyProps}) => [id, notifyProps ?? {}]))));
}

// Members

export function queryChannelMembers(database: Database, channelId: string) {
  return database.table(CHANNEL_MEMBERSHIP).where({channelId});
}

export function observeChannelMembers(database: Database, channelId: string) {
  return queryChannelMembers(database, channelId).observe();
}

/**
 * A member whose user row is not stored is missing here, so the result can be shorter than that of
 * `queryChannelMembers`.
 */
export function queryUsersOnChannel(database: Database, channelId: string) {
  return database.table(USER).where(has(queryChannelMembers(database, channelId)));
}

/** How many memberships are stored of each of the channels. */
export async function getMembersCountByChannelsId(database: Database, channelIds: readonly string[]) {
  const members = database.table(CHANNEL_MEMBERSHIP).where({channelId: oneOf(channelIds)});
  // Each requested channel starts at 0, so one without stored members still has an entry. For "dm"
  // with two members and "sales" with none the result is 2 and 0. An id that is given twice is
  // counted once.
  const counts = new Map(channelIds.map((channelId) => [channelId, 0]));
  for (const {channelId} of await members.fetch()) {
    counts.set(channelId, (counts.get(channelId) ?? 0) + 1);
  }
  return counts;
}

// Automatic translation

/** Whether the channel is translated for those of its members who want that. */
export function observeChannelAutotranslation(database: Database, channelId: string): Observable<boolean> {
  // The first value comes only after the channel and both settings have been read. The restriction
  // takes the translation away from direct and group messages and leaves team channels alone.
  return combineLatest([
    observeChannel(database, channelId),
    observeConfigBooleanValue(database, 'EnableAutoTranslation'),
    observeConfigBooleanValue(database, 'RestrictDMAndGMAutotranslation'),
  ]).pipe(
    map(([channel, isEnabled, isRestricted]) =>
      Boolean(isEnabled && channel?.autotranslation && !(isRestricted && isDMorGM(channel))),
    ),
    distinctUntilChanged(),
  );
}

/** Whether the current user sees the channel translated. */
export function observeIsChannelAutotranslated(database: Database, channelId: string): Observable<boolean> {
  // The membership can only switch the translation off. A missing membership does not: the
  // channel's own state then decides.
  return combineLatest([
    observeChannelAutotranslation(database, channelId),
    observeMyChannel(database, channelId),
  ]).pipe(
    map(([isTranslated, myChannel]) => isTranslated && !myChannel?.autotranslationDisabled),
    distinctUntilChanged(),
  );
}

/**
 * Goes by the flags stored on the channel and on the membership. The server settings that
 * `observeChannelAutotranslation` reads play no part.
 */
export function queryMyChannelsWithAutotranslation(database: Database) {
  const translated = queryAllChannels(database).where({autotranslation: true});
  return queryMyChannelsOf(database, translated).where({autotranslationDisabled: false});
}
