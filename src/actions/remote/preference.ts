import {createChangeable} from '@/actions/changeable';
import {type ActionResult, localAction, remoteAction, requestAction} from '@/actions/frame';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {General} from '@/constants/general';
import {type KeptCategory, Preferences} from '@/constants/preference';
import type {ChannelModel} from '@/database/models/channel';
import type {PreferenceModel} from '@/database/models/preference';
import type {PrepareOption} from '@/database/operator/base';
import {prepareDeletes} from '@/database/operator/pipeline';
import {getChannelById} from '@/database/queries/channel';
import {queryAllUnreadDMsAndGMsIds} from '@/database/queries/channel_unread';
import {queryPreferencesByCategoryAndName, querySavedPostsPreferences} from '@/database/queries/preference';
import {getCurrentUserId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {isDMorGM} from '@/utils/channel';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {chunk} from '@/utils/lists';
import {getPreferenceAsBool, savesPost} from '@/utils/preference';
import {serverNow} from '@/utils/server_time';
import {getUserIdFromChannelName} from '@/utils/user';

const {CHANNEL_OPEN_TIME, DIRECT_CHANNEL_SHOW, EMOJI, GROUP_CHANNEL_SHOW, SAVED_POST, THEME} = Preferences.CATEGORIES;

const MAX_PREFERENCES_PER_REQUEST = 100;

type OwnPreference = {category: KeptCategory; name: string; value: string};
type Saved = Promise<ActionResult<{preferences: PreferenceModel[]}>>;

/** Stores nothing. */
export function fetchMyPreferences(serverUrl: string, groupLabel?: RequestGroupLabel) {
  return requestAction('fetchMyPreferences', serverUrl, async (client) => ({
    preferences: await client.getMyPreferences(groupLabel),
  }));
}

/** Stores the preferences once the server has accepted them all. */
export async function savePreference(
  serverUrl: string,
  preferences: readonly (OwnPreference & {user_id: string})[],
  {prepareRecordsOnly, groupLabel}: PrepareOption & {groupLabel?: RequestGroupLabel},
): Saved {
  if (preferences.length === 0) {
    return {preferences: []};
  }
  return remoteAction('savePreference', serverUrl, async ({client, database, operator}) => {
    preferences.filter(savesPost).forEach(({name}) => EphemeralStore.clearRecentlyUnsavedSavedPost(serverUrl, name));
    const userId = await getCurrentUserId(database);
    const shares = chunk(preferences, MAX_PREFERENCES_PER_REQUEST);
    await Promise.all(shares.map((share) => client.savePreferences(userId, share, groupLabel)));
    return {preferences: await operator.handlePreferences({preferences, prepareRecordsOnly})};
  });
}

export function saveOwnPreference(serverUrl: string, preference: OwnPreference): Saved {
  return saveOwn('saveOwnPreference', serverUrl, () => [preference]);
}

/** The theme that is being saved, as text like the stored one. */
export const ownTheme = createChangeable<string | undefined>();

export function saveTheme(serverUrl: string, teamId: string, theme: string): Promise<ActionResult> {
  return ownTheme.change(serverUrl, '', theme, () =>
    saveOwnPreference(serverUrl, {category: THEME, name: teamId, value: theme}),
  );
}

export const savedPosts = createChangeable<boolean>();

/** Puts the post among the user's saved messages, or takes it out. */
export function savePost(serverUrl: string, postId: string, isSaved: boolean): Promise<ActionResult> {
  return savedPosts.change(serverUrl, postId, isSaved, () =>
    (isSaved ? savePostPreference : deleteSavedPost)(serverUrl, postId),
  );
}

export function savePostPreference(serverUrl: string, postId: string): Saved {
  return saveOwn('savePostPreference', serverUrl, () => [savedPost(postId)]);
}

export function deleteSavedPost(serverUrl: string, postId: string) {
  return remoteAction('deleteSavedPost', serverUrl, async ({client, database, operator}) => {
    const preference = {...savedPost(postId), user_id: await getCurrentUserId(database)};
    const stored = await querySavedPostsPreferences(database, postId).fetch();
    if (stored.length > 0) {
      await client.deletePreferences(preference.user_id, [preference]);
      EphemeralStore.addRecentlyUnsavedSavedPost(serverUrl, postId);
      await operator.batchRecords(prepareDeletes(stored), 'deleteSavedPost');
    }
    return {preference};
  });
}

export function savePreferredSkinTone(serverUrl: string, skinTone: string): Saved {
  return saveOwn('savePreferredSkinTone', serverUrl, () => [
    {category: EMOJI, name: Preferences.EMOJI_SKINTONE, value: skinTone},
  ]);
}

/** Brings a closed direct or group conversation back into the sidebar. */
export function openChannelIfNeeded(serverUrl: string, channelId: string, groupLabel?: RequestGroupLabel): Saved {
  return saveOwn(
    'openChannelIfNeeded',
    serverUrl,
    async (database, userId) =>
      openChannels(serverUrl, database, userId, await conversationsWithId(database, channelId)),
    groupLabel,
  );
}

export function openAllUnreadChannels(serverUrl: string, groupLabel?: RequestGroupLabel): Saved {
  return saveOwn(
    'openAllUnreadChannels',
    serverUrl,
    async (database, userId) =>
      openChannels(serverUrl, database, userId, await queryAllUnreadDMsAndGMsIds(database).fetch()),
    groupLabel,
  );
}

/** Shows or closes a direct or group conversation in the sidebar. */
export function setDirectChannelVisible(serverUrl: string, channelId: string, isVisible = true): Saved {
  return saveOwn('setDirectChannelVisible', serverUrl, async (database, userId) => {
    const conversations = await conversationsWithId(database, channelId);
    return conversations.map((channel) => visibility(channel, userId, isVisible));
  });
}

function saveOwn(
  name: string,
  serverUrl: string,
  build: (database: Database, userId: string) => OwnPreference[] | Promise<OwnPreference[]>,
  groupLabel?: RequestGroupLabel,
): Saved {
  return localAction(name, serverUrl, async ({database}) => {
    const userId = await getCurrentUserId(database);
    const preferences = (await build(database, userId)).map((preference) => ({...preference, user_id: userId}));
    return savePreference(serverUrl, preferences, {groupLabel, prepareRecordsOnly: false});
  });
}

function savedPost(postId: string): OwnPreference {
  return {category: SAVED_POST, name: postId, value: 'true'};
}

async function conversationsWithId(database: Database, channelId: string): Promise<ChannelModel[]> {
  const channel = await getChannelById(database, channelId);
  return channel && isDMorGM(channel) ? [channel] : [];
}

/** The preferences that open those of the conversations which are closed. */
async function openChannels(
  serverUrl: string,
  database: Database,
  userId: string,
  channels: ChannelModel[],
): Promise<OwnPreference[]> {
  const openings = channels.map(async (channel) => {
    const shown = visibility(channel, userId, true);
    const stored = await queryPreferencesByCategoryAndName(database, shown.category, shown.name).fetch();
    const openTime = {category: CHANNEL_OPEN_TIME, name: channel.id, value: String(serverNow(serverUrl))};
    return getPreferenceAsBool(stored, shown.category, shown.name) ? [] : [shown, openTime];
  });
  return (await Promise.all(openings)).flat();
}

function visibility(channel: ChannelModel, userId: string, isVisible: boolean): OwnPreference {
  const value = String(isVisible);
  return channel.type === General.DM_CHANNEL
    ? {category: DIRECT_CHANNEL_SHOW, name: getUserIdFromChannelName(userId, channel.name), value}
    : {category: GROUP_CHANNEL_SHOW, name: channel.id, value};
}
