import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {Events} from '@/constants/events';
import type {MyChannelModel} from '@/database/models/my_channel';
import {type PostModel, prepareDeletePosts} from '@/database/models/post';
import type {PrepareOption} from '@/database/operator/base';
import type {ServerDataOperator} from '@/database/operator/server';
import {
  getChannelById,
  getMyChannel,
  queryChannelMembers,
  queryMyChannelsWithAutotranslation,
} from '@/database/queries/channel';
import {getCurrentTeamId} from '@/database/queries/system';
import {getOpenThreadIds} from '@/managers/reading';
import {events} from '@/platform/events';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import {isPostPendingOrFailed} from '@/utils/post';

import {type Models, storeChanges, storeOrPrepare} from './batch';
import {prepareDeleteChannel} from './channel_deletion';
import {removeChannelFromTeamHistory} from './team_history';

/** Gives no model when the user is not a member. */
export function updateMyChannelFromWebsocket(
  serverUrl: string,
  membership: RawChannelMembership,
  {prepareRecordsOnly}: PrepareOption,
): Promise<ActionResult<{model?: MyChannelModel}>> {
  return localAction('updateMyChannelFromWebsocket', serverUrl, async ({database, operator}) => {
    const model = await getMyChannel(database, membership.channel_id);
    if (!model) {
      return {};
    }
    model.prepareUpdate((row) => {
      row.roles = membership.roles;
      row.autotranslationDisabled = Boolean(membership.autotranslation_disabled);
    });
    await storeOrPrepare(operator, [model], 'updateMyChannelFromWebsocket', {prepareRecordsOnly});
    return {model};
  });
}

export function updateChannelInfoFromChannel(
  serverUrl: string,
  {id, header, purpose}: RawChannel,
  {prepareRecordsOnly}: PrepareOption,
): Promise<ActionResult<Models>> {
  return localAction('updateChannelInfoFromChannel', serverUrl, ({operator}) => {
    const infos = operator.handleChannelInfo({channelInfos: [{id, header, purpose}], prepareRecordsOnly: true});
    return storeOrPrepare(operator, [infos], 'updateChannelInfoFromChannel', {prepareRecordsOnly});
  });
}

/** Deletes the channel with all that is stored under it, and its place in the team's history. */
export function removeCurrentUserFromChannel(
  serverUrl: string,
  channelId: string,
  {prepareRecordsOnly}: PrepareOption,
): Promise<ActionResult<Models>> {
  return localAction(
    'removeCurrentUserFromChannel',
    serverUrl,
    async ({database, operator}) => {
      const [member, channel] = await Promise.all([
        getMyChannel(database, channelId),
        getChannelById(database, channelId),
      ]);
      if (!member) {
        return {models: []};
      }
      if (!channel) {
        throw new Error('myChannel present but no channel on the database');
      }
      const teamId = await getCurrentTeamId(database);
      const changes = [
        channel.teamId
          ? removeChannelFromTeamHistory(operator, teamId, channelId, {prepareRecordsOnly: true})
          : undefined,
        prepareDeleteChannel(serverUrl, channel),
      ];
      return storeOrPrepare(operator, changes, 'removeCurrentUserFromChannel', {prepareRecordsOnly});
    },
    {logText: 'failed to removeCurrentUserFromChannel'},
  );
}

export async function deleteChannelMembership(
  operator: ServerDataOperator,
  userId: string,
  channelId: string,
): Promise<void> {
  const memberships = await queryChannelMembers(operator.database, channelId).where({userId}).fetch();
  const models = memberships.map((membership) => membership.prepareDestroyPermanently());
  await operator.batchRecords(models, 'deleteChannelMembership');
}

/** Marks the channel as archived at the time `deleteAt`, or with 0 as restored. */
export function setChannelDeleteAt(
  serverUrl: string,
  channelId: string,
  deleteAt: number,
): Promise<ActionResult<Models>> {
  return localAction(
    'setChannelDeleteAt',
    serverUrl,
    async ({database, operator}) => {
      const channel = await getChannelById(database, channelId);
      if (!channel) {
        return {error: `channel with id ${channelId} not found`};
      }
      channel.prepareUpdate((row) => {
        row.deleteAt = deleteAt;
      });
      return storeChanges(operator, [channel], 'setChannelDeleteAt');
    },
    {logText: 'FAILED TO BATCH CHANGES FOR CHANNEL DELETE AT'},
  );
}

/**
 * Forgets a channel's loaded posts, so that they are fetched anew; with `until`, only the posts up to that time. Those of
 * open threads stay until the next answer replaces them: a thread without them would close, as if it were deleted.
 * Drafts and unsent posts stay: no server has them.
 */
export function deletePostsForChannel(
  serverUrl: string,
  channelId: string,
  {until = Infinity, prepareRecordsOnly}: PrepareOption & {until?: number},
): Promise<ActionResult<Models>> {
  return localAction('deletePostsForChannel', serverUrl, async ({database, operator}) => {
    const channel = await getChannelById(database, channelId);
    if (!channel) {
      return {models: []};
    }
    const [posts, chunks, member] = await Promise.all([
      channel.posts.fetch(),
      channel.postsInChannel.fetch(),
      getMyChannel(database, channelId),
    ]);
    const openIds = getOpenThreadIds();
    const isOpen = ({id, rootId}: PostModel) => openIds.includes(rootId || id);
    const loaded = posts.filter((post) => post.createAt <= until && !isPostPendingOrFailed(post));
    const changes = [
      prepareDeletePosts(
        loaded.filter((post) => !isOpen(post)),
        {keepUnsent: true},
      ),
      loaded.filter(isOpen).map((post) =>
        post.prepareUpdate((row) => {
          row.updateAt = 0;
        }),
      ),
      chunks.map((chunk) =>
        chunk.latest > until ? chunk.prepareUpdate((row) => (row.earliest = until)) : chunk.prepareDestroyPermanently(),
      ),
      member?.prepareUpdate((row) => {
        row.lastFetchedAt = 0;
      }),
    ];
    const {models} = await storeOrPrepare(operator, changes, 'deletePostsForChannel', {prepareRecordsOnly});
    if (!prepareRecordsOnly && models.length > 0) {
      events.emit(Events.POST_DELETED_FOR_CHANNEL, {serverUrl, channelId, teamId: channel.teamId});
    }
    return {models};
  });
}

export function deletePostsForChannelsWithAutotranslation(serverUrl: string): Promise<ActionResult<Models>> {
  return localAction('deletePostsForChannelsWithAutotranslation', serverUrl, async ({database}) => {
    const channelIds = await queryMyChannelsWithAutotranslation(database).fetchIds();
    const results = await Promise.all(
      channelIds.map((id) => deletePostsForChannel(serverUrl, id, {prepareRecordsOnly: false})),
    );
    return {models: results.flatMap((result) => orThrow(result).models)};
  });
}
