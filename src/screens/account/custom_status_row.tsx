import {useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {changeCustomStatus, ownCustomStatus} from '@/actions/remote/custom_status';
import {ClearButton} from '@/components/button/clear_button';
import {CustomStatusExpiry} from '@/components/dates/custom_status_expiry';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {useActiveCustomStatus} from '@/components/user/use_active_custom_status';
import {SET_CUSTOM_STATUS_FAILURE} from '@/constants/custom_status';
import {ALERT} from '@/constants/live_region';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeIsCustomStatusExpirySupported} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {statusMessages} from './custom_status/messages';
import {StatusIcon} from './custom_status/status_icon';
import {openEditor} from './editor';

export function CustomStatusRow({user}: {user: UserModel}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const isExpirySupported = useObserved(() => observeIsCustomStatusExpirySupported(database), [database]);
  const status = ownCustomStatus.useLatest(serverUrl, '', useActiveCustomStatus(user));
  const [showRetryMessage, setShowRetryMessage] = useState(false);
  useAppEvent(SET_CUSTOM_STATUS_FAILURE, () => setShowRetryMessage(true));

  const open = () => {
    openEditor(Screens.CUSTOM_STATUS);
    setShowRetryMessage(false);
  };

  const [clear] = useOneAtATime(async () => {
    setShowRetryMessage(false);
    setShowRetryMessage('error' in (await changeCustomStatus(serverUrl, user)));
  });

  return (
    <View style={styles.row}>
      <TouchFeedback litOnHover isFlush onPress={open} style={styles.opener} testID='account.custom_status.option'>
        <StatusIcon emoji={status?.emoji} />
        <View style={styles.texts}>
          <Text style={styles.text}>{status?.text || intl.formatMessage(statusMessages.title)}</Text>
          {isExpirySupported && status?.duration && status.expires_at ? (
            <CustomStatusExpiry time={status.expires_at} withinBrackets showPrefix style={styles.expiry} />
          ) : null}
          {showRetryMessage && (
            <FormattedText
              id='custom_status.failure_message'
              defaultMessage='Failed to update status. Try again'
              {...ALERT}
              style={styles.failure}
            />
          )}
        </View>
      </TouchFeedback>
      {status && (
        <ClearButton
          handlePress={clear}
          accessibilityLabel={intl.formatMessage(statusMessages.clear)}
          testID='account.custom_status.clear.button'
        />
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center'},
  opener: {flex: 1, flexDirection: 'row', gap: 16, paddingVertical: 12},
  texts: {flex: 1, alignItems: 'flex-start'},
  text: {...typography('Body', 200), color: theme.centerChannelColor},
  expiry: {...typography('Body', 100), color: dimmedColor(theme)},
  failure: {...typography('Body', 75), color: theme.errorTextColor},
}));
