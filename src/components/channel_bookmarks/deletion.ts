import {defineMessages, type IntlShape} from 'react-intl';

import {deleteChannelBookmark} from '@/actions/remote/bookmark';
import {askYesOrNo} from '@/managers/alerts';
import {showAlert} from '@/platform/alerts';
import {getErrorMessage} from '@/utils/errors';

const messages = defineMessages({
  title: {id: 'channel_bookmark.delete.confirm_title', defaultMessage: 'Delete bookmark'},
  cancel: {id: 'channel_bookmark.add.file_cancel', defaultMessage: 'Cancel'},
  yes: {id: 'channel_bookmark.delete.yes', defaultMessage: 'Yes'},
  failed: {id: 'channel_bookmark.delete.failed_title', defaultMessage: 'Error deleting bookmark'},
});

export function confirmDeletion(intl: IntlShape, displayName: string): Promise<boolean> {
  return askYesOrNo(intl, {
    title: messages.title,
    question: intl.formatMessage(
      {id: 'channel_bookmark.delete.confirm', defaultMessage: 'You sure want to delete the bookmark {displayName}?'},
      {displayName},
    ),
    no: messages.cancel,
    yes: messages.yes,
    isDestructive: true,
  });
}

/** Answers whether the bookmark is gone. */
export async function deleteOrAlert(
  intl: IntlShape,
  serverUrl: string,
  channelId: string,
  bookmarkId: string,
): Promise<boolean> {
  const result = await deleteChannelBookmark(serverUrl, channelId, bookmarkId);
  if ('error' in result) {
    showAlert(
      intl.formatMessage(messages.failed),
      intl.formatMessage(
        {id: 'channel_bookmark.delete.failed_detail', defaultMessage: 'Details: {error}'},
        {error: getErrorMessage(result.error, intl)},
      ),
    );
    return false;
  }
  return true;
}
