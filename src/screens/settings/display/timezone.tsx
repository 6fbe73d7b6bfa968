import {defineMessages, useIntl} from 'react-intl';

import {updateMe} from '@/actions/remote/current_user';
import {OptionItem} from '@/components/option_item';
import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {SettingsStore} from '@/managers/navigation/callbacks';
import {navigateToSettingsScreen} from '@/managers/navigation/navigate';
import {deviceTimeZone} from '@/platform/locale';
import {select} from '@/utils/select';
import {getTimezoneRegion, getUserTimezoneProps} from '@/utils/timezone';

import {useSavedChoice} from '../use_saved_choice';

const messages = defineMessages({
  automatic: {id: 'settings_display.timezone.automatically', defaultMessage: 'Set automatically'},
  off: {id: 'settings_display.timezone.off', defaultMessage: 'Off'},
  manual: {id: 'settings_display.timezone.manual', defaultMessage: 'Change timezone'},
});

export function DisplayTimezone() {
  const {database} = useServer();
  const stored = useObserved(() => select(observeCurrentUser(database), getUserTimezoneProps), [database]);
  return stored ? <TimezoneForm stored={stored} /> : null;
}

function TimezoneForm({stored}: {stored: ReturnType<typeof getUserTimezoneProps>}) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const [choice, change] = useSavedChoice(Screens.SETTINGS_DISPLAY_TIMEZONE, stored, (_, timezone) =>
    updateMe(serverUrl, {timezone: {...timezone, useAutomaticTimezone: String(timezone.useAutomaticTimezone)}}),
  );
  const openList = () => {
    SettingsStore.setUpdateAutomaticTimezoneCallback((manualTimezone) =>
      change({useAutomaticTimezone: false, automaticTimezone: '', manualTimezone}),
    );
    navigateToSettingsScreen(Screens.SETTINGS_DISPLAY_TIMEZONE_SELECT, {currentTimezone: choice.manualTimezone});
  };

  const switchAutomatic = (useAutomaticTimezone: boolean) => {
    const automaticTimezone = deviceTimeZone();
    // The manual zone begins as the one in which the user is.
    change({useAutomaticTimezone, automaticTimezone, manualTimezone: choice.manualTimezone || automaticTimezone});
  };

  const isAutomatic = choice.useAutomaticTimezone;
  return (
    <SettingContainer testID='timezone_display_settings'>
      <OptionItem
        type='toggle'
        label={formatMessage(messages.automatic)}
        description={isAutomatic ? getTimezoneRegion(choice.automaticTimezone) : formatMessage(messages.off)}
        selected={isAutomatic}
        action={switchAutomatic}
      />
      {!isAutomatic && (
        <OptionItem
          type='arrow'
          label={formatMessage(messages.manual)}
          info={getTimezoneRegion(choice.manualTimezone)}
          action={openList}
        />
      )}
    </SettingContainer>
  );
}
