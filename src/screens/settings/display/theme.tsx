import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {saveTheme} from '@/actions/remote/preference';
import {OptionItem} from '@/components/option_item';
import {SettingContainer} from '@/components/settings/container';
import type {Theme} from '@/constants/themes';
import {useObserved} from '@/database/hooks';
import {observeAllowedThemesKeys} from '@/database/queries/config';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useHeldValue} from '@/utils/hooks/use_held_value';

import {ThemeTiles} from './theme_tiles';

export function DisplayTheme() {
  const {formatMessage} = useIntl();
  const {serverUrl, database} = useServer();
  const allowedKeys = useObserved(() => observeAllowedThemesKeys(database), [database]);
  const teamId = useObserved(() => observeCurrentTeamId(database), [database]) ?? '';
  const theme = useTheme();

  const isCustom = theme.type?.toLowerCase() === 'custom';
  // Once another theme is picked, the custom one is no longer stored. The page keeps it, so that the user can go back
  // to it.
  const customTheme = useHeldValue(isCustom ? theme : undefined, !isCustom);

  const pick = (picked: Theme) =>
    startDetached(tellingFailure(saveTheme(serverUrl, teamId, JSON.stringify(picked))), 'Saving the theme');
  return (
    <SettingContainer testID='theme_display_settings'>
      <View role='radiogroup'>
        <ThemeTiles allowedKeys={allowedKeys ?? []} onPick={pick} />
        {customTheme && (
          <OptionItem
            type='radio'
            isRadioCheckmark
            label={formatMessage({id: 'settings_display.custom_theme', defaultMessage: 'Custom Theme'})}
            selected={isCustom}
            action={() => pick(customTheme)}
          />
        )}
      </View>
    </SettingContainer>
  );
}
