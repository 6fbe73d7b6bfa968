import {useIntl} from 'react-intl';

import {Preferences} from '@/constants/preference';
import {useObserved} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePreferenceAsBool} from '@/database/queries/preference';
import {useServer} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {type AttachmentOptions, openAttachmentOptions} from '../attachments/options';
import {QuickActionButton} from './quick_action_button';

type Props = Omit<AttachmentOptions, 'showAttachLogs'> & {disabled?: boolean};

export function AttachmentQuickAction({disabled, ...options}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const {serverUrl, database} = useServer();
  const allowsLogs = useObserved(() => observeConfigBooleanValue(database, 'AllowDownloadLogs', true), [database]);
  const wantsLogs = useObserved(
    () => observePreferenceAsBool(database, Preferences.CATEGORIES.ADVANCED_SETTINGS, Preferences.ATTACH_APP_LOGS),
    [database],
  );
  const open = () => openAttachmentOptions(intl, serverUrl, {...options, showAttachLogs: allowsLogs && wantsLogs});
  return (
    <QuickActionButton
      icon='plus'
      label={intl.formatMessage({id: 'post_draft.attach_files', defaultMessage: 'Attach files'})}
      onPress={open}
      disabled={disabled}
      style={{backgroundColor: changeOpacity(theme.centerChannelColor, 0.08)}}
      testID={options.testID}
    />
  );
}
