import {defineMessages, type IntlShape} from 'react-intl';

import {removeDraft} from '@/actions/local/draft_text';
import {switchToThread} from '@/actions/local/thread_switch';
import {enterChannel} from '@/actions/remote/channel_join';
import {deleteScheduledPost} from '@/actions/remote/scheduled_post_removal';
import {deleteDraftConfirmation} from '@/components/composer/send/alerts';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import type {DraftModel} from '@/database/models/draft';
import {ScheduledPostModel} from '@/database/models/scheduled_post';
import type {Database} from '@/database/records/database';
import {askYesOrNo} from '@/managers/alerts';
import {openAnswer} from '@/managers/choice';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {showSnackBar, tellingFailure} from '@/managers/snack_bar';
import {getErrorMessage} from '@/utils/errors';

import {checkThreadExists} from './can_post';

export type Unsent = DraftModel | ScheduledPostModel;

type Server = {serverUrl: string; database: Database};

const messages = defineMessages({
  title: {id: 'schedule_post.options.delete.title', defaultMessage: 'Delete scheduled post'},
  question: {
    id: 'scheduled_post.options.delete.confirmation',
    defaultMessage: 'Are you sure you want to delete this scheduled post?',
  },
  cancel: {id: 'scheduled_post.options.delete.cancel', defaultMessage: 'Cancel'},
  confirm: {id: 'scheduled_post.options.delete.confirm', defaultMessage: 'Delete'},
});

export function isScheduledPostModel(post: Unsent): post is ScheduledPostModel {
  return post instanceof ScheduledPostModel;
}

/** Why the message cannot be sent, or why sending has failed. Otherwise empty. */
export function errorCodeOf(post: Unsent): string {
  if (isScheduledPostModel(post)) {
    return post.errorCode;
  }
  return post.metadata?.isThreadDeleted ? 'thread_deleted' : '';
}

/** Opens the thread or channel in which the message was written, and joins a channel that the user has left. */
export async function openPlaceOf(intl: IntlShape, {serverUrl, database}: Server, {channelId, rootId}: Unsent) {
  if (!rootId) {
    await tellingFailure(enterChannel(serverUrl, channelId));
  } else {
    await openAnswer(
      async () => ({isThere: await checkThreadExists(intl, serverUrl, database, rootId)}),
      async ({isThere}) => (isThere ? switchToThread(serverUrl, rootId) : {}),
    );
  }
}

export async function deleteAfterAsking(intl: IntlShape, serverUrl: string, post: Unsent): Promise<void> {
  if (isScheduledPostModel(post)) {
    await deleteScheduledPostConfirmation(intl, serverUrl, post);
  } else if (await deleteDraftConfirmation(intl)) {
    post.files.forEach(({clientId = ''}) => DraftEditPostUploadManager.cancel(clientId));
    await tellingFailure(removeDraft(serverUrl, post.channelId, post.rootId));
  }
}

async function deleteScheduledPostConfirmation(intl: IntlShape, serverUrl: string, post: ScheduledPostModel) {
  const {title, question, cancel: no, confirm: yes} = messages;
  if (!(await askYesOrNo(intl, {title, question, no, yes}))) {
    return;
  }
  const result = await deleteScheduledPost(serverUrl, post.id, post);
  if ('error' in result) {
    const customMessage = getErrorMessage(result.error, intl);
    showSnackBar({barType: SNACK_BAR_TYPE.DELETE_SCHEDULED_POST_ERROR, type: 'error', customMessage});
  }
}
