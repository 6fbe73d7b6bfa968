import {defineMessages, useIntl} from 'react-intl';

import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeCRTUserPreferenceDisplay, observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeAllowedThemesKeys, observeConfigBooleanValue} from '@/database/queries/config';
import {observeIsMilitaryTime} from '@/database/queries/preference';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {select} from '@/utils/select';
import {getUserTimezoneProps} from '@/utils/timezone';

import {SettingItem} from '../setting_item';
import {useBeingSaved} from '../use_saved_choice';

const messages = defineMessages({
  theme: {id: 'mobile.display_settings.theme', defaultMessage: 'Theme'},
  clock: {id: 'mobile.display_settings.clockDisplay', defaultMessage: 'Clock Display'},
  military: {id: 'display_settings.clock.military', defaultMessage: '24-hour'},
  standard: {id: 'display_settings.clock.standard', defaultMessage: '12-hour'},
  timezone: {id: 'mobile.display_settings.timezone', defaultMessage: 'Timezone'},
  auto: {id: 'display_settings.tz.auto', defaultMessage: 'Auto'},
  manual: {id: 'display_settings.tz.manual', defaultMessage: 'Manual'},
  crt: {id: 'mobile.display_settings.crt', defaultMessage: 'Collapsed Reply Threads'},
  on: {id: 'display_settings.crt.on', defaultMessage: 'On'},
  off: {id: 'display_settings.crt.off', defaultMessage: 'Off'},
});

export function Display() {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      allowsThemes: observeConfigBooleanValue(database, 'EnableThemeSelection'),
      themeKeys: observeAllowedThemesKeys(database),
      isMilitaryTime: observeIsMilitaryTime(database),
      timezone: select(observeCurrentUser(database), getUserTimezoneProps),
      isCRTEnabled: observeIsCRTEnabled(database),
      isCRTSwitchEnabled: observeCRTUserPreferenceDisplay(database),
    }),
    [database],
  );
  const clock = useBeingSaved(Screens.SETTINGS_DISPLAY_CLOCK, {isMilitary: facts?.isMilitaryTime});
  const zone = useBeingSaved(Screens.SETTINGS_DISPLAY_TIMEZONE, {...facts?.timezone});
  const threads = useBeingSaved(Screens.SETTINGS_DISPLAY_CRT, {isOn: facts?.isCRTEnabled});
  if (!facts) {
    return null;
  }
  return (
    <SettingContainer testID='display_settings'>
      {facts.allowsThemes && facts.themeKeys.length > 1 && (
        <SettingItem
          screen={Screens.SETTINGS_DISPLAY_THEME}
          icon='palette-outline'
          label={formatMessage(messages.theme)}
          info={theme.type}
        />
      )}
      <SettingItem
        screen={Screens.SETTINGS_DISPLAY_CLOCK}
        icon='clock-outline'
        label={formatMessage(messages.clock)}
        info={formatMessage(clock.isMilitary ? messages.military : messages.standard)}
      />
      <SettingItem
        screen={Screens.SETTINGS_DISPLAY_TIMEZONE}
        icon='globe'
        label={formatMessage(messages.timezone)}
        info={formatMessage(zone.useAutomaticTimezone ? messages.auto : messages.manual)}
      />
      {facts.isCRTSwitchEnabled && (
        <SettingItem
          screen={Screens.SETTINGS_DISPLAY_CRT}
          icon='message-text-outline'
          label={formatMessage(messages.crt)}
          info={formatMessage(threads.isOn ? messages.on : messages.off)}
        />
      )}
    </SettingContainer>
  );
}
