import {StyleSheet, View} from 'react-native';

import {RefreshButton} from '@/components/button/refresh_button';
import {STATUS_INDICATOR_HEIGHT} from '@/components/composer/input/status_indicator';

/** The strip under the newest message. It keeps room for the line that says who is typing. */
export function NewestEnd(refresh: {onRefresh: () => void; refreshing: boolean}) {
  return (
    <View style={styles.strip}>
      <RefreshButton {...refresh} isHiddenAtRest />
    </View>
  );
}

const styles = StyleSheet.create({
  strip: {minHeight: STATUS_INDICATOR_HEIGHT, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end'},
});
