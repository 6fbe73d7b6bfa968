import {changePost} from './post';

export function addPostAcknowledgement(serverUrl: string, postId: string, userId: string, acknowledgedAt: number) {
  return changePost('addPostAcknowledgement', serverUrl, postId, {prepareRecordsOnly: false}, (metadata) => {
    const earlier = metadata.acknowledgements ?? [];
    if (earlier.some(({user_id}) => user_id === userId)) {
      return {};
    }
    const added = {post_id: postId, user_id: userId, acknowledged_at: acknowledgedAt};
    return {metadata: {...metadata, acknowledgements: [...earlier, added]}};
  });
}

export function removePostAcknowledgement(serverUrl: string, postId: string, userId: string) {
  return changePost('removePostAcknowledgement', serverUrl, postId, {prepareRecordsOnly: false}, (metadata) => {
    const acknowledgements = (metadata.acknowledgements ?? []).filter(({user_id}) => user_id !== userId);
    return {metadata: {...metadata, acknowledgements}};
  });
}
