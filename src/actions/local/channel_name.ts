import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import type {UserModel} from '@/database/models/user';
import type {PrepareOption} from '@/database/operator/base';
import {queryUserChannelsByTypes, queryUsersOnChannel} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {getCurrentUser, queryUsersById} from '@/database/queries/user';
import type {AnyUser} from '@/utils/fields';
import {displayGroupMessageName, displayUsername, getUserIdFromChannelName} from '@/utils/user';

import {type Models, storeOrPrepare} from './batch';

/**
 * Renames the direct and group conversations in which one of the changed users takes part. A conversation without a
 * name is left out: it gets its name when its members are fetched.
 */
export function updateChannelsDisplayName(
  serverUrl: string,
  channels: readonly ChannelModel[],
  changedUsers: readonly AnyUser[],
  {prepareRecordsOnly}: PrepareOption,
): Promise<ActionResult<Models>> {
  return localAction('updateChannelsDisplayName', serverUrl, async ({database, operator}) => {
    const me = await getCurrentUser(database);
    if (!me) {
      return {models: []};
    }
    const changed = new Map(changedUsers.map((user) => [user.id, user]));
    const named = channels.filter(({displayName}) => displayName);
    const renamings = named.map(async (channel) => {
      const name = await nameAfterChange(channel, me, changed);
      return name && name !== channel.displayName ? prepareRenaming(channel, name) : undefined;
    });
    return storeOrPrepare(operator, renamings, 'updateChannelsDisplayName', {prepareRecordsOnly});
  });
}

/** Renames all of the user's direct and group conversations, for example after the way of showing names has changed. */
export function updateDmGmDisplayName(serverUrl: string): Promise<ActionResult<{channels: ChannelModel[]}>> {
  return localAction('updateDmGmDisplayName', serverUrl, async ({database}) => {
    const myId = await getCurrentUserId(database);
    if (!myId) {
      return {error: 'The current user id could not be retrieved from the database'};
    }
    const channels = await queryUserChannelsByTypes(database, myId, [General.GM_CHANNEL, General.DM_CHANNEL]).fetch();
    const partnerIds = channels
      .filter(({type}) => type === General.DM_CHANNEL)
      .map(({name}) => getUserIdFromChannelName(myId, name));
    const partners = await queryUsersById(database, partnerIds).fetch();
    orThrow(await updateChannelsDisplayName(serverUrl, channels, partners, {prepareRecordsOnly: false}));
    return {channels};
  });
}

/** Empty when none of the conversation's members has changed. */
async function nameAfterChange(channel: ChannelModel, me: UserModel, changed: Map<string, AnyUser>): Promise<string> {
  if (channel.type === General.DM_CHANNEL) {
    return displayUsername(changed.get(getUserIdFromChannelName(me.id, channel.name)), me.locale, {
      useFallback: false,
    }).trim();
  }
  const members = await queryUsersOnChannel(channel.database, channel.id).fetch();
  if (!members.some(({id}) => changed.has(id))) {
    return '';
  }
  const upToDate = members.map((member) => changed.get(member.id) ?? member);
  return displayGroupMessageName(upToDate, me.locale, me.id);
}

function prepareRenaming(channel: ChannelModel, displayName: string): ChannelModel {
  return channel.prepareUpdate((row) => {
    row.displayName = displayName;
  });
}
