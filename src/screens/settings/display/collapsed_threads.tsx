import {defineMessages, useIntl} from 'react-intl';

import {saveCollapsedThreads} from '@/actions/remote/collapsed_threads';
import {OptionItem} from '@/components/option_item';
import {SettingBlock} from '@/components/settings/block';
import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {useServer} from '@/database/server_context';

import {useSavedChoice} from '../use_saved_choice';

const messages = defineMessages({
  label: {id: 'settings_display.crt.label', defaultMessage: 'Collapsed Reply Threads'},
  explanation: {
    id: 'settings_display.crt.desc',
    defaultMessage:
      'When enabled, reply messages are not shown in the channel and you\'ll be notified about threads you\'re following in the "Threads" view.',
  },
});

export function DisplayCRT() {
  const {formatMessage} = useIntl();
  const {serverUrl, database} = useServer();
  const stored = {isOn: useObserved(() => observeIsCRTEnabled(database), [database])};
  const [choice, change] = useSavedChoice(Screens.SETTINGS_DISPLAY_CRT, stored, ({isOn}) =>
    saveCollapsedThreads(serverUrl, Boolean(isOn)),
  );
  if (choice.isOn === undefined) {
    return null;
  }
  return (
    <SettingContainer testID='crt_display_settings'>
      <SettingBlock footerText={messages.explanation}>
        <OptionItem
          type='toggle'
          label={formatMessage(messages.label)}
          selected={choice.isOn}
          action={(isOn) => change({isOn})}
        />
      </SettingBlock>
    </SettingContainer>
  );
}
