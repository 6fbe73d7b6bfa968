import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

/** How long the lines of each message are, in points. */
const MESSAGES = [[420], [560, 310], [240], [500, 540, 180], [360], [600, 120], [280]];

/** A placeholder for the first messages of a channel while they load. */
export function MessagesToCome() {
  const styles = getStyles(useTheme());
  const {formatMessage} = useIntl();
  return (
    <View role='progressbar' aria-label={formatMessage({id: 'loading.label', defaultMessage: 'Loading'})}>
      {MESSAGES.map((lines, index) => (
        <View key={index} style={styles.message}>
          <View style={styles.face} />
          <View style={styles.lines}>
            {[120, ...lines].map((width, line) => (
              <View key={line} style={[styles.line, {width}]} />
            ))}
          </View>
        </View>
      ))}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  const backgroundColor = changeOpacity(theme.centerChannelColor, 0.08);
  return {
    message: {flexDirection: 'row', gap: 10, paddingHorizontal: 16, paddingVertical: 10},
    face: {width: 32, height: 32, borderRadius: 16, backgroundColor},
    lines: {flex: 1, gap: 10, paddingTop: 4},
    line: {height: 10, maxWidth: '90%', borderRadius: 5, backgroundColor},
  };
});
