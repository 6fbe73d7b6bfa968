import {defineMessages} from 'react-intl';

import {saveOwnPreference} from '@/actions/remote/preference';
import {SettingChoices} from '@/components/settings/choices';
import {SettingContainer} from '@/components/settings/container';
import {Preferences} from '@/constants/preference';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeIsMilitaryTime} from '@/database/queries/preference';
import {useServer} from '@/database/server_context';

import {useSavedChoice} from '../use_saved_choice';

const messages = defineMessages({
  standard: {id: 'settings_display.clock.standard', defaultMessage: '12-hour clock'},
  standardExample: {id: 'settings_display.clock.normal.desc', defaultMessage: 'Example: 4:00 PM'},
  military: {id: 'settings_display.clock.mz', defaultMessage: '24-hour clock'},
  militaryExample: {id: 'settings_display.clock.mz.desc', defaultMessage: 'Example: 16:00'},
});

const CLOCKS = [
  {value: false, label: messages.standard, description: messages.standardExample},
  {value: true, label: messages.military, description: messages.militaryExample},
];

export function DisplayClock() {
  const {serverUrl, database} = useServer();
  const stored = {isMilitary: useObserved(() => observeIsMilitaryTime(database), [database])};
  const [choice, change] = useSavedChoice(Screens.SETTINGS_DISPLAY_CLOCK, stored, ({isMilitary}) =>
    saveOwnPreference(serverUrl, {
      category: Preferences.CATEGORIES.DISPLAY_SETTINGS,
      name: Preferences.USE_MILITARY_TIME,
      value: String(isMilitary),
    }),
  );
  return (
    <SettingContainer testID='clock_display_settings'>
      <SettingChoices choices={CLOCKS} chosen={choice.isMilitary} onChoose={(isMilitary) => change({isMilitary})} />
    </SettingContainer>
  );
}
