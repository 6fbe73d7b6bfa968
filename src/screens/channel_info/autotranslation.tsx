import {defineMessages, useIntl} from 'react-intl';

import {myAutotranslations, setMyChannelAutotranslation} from '@/actions/remote/my_channel_settings';
import {OptionItem} from '@/components/option_item';
import {useSettingSwitch} from '@/components/settings/use_setting_switch';
import {useObservedAll} from '@/database/hooks';
import {observeIsChannelAutotranslated} from '@/database/queries/channel';
import {observeIsUserLanguageSupportedByAutotranslation} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {languageName} from '@/platform/locale';

const messages = defineMessages({
  label: {id: 'channel_info.my_autotranslation', defaultMessage: 'Auto-translation'},
  off: {id: 'channel_info.my_autotranslation_disabled', defaultMessage: 'Off'},
  unsupported: {
    id: 'channel_info.my_autotranslation_language_not_supported',
    defaultMessage: 'Your language is not supported',
  },
  failed: {
    id: 'channel_info.my_autotranslation_failed',
    defaultMessage: 'An error occurred trying to enable automatic translation for yourself in channel {displayName}',
  },
  title: {id: 'channel_info.turn_off_auto_translation.title', defaultMessage: 'Turn off auto-translation'},
  warning: {
    id: 'channel_info.turn_off_auto_translation.description',
    defaultMessage:
      'Messages in this channel will revert to their original language. This will only affect how you see this channel. Other members won’t be affected.',
  },
  cancel: {id: 'channel_info.turn_off_auto_translation.button.cancel', defaultMessage: 'cancel'},
  yes: {id: 'channel_info.turn_off_auto_translation.button.yes', defaultMessage: 'Yes, turn off'},
});

/** Whether the current user reads a translated channel in their own language. */
export function MyAutotranslation({channelId, displayName}: {channelId: string; displayName: string}) {
  const intl = useIntl();
  const {locale} = intl;
  const {serverUrl, database} = useServer();
  const facts = useObservedAll(
    () => ({
      isOn: observeIsChannelAutotranslated(database, channelId),
      isLanguageSupported: observeIsUserLanguageSupportedByAutotranslation(database),
    }),
    [database, channelId],
  );
  const {selected, action} = useSettingSwitch({
    selected: myAutotranslations.useLatest(serverUrl, channelId, facts?.isOn ?? false),
    send: (isOn) => setMyChannelAutotranslation(serverUrl, channelId, isOn),
    fallback: messages.failed,
    displayName,
  });
  if (!facts) {
    return null;
  }

  const row = {
    icon: 'translate',
    label: intl.formatMessage(messages.label),
    testID: 'channel_info.options.my_autotranslation.option',
  } as const;
  if (!facts.isLanguageSupported) {
    return <OptionItem {...row} disabled description={intl.formatMessage(messages.unsupported)} />;
  }
  const onText = intl.formatMessage(
    {id: 'channel_info.my_autotranslation_enabled', defaultMessage: 'On ({language})'},
    {language: languageName(locale, locale) ?? locale},
  );
  async function askToTurnOff() {
    if (
      await askYesOrNo(intl, {
        title: messages.title,
        question: messages.warning,
        no: messages.cancel,
        yes: messages.yes,
      })
    ) {
      await action(false);
    }
  }
  return (
    <OptionItem
      {...row}
      type='toggle'
      selected={selected}
      description={selected ? onText : intl.formatMessage(messages.off)}
      action={(isOn) => (isOn ? action(true) : askToTurnOff())}
    />
  );
}
