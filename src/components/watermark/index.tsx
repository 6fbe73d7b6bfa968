import {StyleSheet, Text, useWindowDimensions, View} from 'react-native';

import {useNow} from '@/components/dates/use_now';
import {withServerDatabase} from '@/components/providers/with_server_database';
import {useObserved} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {typography} from '@/theme/typography';

const MARGIN = 80;
const ROW_DISTANCE = 130;
const CHARACTER_WIDTH = 9;
const TEXT_GAP = 50;

/** Where the active server asks for it, names the user all over the window, so that a photo of it can be traced. */
export const Watermark = withServerDatabase(function Watermark() {
  const {serverUrl, database} = useServer();
  const enabled = useObserved(() => observeConfigBooleanValue(database, 'ExperimentalEnableWatermark'), [database]);
  const currentUser = useObserved(() => observeCurrentUser(database), [database]);
  return enabled ? <WatermarkScreen username={currentUser?.username ?? ''} serverUrl={serverUrl} /> : null;
});

function WatermarkScreen({username, serverUrl}: {username: string; serverUrl: string}) {
  const {width, height} = useWindowDimensions();
  const text = useNow((now) => {
    const time = new Date(now).toLocaleTimeString('en-US', {hour: 'numeric', minute: 'numeric'});
    return [username, serverUrl, new Date(now).toLocaleDateString('en-US'), time].join('  ');
  });

  // The square's side is the window's diagonal, so that it covers the corners at any angle.
  const side = Math.ceil(Math.hypot(width, height)) + MARGIN;
  const textWidth = text.length * CHARACTER_WIDTH + TEXT_GAP;
  const texts = Array.from({length: Math.ceil(side / textWidth) + 3}, (_, index) => (
    <Text key={index} numberOfLines={1} style={styles.text}>
      {text}
    </Text>
  ));
  const rows = Array.from({length: Math.ceil(side / ROW_DISTANCE) + 2}, (_, index) => (
    <View key={index} style={[styles.row, {top: index * ROW_DISTANCE, left: index % 2 ? -textWidth / 2 : 0}]}>
      {texts}
    </View>
  ));
  return (
    <View aria-hidden style={styles.window} testID='watermark'>
      <View style={[styles.grid, {width: side, height: side, left: (width - side) / 2, top: (height - side) / 2}]}>
        {rows}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: {position: 'absolute', inset: 0, overflow: 'hidden', pointerEvents: 'none'},
  grid: {position: 'absolute', transform: [{rotate: '-45deg'}]},
  row: {position: 'absolute', flexDirection: 'row'},
  text: {
    ...typography('Body', 75, 'Regular'),
    color: 'rgba(128, 128, 128, 0.45)',
    marginRight: TEXT_GAP,
    flexShrink: 0,
  },
});
