import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {channelNotifyProps, updateChannelNotifyProps} from '@/actions/remote/my_channel_settings';
import {FormattedText} from '@/components/formatted_text';
import {OptionItem} from '@/components/option_item';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {SettingBlock} from '@/components/settings/block';
import {SettingContainer} from '@/components/settings/container';
import {VimbraIcon} from '@/components/vimbra_icon';
import {NotificationLevel} from '@/constants/notification_level';
import {useObservedAll} from '@/database/hooks';
import {observeChannel, observeChannelSettings, observeIsMutedSetting} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeHasGMasDMFeature} from '@/database/queries/features';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {useSaveOnLeave} from '@/managers/navigation/back';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {ChannelNotifyProps} from '@/types/channel';
import {isTypeDMorGM} from '@/utils/channel';
import {getNotificationProps} from '@/utils/notify_props';
import {select} from '@/utils/select';

import {defaultChoice, LEVELS, propsToSave, type PushChoice, storedChoice} from './choice';
import {MutedBanner} from './muted_banner';

const messages = defineMessages({
  about: {id: 'channel_notification_preferences.notify_about', defaultMessage: 'Notify me about...'},
  all: {id: 'channel_notification_preferences.notification.all', defaultMessage: 'All new messages'},
  mention: {id: 'channel_notification_preferences.notification.mention', defaultMessage: 'Mentions only'},
  none: {id: 'channel_notification_preferences.notification.none', defaultMessage: 'Nothing'},
  isDefault: {id: 'channel_notification_preferences.default', defaultMessage: '(default)'},
  reset: {id: 'channel_notification_preferences.reset_default', defaultMessage: 'Reset to default'},
  threads: {id: 'channel_notification_preferences.thread_replies', defaultMessage: 'Thread replies'},
  replies: {
    id: 'channel_notification_preferences.notification.thread_replies',
    defaultMessage: 'Notify me about replies to threads I’m following in this channel',
  },
});

export function ChannelNotificationPreferences({channelId}: {channelId: string}) {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      stored: select(observeChannelSettings(database, channelId), (settings) => settings?.notifyProps ?? {}),
      account: select(observeCurrentUser(database), getNotificationProps),
      isConversation: select(observeChannel(database, channelId), (channel) => isTypeDMorGM(channel?.type)),
      hasGMasDMFeature: observeHasGMasDMFeature(database),
      isCRTEnabled: observeIsCRTEnabled(database),
      isMuted: observeIsMutedSetting(database, channelId),
    }),
    [database, channelId],
  );
  if (!facts) {
    return null;
  }
  const {account, isConversation, hasGMasDMFeature, ...rest} = facts;
  const isEverythingMention = isConversation && hasGMasDMFeature;
  return (
    <Preferences
      {...rest}
      channelId={channelId}
      defaults={defaultChoice(account, isEverythingMention)}
      offersReplies={facts.isCRTEnabled && !isEverythingMention}
    />
  );
}

type Props = {
  channelId: string;
  stored: ChannelNotifyProps;
  defaults: PushChoice;
  isCRTEnabled: boolean;
  isMuted: boolean;
  offersReplies: boolean;
};

function Preferences({channelId, defaults, isCRTEnabled, isMuted, offersReplies, ...props}: Props) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const stored = {...props.stored, ...channelNotifyProps.useLatest(serverUrl, channelId, {})};
  const [changes, setChanges] = useState<Partial<PushChoice>>({});
  const choice = {...storedChoice(stored, defaults), ...changes};
  const isDefault = choice.level === defaults.level && choice.threadReplies === defaults.threadReplies;

  useSaveOnLeave(async () => {
    const changed = propsToSave(choice, defaults, stored, isCRTEnabled);
    return changed && updateChannelNotifyProps(serverUrl, channelId, changed);
  });

  return (
    <SettingContainer testID='channel_notification_preferences'>
      {isMuted && <MutedBanner channelId={channelId} />}
      <SettingBlock
        headerText={messages.about}
        beside={!isDefault && <ResetToDefault onPress={() => setChanges(defaults)} />}
      >
        <View role='radiogroup' aria-label={formatMessage(messages.about)}>
          {LEVELS.map((level) => (
            <OptionItem
              key={level}
              type='radio'
              label={
                formatMessage(messages[level]) +
                (level === defaults.level ? ` ${formatMessage(messages.isDefault)}` : '')
              }
              selected={level === choice.level}
              action={() => setChanges({...changes, level})}
              testID={`channel_notification_preferences.notification.${level}`}
            />
          ))}
        </View>
      </SettingBlock>
      {offersReplies && choice.level === NotificationLevel.MENTION && (
        <SettingBlock headerText={messages.threads}>
          <OptionItem
            type='toggle'
            label={formatMessage(messages.replies)}
            selected={choice.threadReplies}
            action={(threadReplies) => setChanges({...changes, threadReplies})}
            testID='channel_notification_preferences.notification.thread_replies'
          />
        </SettingBlock>
      )}
    </SettingContainer>
  );
}

function ResetToDefault({onPress}: {onPress: () => void}) {
  const styles = getStyles(useTheme());
  return (
    <TouchFeedback onPress={onPress} style={styles.reset} testID='channel_notification_preferences.reset'>
      <VimbraIcon name='refresh' size={18} color={styles.resetText.color} />
      <FormattedText {...messages.reset} style={styles.resetText} />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  reset: {flexDirection: 'row', alignItems: 'center', gap: 6, marginVertical: -12, paddingVertical: 12},
  resetText: {...typography('Body', 100, 'SemiBold'), color: theme.linkColor},
}));
