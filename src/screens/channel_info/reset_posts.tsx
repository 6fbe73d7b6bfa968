import {defineMessages, useIntl} from 'react-intl';

import {deletePostsForChannel} from '@/actions/local/channel_change';
import {fetchPostsForChannel} from '@/actions/remote/post';
import {MenuRow} from '@/components/menu/menu_row';
import {useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {useClose} from '@/managers/navigation/back';
import {showAlert} from '@/platform/alerts';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

const messages = defineMessages({
  label: {id: 'channel_info.reset_posts', defaultMessage: 'Reset cached messages'},
  question: {id: 'channel_info.reset_posts.confirm.title', defaultMessage: 'Reset cached messages?'},
  explanation: {
    id: 'channel_info.reset_posts.confirm.body',
    defaultMessage:
      'This clears the locally stored messages for this channel and downloads them again from the server. Use this if the channel looks empty or messages appear to be missing.',
  },
  cancel: {id: 'channel_info.reset_posts.confirm.cancel', defaultMessage: 'Cancel'},
  reset: {id: 'channel_info.reset_posts.confirm.button', defaultMessage: 'Reset'},
  notDeleted: {id: 'channel_info.reset_posts.delete_failed.title', defaultMessage: "Couldn't reset messages"},
  notDeletedAdvice: {
    id: 'channel_info.reset_posts.delete_failed.body',
    defaultMessage: 'Something went wrong while clearing the cached messages. Please try again.',
  },
  notFetched: {id: 'channel_info.reset_posts.fetch_failed.title', defaultMessage: "Couldn't download messages"},
  notFetchedAdvice: {
    id: 'channel_info.reset_posts.fetch_failed.body',
    defaultMessage:
      'The cached messages were cleared but they could not be downloaded again. Check that you have an active internet connection and try again.',
  },
});

export function ResetChannelPosts({channelId}: {channelId: string}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const close = useClose();
  const [askAndReset] = useOneAtATime(async () => {
    const isConfirmed = await askYesOrNo(intl, {
      title: messages.question,
      question: messages.explanation,
      no: messages.cancel,
      yes: messages.reset,
    });
    if (!isConfirmed) {
      return;
    }
    if ('error' in (await deletePostsForChannel(serverUrl, channelId, {prepareRecordsOnly: false}))) {
      showAlert(intl.formatMessage(messages.notDeleted), intl.formatMessage(messages.notDeletedAdvice));
    } else if ('error' in (await fetchPostsForChannel(serverUrl, channelId))) {
      showAlert(intl.formatMessage(messages.notFetched), intl.formatMessage(messages.notFetchedAdvice));
    } else {
      await close();
    }
  });
  return (
    <MenuRow
      leftIcon='refresh'
      text={intl.formatMessage(messages.label)}
      onPress={askAndReset}
      testID='channel_info.options.reset_channel_posts.option'
    />
  );
}
