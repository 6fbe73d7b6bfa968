import {remoteAction} from '@/actions/frame';
import {addPostAcknowledgement, removePostAcknowledgement} from '@/actions/local/acknowledgement';
import {getCurrentUserId} from '@/database/queries/system';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {withMark} from '@/utils/promises';

export function acknowledgePost(serverUrl: string, postId: string) {
  return withMark(
    () => EphemeralStore.setAcknowledgingPost(serverUrl, postId),
    () => EphemeralStore.unsetAcknowledgingPost(serverUrl, postId),
    () =>
      remoteAction(
        'acknowledgePost',
        serverUrl,
        async ({client, database}) => {
          const userId = await getCurrentUserId(database);
          const {acknowledged_at} = await client.acknowledgePost(postId, userId);
          return addPostAcknowledgement(serverUrl, postId, userId, acknowledged_at);
        },
        {hasNoEcho: true},
      ),
  );
}

export function unacknowledgePost(serverUrl: string, postId: string) {
  return withMark(
    () => EphemeralStore.setUnacknowledgingPost(serverUrl, postId),
    () => EphemeralStore.unsetUnacknowledgingPost(serverUrl, postId),
    () =>
      remoteAction(
        'unacknowledgePost',
        serverUrl,
        async ({client, database}) => {
          const userId = await getCurrentUserId(database);
          await client.unacknowledgePost(postId, userId);
          return removePostAcknowledgement(serverUrl, postId, userId);
        },
        {hasNoEcho: true},
      ),
  );
}
