import {Text, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {text: string; isGoodNews?: boolean; testID: string};

/** Takes the place of the line under a header's title. It is as high as that line, so nothing moves. */
export function HeaderNotice({text, isGoodNews, testID}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const color = isGoodNews ? theme.onlineIndicator : theme.awayIndicator;
  return (
    <View style={[styles.notice, {backgroundColor: changeOpacity(color, 0.2)}]} testID={testID}>
      <VimbraIcon name={isGoodNews ? 'check' : 'information-outline'} size={14} color={color} />
      <Text numberOfLines={1} style={styles.text}>
        {text}
      </Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  notice: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignSelf: 'flex-start',
    alignItems: 'center',
    gap: 4,
    paddingLeft: 4,
    paddingRight: 6,
    borderRadius: 4,
  },
  text: {...typography('Body', 75, 'SemiBold'), flexShrink: 1, color: theme.sidebarHeaderTextColor},
}));
