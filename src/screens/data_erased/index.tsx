import {type ReactNode, useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import {SafeAreaView, useSafeAreaInsets} from 'react-native-safe-area-context';

import {Button} from '@/components/button';
import {FormattedText} from '@/components/formatted_text';
import {AlertSvgComponent} from '@/components/illustrations/alert';
import {Servers} from '@/components/servers';
import {ALERT} from '@/constants/live_region';
import type {Screens} from '@/constants/screens';
import {restoreServerAfterDatabaseWipe} from '@/managers/database_recovery';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {appState} from '@/platform/app_state';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useListener} from '@/utils/hooks/use_listener';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

/** Stands in for a server whose data was erased after too long a time offline. */
export function DataErased({serverUrl, displayName}: PropsOf<typeof Screens.DATA_ERASED>) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {top} = useSafeAreaInsets();
  const {state, reconnect} = useReconnect(serverUrl);
  const bold = (name: ReactNode[]) => <Text style={styles.serverName}>{name}</Text>;

  return (
    <SafeAreaView style={styles.screen} testID='data_erased.screen'>
      <Servers
        iconStyle={{top: top + 10}}
        iconColor={changeOpacity(theme.centerChannelColor, 0.8)}
        badgeBorderColor={theme.centerChannelBg}
      />
      <View style={styles.column}>
        <View style={styles.backdrop}>
          <AlertSvgComponent />
        </View>
        <FormattedText
          id='mobile.ephemeralMode.dataErased.title'
          defaultMessage='Cached data cleared'
          role='heading'
          style={styles.title}
        />
        <FormattedText
          id='mobile.ephemeralMode.dataErased.body'
          defaultMessage="Your organization's security policy cleared cached data for the server <b>{displayName}</b> after an extended time offline. Reconnect to restore your data."
          values={{displayName, b: bold}}
          style={styles.body}
        />
        <Button
          size='lg'
          text={intl.formatMessage({id: 'mobile.ephemeralMode.dataErased.action', defaultMessage: 'Reconnect'})}
          onPress={reconnect}
          showLoader={state === 'attempting'}
          disabled={state === 'attempting'}
        />
        {state === 'failed' && (
          <FormattedText
            id='mobile.ephemeralMode.dataErased.error'
            defaultMessage="Couldn't reach the server. Check your connection and try again."
            {...ALERT}
            style={styles.error}
          />
        )}
      </View>
    </SafeAreaView>
  );
}

/** There is no state for a success, because the screen then closes. */
function useReconnect(serverUrl: string) {
  const [state, setState] = useState<'idle' | 'attempting' | 'failed'>('idle');

  useListener(appState.onChange, (next) => next === 'active' && state === 'failed' && setState('idle'));

  const reconnect = usePreventDoubleTap(async () => {
    setState('attempting');
    if ('error' in (await restoreServerAfterDatabaseWipe(serverUrl))) {
      setState('failed');
    }
  });
  return {state, reconnect};
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: theme.centerChannelBg},
  column: {width: '100%', maxWidth: 600, gap: 16, paddingHorizontal: 24},
  backdrop: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: 120,
    height: 120,
    borderRadius: 60,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  title: {...typography('Heading', 700), color: theme.centerChannelColor, textAlign: 'center'},
  body: {
    ...typography('Body', 200),
    color: changeOpacity(theme.centerChannelColor, 0.8),
    textAlign: 'center',
    marginBottom: 8,
  },
  serverName: typography('Body', 200, 'SemiBold'),
  error: {...typography('Body', 100), color: theme.errorTextColor, textAlign: 'center'},
}));
