import {defineMessage} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {retryFailedPost, sendUnsentPost, storeUnsentPost} from '@/actions/remote/post_create';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getChannelById} from '@/database/queries/channel';
import {getPostByPendingId} from '@/database/queries/post';
import {offeringRetry} from '@/managers/alerts';
import {showSnackBar} from '@/managers/snack_bar';
import type {SharedItem} from '@/platform/share_entry';
import type {RawPost} from '@/types/post';
import {startDetached} from '@/utils/detached';
import {discardPickedFile, keepPickedFiles} from '@/utils/file/picked';
import {getIntlShape} from '@/utils/intl';
import {isPostPendingOrFailed} from '@/utils/post';

import type {SharePlace} from './targets';

const NOT_SENT = defineMessage({id: 'mobile.post.failed_label', defaultMessage: 'Message not sent'});

/**
 * Makes the share an unsent message of its channel, and sends that: `sending` is the first attempt. `{error}` means
 * that the share form has the only copy.
 */
export async function sendShare(
  {serverUrl, channelId}: SharePlace,
  message: string,
  shared: readonly SharedItem[],
): Promise<ActionResult<{sending?: Promise<ActionResult>}>> {
  const picked = shared.map(({value, filename, size, ...rest}) => ({
    ...rest,
    uri: value,
    fileName: filename,
    fileSize: size,
  }));
  let failure: unknown;
  const files = await keepPickedFiles(serverUrl, picked, (error) => {
    failure = error;
  });
  const stored =
    files.length === shared.length
      ? await storeUnsentPost(serverUrl, {channel_id: channelId, root_id: '', message}, files)
      : {error: failure};
  if ('error' in stored) {
    files.forEach((file) => discardPickedFile(serverUrl, file));
    return stored;
  }
  if (!stored.copy) {
    return {};
  }
  const sending = sendUnsentPost(serverUrl, stored.copy);
  startDetached(tellOutcome(serverUrl, stored.copy, sending), 'Sending what was shared');
  return {sending};
}

/** Tells what becomes of the message, since the user may be in another channel by now, where nothing else tells it. */
async function tellOutcome(serverUrl: string, copy: RawPost, sending: Promise<ActionResult>): Promise<void> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const channel = (await getChannelById(database, copy.channel_id))?.displayName ?? '';
  const intl = getIntlShape();
  const waits = intl.formatMessage(
    {
      id: 'share_extension.post_waits',
      defaultMessage: 'What you shared could not be posted yet. It waits in {channel}.',
    },
    {channel},
  );
  let send = () => sending;
  let isPosted = false;

  const attempt = async () => {
    const result = await send();
    const post = await getPostByPendingId(database, copy.channel_id, copy.id);
    isPosted = post !== undefined && !isPostPendingOrFailed(post);
    // A missing post was deleted by the user, or has become a draft again. In that case a notice has said so.
    if (!post || isPosted) {
      return {};
    }
    send = () => retryFailedPost(serverUrl, post);
    return result;
  };
  await offeringRetry(intl, NOT_SENT, attempt, {explanation: waits});
  if (isPosted) {
    showSnackBar({barType: SNACK_BAR_TYPE.SHARED, messageValues: {channel}});
  }
}
