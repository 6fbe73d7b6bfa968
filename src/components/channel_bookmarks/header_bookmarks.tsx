import {View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';

import {ChannelBookmarks} from './bookmarks';

/** The header takes no room of its own, so the bar is moved down to stand under it. */
export function ChannelHeaderBookmarks({channelId}: {channelId: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={[styles.bar, {top: useDefaultHeaderHeight()}]}>
      <ChannelBookmarks channelId={channelId} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {
    zIndex: 1,
    paddingHorizontal: 16,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
}));
