import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {showsWaiting} from '@/managers/choice';
import {useAnnouncement} from '@/platform/announcer';
import {useTheme} from '@/theme/provider';

import {Loading} from './loading';

/** Lies over every page, and shows while a server is asked for what the user wants to open. Presses go through it. */
export function WaitingSign() {
  const theme = useTheme();
  const {formatMessage} = useIntl();
  const isShown = showsWaiting.useValue();
  useAnnouncement(isShown && formatMessage({id: 'loading.label', defaultMessage: 'Loading'}));
  return isShown ? (
    <View style={styles.page} testID='waiting_sign'>
      <Loading size='large' containerStyle={[styles.card, {backgroundColor: theme.centerChannelBg}]} />
    </View>
  ) : null;
}

const styles = StyleSheet.create({
  page: {position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none'},
  card: {padding: 12, borderRadius: 12, boxShadow: '0 4px 16px rgba(0,0,0,0.24)'},
});
