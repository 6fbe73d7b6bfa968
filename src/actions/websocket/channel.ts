import {modelsOf, orThrow} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {handleConvertedGMCategories} from '@/actions/local/category';
import {deletePostsForChannel, setChannelDeleteAt, updateChannelInfoFromChannel} from '@/actions/local/channel_change';
import {prepareTeamOfOpenChannel} from '@/actions/local/channel_store';
import {removeChannelFromManagedCategoryIfNeeded} from '@/actions/local/managed_category';
import {fetchCategories} from '@/actions/remote/category';
import {fetchChannelById} from '@/actions/remote/channel';
import {loseChannel} from '@/actions/remote/channel_join';
import {fetchNewChannel} from '@/actions/remote/sync/crossed_events';
import {untilCopied} from '@/actions/until_copied';
import {Events} from '@/constants/events';
import {General} from '@/constants/general';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getChannelById} from '@/database/queries/channel';
import {canViewArchivedChannels} from '@/database/queries/config';
import {getMyTeamById} from '@/database/queries/team';
import type {RawChannel} from '@/types/channel';
import type {WebSocketMessage} from '@/types/websocket';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {safeParseJSONStringArray} from '@/utils/json';
import {hasArrayChanged} from '@/utils/lists';

import {parseField} from './parse_field';
import {forgetUsersHiddenFromGuest} from './user';

type ChannelEvent<Data = object> = WebSocketMessage<{channel_id: string} & Data>;

export async function handleChannelCreatedEvent(serverUrl: string, {data}: ChannelEvent) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  if (!EphemeralStore.creatingChannel.of(serverUrl).get() && !(await getChannelById(database, data.channel_id))) {
    await fetchNewChannel(serverUrl, data.channel_id, 'handleChannelCreatedEvent');
  }
}

export async function handleDirectAddedEvent(serverUrl: string, {data, broadcast}: WebSocketMessage) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const creating = EphemeralStore.creatingDMorGMTeammates.of(serverUrl).get();
  const teammates = safeParseJSONStringArray(data.teammate_ids ?? [data.teammate_id]);
  const isOwnCreation = creating.length > 0 && !hasArrayChanged(creating, teammates);
  if (!isOwnCreation && !(await getChannelById(database, broadcast.channel_id))) {
    await fetchNewChannel(serverUrl, broadcast.channel_id, 'handleDirectAddedEvent');
  }
}

/** The channel was archived. */
export async function handleChannelDeletedEvent(serverUrl: string, {data}: ChannelEvent<{delete_at: number}>) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  if (EphemeralStore.isArchivingChannel(serverUrl, data.channel_id)) {
    return;
  }
  const channel = await getChannelById(database, data.channel_id);
  if (!channel) {
    return;
  }
  await setChannelDeleteAt(serverUrl, channel.id, data.delete_at);
  if (await canViewArchivedChannels(database)) {
    await removeChannelFromManagedCategoryIfNeeded(serverUrl, channel.teamId, channel.id);
  } else {
    await loseChannel(serverUrl, channel.id, {event: Events.CHANNEL_ARCHIVED});
  }
  await forgetUsersHiddenFromGuest(serverUrl);
}

export async function handleChannelUnarchiveEvent(serverUrl: string, {data}: ChannelEvent) {
  if (EphemeralStore.isArchivingChannel(serverUrl, data.channel_id)) {
    return;
  }
  // Archived channels are not synchronised, so this one may be missing. It may also have been archived again since.
  await untilCopied(
    () => fetchNewChannel(serverUrl, data.channel_id, 'handleChannelUnarchiveEvent', {mayBeLost: true}),
    ({channel}) => channel.delete_at > 0,
  );
}

/** A public channel was made private. */
export async function handleChannelConvertedEvent(serverUrl: string, {data}: ChannelEvent) {
  if (!EphemeralStore.isConvertingChannel(serverUrl, data.channel_id)) {
    await updateChannel(serverUrl, orThrow(await fetchChannelById(serverUrl, data.channel_id)).channel);
  }
}

export async function handleChannelUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const channel = parseField<RawChannel>(event, 'channel');
  if (channel && !EphemeralStore.isConvertingChannel(serverUrl, channel.id)) {
    await updateChannel(serverUrl, channel);
  }
}

async function updateChannel(serverUrl: string, channel: RawChannel) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const stored = await getChannelById(database, channel.id);
  if (!stored || channel.update_at < stored.updateAt) {
    // The event may come late, when the user has left the channel already. A fetched channel can be older than the events.
    return;
  }
  const wasGroupConversation = stored.type === General.GM_CHANNEL;
  const hasMoved = stored.teamId !== channel.team_id;
  if (stored.autotranslation && !channel.autotranslation) {
    orThrow(await deletePostsForChannel(serverUrl, channel.id, {prepareRecordsOnly: false}));
  }
  const changes = [
    operator.handleChannel({channels: [channel], prepareRecordsOnly: true}),
    prepareTeamOfOpenChannel(operator, [channel]),
    updateChannelInfoFromChannel(serverUrl, channel, {prepareRecordsOnly: true}).then(modelsOf),
  ];
  await storeChanges(operator, changes, 'handleChannelUpdatedEvent');

  if (!hasMoved || !(await getMyTeamById(database, channel.team_id))) {
    return;
  }
  if (wasGroupConversation) {
    await handleConvertedGMCategories(serverUrl, channel.id, channel.team_id, {prepareRecordsOnly: false});
  } else {
    orThrow(await fetchCategories(serverUrl, channel.team_id));
  }
}
