import {createChangeable} from '@/actions/changeable';
import {remoteAction} from '@/actions/frame';
import {addPostAcknowledgement, removePostAcknowledgement} from '@/actions/local/acknowledgement';
import {getCurrentUserId} from '@/database/queries/system';

/** Whether the user acknowledges a post. */
export const ownAcknowledgements = createChangeable<boolean>();

export function acknowledgePost(serverUrl: string, postId: string) {
  return ownAcknowledgements.change(serverUrl, postId, true, () =>
    remoteAction('acknowledgePost', serverUrl, async ({client, database}) => {
      const userId = await getCurrentUserId(database);
      const {acknowledged_at} = await client.acknowledgePost(postId, userId);
      return addPostAcknowledgement(serverUrl, postId, userId, acknowledged_at);
    }),
  );
}

export function unacknowledgePost(serverUrl: string, postId: string) {
  return ownAcknowledgements.change(serverUrl, postId, false, () =>
    remoteAction('unacknowledgePost', serverUrl, async ({client, database}) => {
      const userId = await getCurrentUserId(database);
      await client.unacknowledgePost(postId, userId);
      return removePostAcknowledgement(serverUrl, postId, userId);
    }),
  );
}
