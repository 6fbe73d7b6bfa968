import {addPostAcknowledgement, removePostAcknowledgement} from '@/actions/local/acknowledgement';
import {fetchMissingProfilesByIds} from '@/actions/remote/user';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import type {PostAcknowledgement} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {parseField} from './parse_field';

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

/** Undefined for the echo of a change that this device is making, and will store itself. */
async function acknowledgementOf(
  serverUrl: string,
  event: WebSocketMessage,
  isChanging: (serverUrl: string, postId: string) => boolean,
) {
  const acknowledgement = parseField<PostAcknowledgement>(event, 'acknowledgement');
  const myId = await getCurrentUserId(getServerDatabaseAndOperator(serverUrl).database);
  return acknowledgement?.user_id === myId && isChanging(serverUrl, acknowledgement.post_id)
    ? undefined
    : acknowledgement;
}
