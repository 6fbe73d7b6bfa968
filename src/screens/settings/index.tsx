import {defineMessages, useIntl} from 'react-intl';

import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObserved, useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue, observeConfigValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {handleGotoLocation} from '@/managers/navigation/goto_location';
import {navigateToSettingsScreen} from '@/managers/navigation/navigate';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {select} from '@/utils/select';
import {isValidUrl} from '@/utils/url/parse';

import {SettingItem} from './setting_item';

const messages = defineMessages({
  notifications: {id: 'general_settings.notifications', defaultMessage: 'Notifications'},
  display: {id: 'general_settings.display', defaultMessage: 'Display'},
  advanced: {id: 'general_settings.advanced_settings', defaultMessage: 'Advanced Settings'},
  help: {id: 'general_settings.help', defaultMessage: 'Help'},
  report: {id: 'report_problem.title', defaultMessage: 'Report a problem'},
  downloadLogs: {id: 'report_problem.download_logs.title', defaultMessage: 'Download app logs'},
});

export function Settings() {
  const {formatMessage} = useIntl();
  const {database, displayName} = useServer();
  const siteName = useObserved(() => observeConfigValue(database, 'SiteName'), [database]);

  const about = formatMessage(
    {id: 'settings.about', defaultMessage: 'About {appTitle}'},
    {appTitle: siteName || displayName},
  );
  return (
    <SettingContainer testID='settings'>
      <SettingItem
        screen={Screens.SETTINGS_NOTIFICATION}
        icon='bell-outline'
        label={formatMessage(messages.notifications)}
        testID='settings.notifications.option'
      />
      <SettingItem
        screen={Screens.SETTINGS_DISPLAY}
        icon='layers-outline'
        label={formatMessage(messages.display)}
        testID='settings.display.option'
      />
      <SettingItem
        screen={Screens.SETTINGS_ADVANCED}
        icon='tune'
        label={formatMessage(messages.advanced)}
        testID='settings.advanced_settings.option'
      />
      <SettingItem
        open={() => navigateToSettingsScreen(Screens.ABOUT, {headerTitle: about})}
        icon='information-outline'
        label={about}
        testID='settings.about.option'
      />
      <MenuDivider />
      <HelpItem />
      <ReportItem />
    </SettingContainer>
  );
}

function HelpItem() {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const link = useObserved(() => observeConfigValue(database, 'HelpLink'), [database]) ?? '';
  const open = usePreventDoubleTap(() => handleGotoLocation(serverUrl, intl, link));
  if (!isValidUrl(link)) {
    return null;
  }
  return (
    <OptionItem type='link' label={intl.formatMessage(messages.help)} action={open} testID='settings.help.option' />
  );
}

/** When the server offers no reports, the same page still offers the logs. */
function ReportItem() {
  const {formatMessage} = useIntl();
  const {database} = useServer();
  const config = useObservedAll(
    () => ({
      isHidden: select(observeConfigValue(database, 'ReportAProblemType'), (type) => type === 'hidden'),
      allowsLogs: observeConfigBooleanValue(database, 'AllowDownloadLogs', true),
    }),
    [database],
  );
  if (!config || (config.isHidden && !config.allowsLogs)) {
    return null;
  }
  const title = formatMessage(config.isHidden ? messages.downloadLogs : messages.report);
  return (
    <SettingItem
      open={() => navigateToSettingsScreen(Screens.REPORT_PROBLEM, {title})}
      label={title}
      isLink
      testID={config.isHidden ? 'settings.download_logs.option' : 'settings.report_problem.option'}
    />
  );
}
