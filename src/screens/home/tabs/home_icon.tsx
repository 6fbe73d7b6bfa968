import {View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {badgeProps, useServerBadges} from '@/components/push_badge/use_server_badges';
import {useTheme} from '@/theme/provider';

import {TabGlyph, type TabIconProps} from '../tabs/icons';

/** The Home tab's icon. While another tab is shown, it tells what waits on all servers. */
export function Home({isFocused}: TabIconProps) {
  const theme = useTheme();
  const badges = useServerBadges();
  const {value, visible} = badgeProps(badges);
  return (
    <View>
      <TabGlyph name='home-variant-outline' isFocused={isFocused} />
      <Badge
        type='Small'
        value={value}
        visible={visible && !isFocused}
        backgroundColor={theme.buttonBg}
        color={theme.buttonColor}
        style={placeFor(badges.mentions)}
        testID='tab_bar.home.badge'
      />
    </View>
  );
}

function placeFor(mentions: number) {
  if (mentions === 0) {
    return {left: 19, top: 4};
  }
  if (mentions > 99) {
    return {left: 10};
  }
  return {left: mentions > 9 ? 13 : 12};
}
