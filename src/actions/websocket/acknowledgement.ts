import {addPostAcknowledgement, removePostAcknowledgement} from '@/actions/local/acknowledgement';
import {fetchMissingProfilesByIds} from '@/actions/remote/user';
import type {PostAcknowledgement} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';

import {parseField} from './parse_field';

export async function handlePostAcknowledgementAdded(serverUrl: string, event: WebSocketMessage) {
  const added = parseField<PostAcknowledgement>(event, 'acknowledgement');
  if (added) {
    startDetached(fetchMissingProfilesByIds(serverUrl, [added.user_id]), 'Fetching who acknowledged');
    await addPostAcknowledgement(serverUrl, added.post_id, added.user_id, added.acknowledged_at);
  }
}

export async function handlePostAcknowledgementRemoved(serverUrl: string, event: WebSocketMessage) {
  const removed = parseField<PostAcknowledgement>(event, 'acknowledgement');
  if (removed) {
    await removePostAcknowledgement(serverUrl, removed.post_id, removed.user_id);
  }
}
