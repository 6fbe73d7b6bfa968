import {modelsOf, orThrow} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {deletePostsForChannelsWithAutotranslation} from '@/actions/local/channel_change';
import {updateChannelsDisplayName} from '@/actions/local/channel_name';
import {fetchMe} from '@/actions/remote/current_user';
import {requestBadgeRefresh} from '@/actions/remote/push_badge';
import {fetchUsersByIds, updateUsersNoLongerVisible} from '@/actions/remote/user';
import {General} from '@/constants/general';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {ChannelModel} from '@/database/models/channel';
import type {UserModel} from '@/database/models/user';
import {queryChannelsByTypes, queryUserChannelsByTypes} from '@/database/queries/channel';
import {getCurrentUser} from '@/database/queries/user';
import {orSynchronise} from '@/managers/websocket/resync';
import type {RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {pushBadgePropsChanged, USER_PUSH_BADGE_PROPS} from '@/utils/push_badge';

import {parseField} from './parse_field';

const {DM_CHANNEL, GM_CHANNEL} = General;

export async function handleUserUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const user = parseField<RawUser>(event, 'user');
  const me = await getCurrentUser(database);
  if (!user || !me) {
    return;
  }
  if (user.id === me.id) {
    await updateMe(serverUrl, me, user);
  } else {
    const conversations = await queryUserChannelsByTypes(database, user.id, [DM_CHANNEL, GM_CHANNEL]).fetch();
    await storeUser(serverUrl, user, conversations);
  }
}

/**
 * For an event that must wait for others in its channel: asks for its author already, so that the authors of all are
 * asked for together.
 */
export function fetchPersonAhead(serverUrl: string, event: WebSocketMessage<{user_id?: string}>) {
  const userId = parseField<RawPost>(event, 'post')?.user_id ?? event.data.user_id;
  return userId ? fetchUsersByIds(serverUrl, [userId]) : undefined;
}

/** A guest may see only the people of their own channels, so some must go when a membership ends. */
export async function forgetUsersHiddenFromGuest(serverUrl: string): Promise<void> {
  const me = await getCurrentUser(getServerDatabaseAndOperator(serverUrl).database);
  if (me?.isGuest) {
    startDetached(
      updateUsersNoLongerVisible(serverUrl, {prepareRecordsOnly: false}),
      'Forgetting the users that a guest no longer sees',
    );
  }
}

async function updateMe(serverUrl: string, me: UserModel, sent: RawUser) {
  const isNewer = sent.update_at > me.updateAt;
  const user = isNewer ? await withPrivateFields(serverUrl, sent) : sent;
  const changesBadge = pushBadgePropsChanged(USER_PUSH_BADGE_PROPS, me.notifyProps, user.notify_props);
  const changesLanguage = isNewer && user.locale !== me.locale;
  if (changesLanguage) {
    orThrow(await deletePostsForChannelsWithAutotranslation(serverUrl));
  }

  // The names in the title of a group conversation are sorted by the user's language.
  await storeUser(
    serverUrl,
    user,
    changesLanguage ? await queryChannelsByTypes(me.database, [GM_CHANNEL]).fetch() : [],
  );
  if (changesBadge) {
    await requestBadgeRefresh(serverUrl);
  }
}

/**
 * Adds the user's own settings to the record that goes to everybody and lacks them. Stored as it is, it would delete
 * these.
 */
async function withPrivateFields(serverUrl: string, sent: RawUser): Promise<RawUser> {
  if (Object.keys(sent.notify_props ?? {}).length > 0) {
    return sent;
  }
  const fetchUser = async () => orThrow(await fetchMe(serverUrl, {fetchOnly: true})).user;
  return orSynchronise(serverUrl, fetchUser);
}

async function storeUser(serverUrl: string, user: RawUser, conversationsToRename: ChannelModel[]) {
  const {operator} = getServerDatabaseAndOperator(serverUrl);
  const changes = [
    await operator.handleUsers({users: [user], prepareRecordsOnly: true}),
    updateChannelsDisplayName(serverUrl, conversationsToRename, [user], {prepareRecordsOnly: true}).then(modelsOf),
  ];
  await storeChanges(operator, changes, 'handleUserUpdatedEvent');
}
