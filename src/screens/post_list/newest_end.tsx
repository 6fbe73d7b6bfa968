import {View} from 'react-native';
import {distinctUntilChanged, map, of, switchMap, timer} from 'rxjs';

import {STATUS_INDICATOR_HEIGHT} from '@/components/composer/input/status_indicator';
import {FormattedText} from '@/components/formatted_text';
import {RefreshButton} from '@/components/refresh_button';
import {SECOND} from '@/constants/durations';
import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {WebsocketManager} from '@/managers/websocket/manager';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/** A socket that is back within this time is not worth a word. */
const PATIENCE_MS = 3 * SECOND;

/** The strip under the newest message. It says when no more can arrive, and is the room for who is typing. */
export function NewestEnd(refresh: {onRefresh: () => void; refreshing: boolean}) {
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const isCutOff = useObserved(() => observeIsCutOff(serverUrl), [serverUrl]);
  return (
    <View style={styles.strip}>
      <View style={styles.notice} aria-live='polite'>
        {isCutOff && (
          <FormattedText
            id='connection_banner.not_connected'
            defaultMessage='Unable to connect to network'
            numberOfLines={1}
            style={styles.text}
            testID='post_list.not_connected'
          />
        )}
      </View>
      <RefreshButton {...refresh} />
    </View>
  );
}

function observeIsCutOff(serverUrl: string) {
  return WebsocketManager.observeWebsocketState(serverUrl).pipe(
    map((state) => state === 'connected'),
    distinctUntilChanged(),
    switchMap((isConnected) => (isConnected ? of(false) : timer(PATIENCE_MS).pipe(map(() => true)))),
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  strip: {minHeight: STATUS_INDICATOR_HEIGHT, flexDirection: 'row', alignItems: 'center'},
  notice: {flex: 1, paddingLeft: 13},
  text: {...typography('Body', 75), color: theme.errorTextColor},
}));
