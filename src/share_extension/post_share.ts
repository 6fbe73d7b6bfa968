import {defineMessage} from 'react-intl';

import {type ActionResult, requestAction} from '@/actions/frame';
import type {Client} from '@/client/rest';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getChannelById} from '@/database/queries/channel';
import {offeringRetry} from '@/managers/alerts';
import {showSnackBar} from '@/managers/snack_bar';
import type {UploadAnswer} from '@/platform/http';
import type {CloseExtensionData, SharedItem} from '@/platform/share_entry';
import {isErrorWithMessage} from '@/utils/errors';
import {getUploadErrorMessage, uploadedFileOf} from '@/utils/file/upload';
import {emptyFunction} from '@/utils/functions';
import {getIntlShape} from '@/utils/intl';

const FAILED = defineMessage({
  id: 'share_extension.post_failed',
  defaultMessage: 'What you shared could not be posted',
});

/** Uploads and posts. The share entry has gone by then, so a failure offers another try, which repeats nothing. */
export async function uploadAndPost(share: CloseExtensionData): Promise<ActionResult> {
  const {serverUrl, channelId, files, message, userId} = share;
  const uploadedIds = new Map<SharedItem, string>();
  // By it, the server knows a message of which only the answer was lost.
  const pendingPostId = `${userId}:${Date.now()}`;
  let result: ActionResult = {};

  await offeringRetry(getIntlShape(), FAILED, async () => {
    result = await requestAction('uploadAndPost', serverUrl, async (client) => {
      for (const file of files) {
        if (!uploadedIds.has(file)) {
          uploadedIds.set(file, await upload(client, file, channelId));
        }
      }
      await client.createPost({
        channel_id: channelId,
        user_id: userId,
        message,
        file_ids: [...uploadedIds.values()],
        pending_post_id: pendingPostId,
      });
      return {};
    });
    return result;
  });
  if (!('error' in result)) {
    await tellPosted(serverUrl, channelId);
  }
  return result;
}

/** The app returns to whatever was open, which may be another channel. */
async function tellPosted(serverUrl: string, channelId: string): Promise<void> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const channel = (await getChannelById(database, channelId))?.displayName ?? '';
  showSnackBar({barType: SNACK_BAR_TYPE.SHARED, messageValues: {channel}});
}

function upload(client: Client, {value}: SharedItem, channelId: string): Promise<string> {
  return new Promise((resolve, reject) => {
    // With a status the error counts as a request's, whose words the user gets to see.
    const fail = (failure: unknown, status_code = 0) => {
      const words = isErrorWithMessage(failure) ? failure.message : '';
      const message = getUploadErrorMessage(getIntlShape(), words, failure instanceof Error ? failure.name : '');
      reject(Object.assign(new Error(message), {status_code}));
    };
    const complete = ({code, data}: UploadAnswer) => {
      const id = uploadedFileOf(data)?.id;
      return id ? resolve(id) : fail(data, code);
    };
    client.uploadAttachment({localPath: value}, channelId, emptyFunction, complete, fail);
  });
}
