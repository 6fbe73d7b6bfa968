import {defineMessages, useIntl} from 'react-intl';

import {updateChannelNotifyProps} from '@/actions/remote/my_channel_settings';
import {OptionItem} from '@/components/option_item';
import {useSettingSwitch} from '@/components/settings/use_setting_switch';
import {
  CHANNEL_AUTO_FOLLOW_THREADS_FALSE,
  CHANNEL_AUTO_FOLLOW_THREADS_TRUE,
  IGNORE_CHANNEL_MENTIONS_OFF,
  IGNORE_CHANNEL_MENTIONS_ON,
} from '@/constants/channel';
import {useServerUrl} from '@/database/server_context';
import type {ChannelNotifyProps} from '@/types/channel';

type Props = {channelId: string; displayName: string};

const messages = defineMessages({
  follow: {id: 'channel_info.channel_auto_follow_threads', defaultMessage: 'Follow all threads in this channel'},
  followFailed: {
    id: 'channel_info.channel_auto_follow_threads_failed',
    defaultMessage: 'An error occurred trying to auto follow all threads in channel {displayName}',
  },
  ignore: {id: 'channel_info.ignore_mentions', defaultMessage: 'Ignore @channel, @here, @all'},
  ignoreFailed: {
    id: 'channel_info.ignore_mentions_failed',
    defaultMessage:
      'An error occurred trying to change whether channel-wide mentions are ignored in channel {displayName}',
  },
});

export function AutoFollowThreads({channelId, displayName, notifyProps}: Props & {notifyProps: ChannelNotifyProps}) {
  const serverUrl = useServerUrl();
  const toggle = useSettingSwitch({
    selected: notifyProps.channel_auto_follow_threads === CHANNEL_AUTO_FOLLOW_THREADS_TRUE,
    send: (isOn) =>
      updateChannelNotifyProps(serverUrl, channelId, {
        channel_auto_follow_threads: isOn ? CHANNEL_AUTO_FOLLOW_THREADS_TRUE : CHANNEL_AUTO_FOLLOW_THREADS_FALSE,
      }),
    fallback: messages.followFailed,
    displayName,
  });
  return (
    <OptionItem
      {...toggle}
      type='toggle'
      icon='message-plus-outline'
      label={useIntl().formatMessage(messages.follow)}
      testID='channel_info.options.channel_auto_follow_threads.option'
    />
  );
}

export function IgnoreMentions({channelId, displayName, ignoring}: Props & {ignoring: boolean}) {
  const serverUrl = useServerUrl();
  const toggle = useSettingSwitch({
    selected: ignoring,
    send: (isOn) =>
      updateChannelNotifyProps(serverUrl, channelId, {
        ignore_channel_mentions: isOn ? IGNORE_CHANNEL_MENTIONS_ON : IGNORE_CHANNEL_MENTIONS_OFF,
      }),
    fallback: messages.ignoreFailed,
    displayName,
  });
  return (
    <OptionItem
      {...toggle}
      type='toggle'
      icon='at'
      label={useIntl().formatMessage(messages.ignore)}
      testID='channel_info.options.ignore_mentions.option'
    />
  );
}
