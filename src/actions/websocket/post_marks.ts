import {markChannelAsUnread} from '@/actions/local/channel_unread';
import {addPostAcknowledgement, removePostAcknowledgement, updatePostTranslation} from '@/actions/local/post';
import {getCurrentUserLocale} from '@/actions/local/user';
import {fetchChannelById} from '@/actions/remote/channel';
import {fetchMissingProfilesByIds} from '@/actions/remote/status';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getCurrentUserId} from '@/database/queries/system';
import type {PostAcknowledgement, PostTranslation} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {secureGetFromRecord} from '@/utils/type_tests';

import {parseField} from './parse_field';

/** The message counts tell how many the user has read. */
type UnreadData = {
  msg_count: number;
  msg_count_root: number;
  mention_count: number;
  mention_count_root: number;
  last_viewed_at: number;
};

type TranslationData = {
  object_id: string;
  /** By locale. `translation` is JSON text. */
  translations?: Record<string, {state: PostTranslation['state']; translation?: string; src_lang?: string}>;
};

export async function handlePostUnread(serverUrl: string, {data, broadcast}: WebSocketMessage<UnreadData>) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const [member, isCRT] = await Promise.all([getMyChannel(database, broadcast.channel_id), getIsCRTEnabled(database)]);
  if (!member || member.manuallyUnread) {
    return;
  }
  const result = await fetchChannelById(serverUrl, member.id);
  const channel = 'error' in result ? undefined : result.channel;
  const [total, read, mentions] = isCRT
    ? [channel?.total_msg_count_root, data.msg_count_root, data.mention_count_root]
    : [channel?.total_msg_count, data.msg_count, data.mention_count];
  await markChannelAsUnread(serverUrl, member.id, total ? total - read : read, mentions, data.last_viewed_at);
}

export async function handlePostAcknowledgementAdded(serverUrl: string, event: WebSocketMessage) {
  const added = await acknowledgementOf(serverUrl, event, EphemeralStore.isAcknowledgingPost);
  if (added) {
    startDetached(fetchMissingProfilesByIds(serverUrl, [added.user_id]), 'Fetching who acknowledged');
    await addPostAcknowledgement(serverUrl, added.post_id, added.user_id, added.acknowledged_at);
  }
}

export async function handlePostAcknowledgementRemoved(serverUrl: string, event: WebSocketMessage) {
  const removed = await acknowledgementOf(serverUrl, event, EphemeralStore.isUnacknowledgingPost);
  if (removed) {
    await removePostAcknowledgement(serverUrl, removed.post_id, removed.user_id);
  }
}

export async function handlePostTranslationUpdatedEvent(serverUrl: string, {data}: WebSocketMessage<TranslationData>) {
  const locale = await getCurrentUserLocale(serverUrl);
  const entry = secureGetFromRecord(data.translations, locale);
  if (entry) {
    const object: PostTranslation['object'] = entry.translation ? JSON.parse(entry.translation) : undefined;
    const translation = {object, state: entry.state, source_lang: entry.src_lang};
    await updatePostTranslation(serverUrl, data.object_id, locale, translation);
  }
}

/** Nothing for the echo of a change that this device is making, and stores by itself. */
async function acknowledgementOf(serverUrl: string, event: WebSocketMessage, isChanging: (postId: string) => boolean) {
  const acknowledgement = parseField<PostAcknowledgement>(event, 'acknowledgement');
  const myId = await getCurrentUserId(getServerDatabaseAndOperator(serverUrl).database);
  return acknowledgement?.user_id === myId && isChanging(acknowledgement.post_id) ? undefined : acknowledgement;
}
