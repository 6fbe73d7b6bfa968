import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {FloatingTextChipsInput} from '@/components/floating_text_input/chips_input';
import {OptionItem} from '@/components/option_item';
import {SettingBlock} from '@/components/settings/block';
import {SettingChoices} from '@/components/settings/choices';
import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {unique} from '@/utils/lists';

import {useSavedNotifyProps} from './stored';

const messages = defineMessages({
  triggers: {id: 'notification_settings.mentions.keywords_mention', defaultMessage: 'Keywords that trigger mentions'},
  firstName: {id: 'notification_settings.mentions.sensitiveName', defaultMessage: 'Your case sensitive first name'},
  username: {
    id: 'notification_settings.mentions.sensitiveUsername',
    defaultMessage: 'Your non-case sensitive username',
  },
  channelWide: {id: 'notification_settings.mentions.channelWide', defaultMessage: 'Channel-wide mentions'},
  keywords: {id: 'notification_settings.mentions.keywords', defaultMessage: 'Enter other keywords'},
  keywordsHelp: {
    id: 'notification_settings.mentions.keywordsLabel',
    defaultMessage: 'Keywords are not case-sensitive. Separate keywords with commas.',
  },
  replies: {id: 'notification_settings.mention.reply', defaultMessage: 'Send reply notifications for'},
  any: {
    id: 'notification_settings.threads_start_participate',
    defaultMessage: 'Threads that I start or participate in',
  },
  root: {id: 'notification_settings.threads_start', defaultMessage: 'Threads that I start'},
  never: {id: 'notification_settings.threads_mentions', defaultMessage: 'Mentions in threads'},
});

const REPLY_LEVELS = (['any', 'root', 'never'] as const).map((value) => ({value, label: messages[value]}));

export function NotificationMention() {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({user: observeCurrentUser(database), isCRTEnabled: observeIsCRTEnabled(database)}),
    [database],
  );
  return facts?.user ? <MentionSettings user={facts.user} isCRTEnabled={facts.isCRTEnabled} /> : null;
}

function MentionSettings({user, isCRTEnabled}: {user: UserModel; isCRTEnabled: boolean}) {
  const {formatMessage} = useIntl();
  const [choice, change] = useSavedNotifyProps(Screens.SETTINGS_NOTIFICATION_MENTION, user);
  const keys = distinctKeys(choice.mention_keys?.split(',') ?? []);
  const setKeys = (list: string[]) => change({mention_keys: distinctKeys(list).join(',')});
  const removeKey = (removed: string) => setKeys(keys.filter((key) => key !== removed));

  return (
    <SettingContainer testID='mention_notification_settings'>
      <SettingBlock headerText={messages.triggers}>
        {Boolean(user.firstName) && (
          <OptionItem
            type='toggle'
            label={user.firstName}
            description={formatMessage(messages.firstName)}
            selected={choice.first_name === 'true'}
            action={(isOn) => change({first_name: String(isOn)})}
          />
        )}
        <OptionItem
          type='toggle'
          label={user.username}
          description={formatMessage(messages.username)}
          selected={keys.includes(user.username)}
          action={(isOn) => (isOn ? setKeys([user.username, ...keys]) : removeKey(user.username))}
        />
        <OptionItem
          type='toggle'
          label={'@channel, @all, @here'}
          description={formatMessage(messages.channelWide)}
          selected={choice.channel === 'true'}
          action={(isOn) => change({channel: String(isOn)})}
        />
        <KeywordsInput
          keywords={keys.filter((key) => key !== user.username)}
          onAdd={(added) => setKeys([...keys, ...added])}
          onRemove={removeKey}
        />
      </SettingBlock>
      {!isCRTEnabled && (
        <SettingBlock headerText={messages.replies}>
          <SettingChoices choices={REPLY_LEVELS} chosen={choice.comments} onChoose={(comments) => change({comments})} />
        </SettingBlock>
      )}
    </SettingContainer>
  );
}

type KeywordsProps = {keywords: string[]; onAdd: (keywords: string[]) => void; onRemove: (keyword: string) => void};

/** A comma or the return key ends a keyword. */
function KeywordsInput({keywords, onAdd, onRemove}: KeywordsProps) {
  const {formatMessage} = useIntl();
  const [typed, setTyped] = useState('');

  function add(text: string) {
    setTyped('');
    onAdd(text.replace(/\s/g, '').split(','));
  }

  return (
    <View style={styles.keywords}>
      <FloatingTextChipsInput
        label={formatMessage(messages.keywords)}
        helpText={formatMessage(messages.keywordsHelp)}
        chips={keywords}
        onChipRemove={onRemove}
        value={typed}
        onChangeText={(text) => (text.includes(',') ? add(text) : setTyped(text))}
        onSubmit={() => add(typed)}
        testID='mention_notification_settings.keywords.input'
      />
    </View>
  );
}

function distinctKeys(keys: string[]): string[] {
  return unique(keys).filter(Boolean);
}

const styles = StyleSheet.create({keywords: {marginTop: 20}});
