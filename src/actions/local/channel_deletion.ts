import {QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import type {ChannelModel} from '@/database/models/channel';
import type {ChannelBookmarkModel} from '@/database/models/channel_bookmark';
import {prepareDeletePosts} from '@/database/models/post';
import {getFilesByIds} from '@/database/queries/file';
import {oneOf} from '@/database/records/conditions';
import type {Model} from '@/database/records/model';
import {notifications} from '@/platform/notifications';
import {unfollow} from '@/plugins/tactoras/followed';
import {isPresent} from '@/utils/type_tests';

const {
  CATEGORY_CHANNEL,
  CHANNEL_BOOKMARK,
  CHANNEL_INFO,
  CHANNEL_MEMBERSHIP,
  MY_CHANNEL,
  MY_CHANNEL_SETTINGS,
  POST,
  POSTS_IN_CHANNEL,
  SCHEDULED_POST,
} = QX_TABLES.SERVER;

export function prepareDeleteChannel(serverUrl: string, channel: ChannelModel): Promise<Model[]> {
  return prepareDeleteChannels(serverUrl, [channel]);
}

/**
 * Prepares the removal of channels with all that is stored under them. All must be of one database. Drafts and unsent
 * messages wait for the channel to come back: no server has them. A channel with scheduled messages also keeps its own
 * row, since their list names it.
 */
export async function prepareDeleteChannels(serverUrl: string, channels: readonly ChannelModel[]): Promise<Model[]> {
  if (channels.length === 0) {
    return [];
  }
  const {database} = channels[0];
  const ids = oneOf(channels.map(({id}) => id));
  const [posts, bookmarks, runs, scheduled, ...others] = await Promise.all([
    database.table(POST).where({channelId: ids}).fetch(),
    database.table(CHANNEL_BOOKMARK).where({channelId: ids}).fetch(),
    database.table(TACTORA_TABLES.TACTORA_RUN).where({channelId: ids}).fetch(),
    database.table(SCHEDULED_POST).where({channelId: ids}).fetch(),
    database.table(MY_CHANNEL).where({id: ids}).fetch(),
    database.table(MY_CHANNEL_SETTINGS).where({id: ids}).fetch(),
    database.table(CHANNEL_INFO).where({id: ids}).fetch(),
    database.table(CATEGORY_CHANNEL).where({channelId: ids}).fetch(),
    database.table(CHANNEL_MEMBERSHIP).where({channelId: ids}).fetch(),
    database.table(POSTS_IN_CHANNEL).where({channelId: ids}).fetch(),
  ]);
  const withDependants = await Promise.all([
    prepareDeletePosts(posts, {keepUnsent: true}),
    ...bookmarks.map(prepareDeleteBookmarks),
    ...runs.map((run) => run.prepareDestroyWithRelations()),
  ]);
  for (const {id} of channels) {
    unfollow(serverUrl, id);
  }
  notifications.removeDelivered({serverUrl}, async ({payload}) => channels.some(({id}) => id === payload?.channel_id));
  const listedIds = new Set(scheduled.map(({channelId}) => channelId));
  const unlisted = channels.filter(({id}) => !listedIds.has(id));
  return [...[...unlisted, ...others.flat()].map((row) => row.prepareDestroyPermanently()), ...withDependants.flat()];
}

async function prepareDeleteBookmarks(bookmark: ChannelBookmarkModel): Promise<Model[]> {
  const files = await getFilesByIds(bookmark.database, [bookmark.fileId].filter(isPresent));
  return [bookmark, ...files].map((row) => row.prepareDestroyPermanently());
}
