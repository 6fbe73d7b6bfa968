import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';

import {convertChannelToPrivate} from '@/actions/remote/channel_change';
import {MenuRow} from '@/components/menu/menu_row';
import type {ChannelModel} from '@/database/models/channel';
import {useServerUrl} from '@/database/server_context';
import {alertErrorWithFallback} from '@/managers/alerts';
import {showAlert} from '@/platform/alerts';

import {confirm} from './confirm';

const messages = defineMessages({
  label: {id: 'channel_info.convert_private', defaultMessage: 'Convert to private channel'},
  question: {
    id: 'channel_info.convert_private_description',
    defaultMessage:
      'When you convert {displayName} to a private channel, history and membership are preserved. Publicly shared files remain accessible to anyone with the link. Membership in a private channel is by invitation only.\n\nThe change is permanent and cannot be undone.\n\nAre you sure you want to convert {displayName} to a private channel?',
  },
  done: {id: 'channel_info.convert_private_success', defaultMessage: '{displayName} is now a private channel.'},
  failed: {
    id: 'channel_info.convert_failed',
    defaultMessage: 'We were unable to convert {displayName} to a private channel.',
  },
  close: {id: 'channel_info.error_close', defaultMessage: 'Close'},
  retry: {id: 'channel_info.alert_retry', defaultMessage: 'Try Again'},
});

export function ConvertPrivate({channel: {id, displayName}}: {channel: ChannelModel}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const text = (message: MessageDescriptor) => intl.formatMessage(message, {displayName});

  async function ask() {
    if (await confirm(intl, text(messages.label), text(messages.question))) {
      await convert();
    }
  }

  async function convert() {
    const result = await convertChannelToPrivate(serverUrl, id);
    if ('error' in result) {
      alertErrorWithFallback(intl, result.error, messages.failed, {displayName}, [
        {text: text(messages.close), style: 'cancel'},
        {text: text(messages.retry), onPress: convert},
      ]);
      return;
    }
    showAlert('', text(messages.done));
  }

  return (
    <MenuRow
      leftIcon='lock-outline'
      text={text(messages.label)}
      onPress={ask}
      testID='channel_settings.convert_private.option'
    />
  );
}
