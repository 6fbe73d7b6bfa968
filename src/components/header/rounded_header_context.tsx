import {View} from 'react-native';

import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

/** The rounded upper edge of the content under a header. It lies over its parent and takes no room. */
export function RoundedHeaderContext() {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.strip}>
      <View style={styles.content} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  strip: {position: 'absolute', width: '100%', height: 40, pointerEvents: 'none', backgroundColor: theme.sidebarBg},
  content: {flex: 1, borderTopLeftRadius: 12, borderTopRightRadius: 12, backgroundColor: theme.centerChannelBg},
}));
