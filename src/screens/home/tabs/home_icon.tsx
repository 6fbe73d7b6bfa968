import {StyleSheet, View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {badgeProps, useServerBadges} from '@/components/push_badge/use_server_badges';
import {usePageCount} from '@/platform/router';

import {TabGlyph, type TabIconProps} from '../tabs/icons';

/** While another tab is shown, a badge counts what is unread on all servers. A browser page's title always does. */
export function Home({isFocused}: TabIconProps) {
  const badges = useServerBadges();
  const {value, visible} = badgeProps(badges);
  usePageCount(badges.mentions);
  return (
    <View>
      <TabGlyph name='home-variant-outline' isFocused={isFocused} />
      <Badge
        type='Small'
        value={value}
        visible={visible && !isFocused}
        isOnCenterBg
        style={badges.mentions > 0 ? styles.count : styles.dot}
        testID='tab_bar.home.badge'
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // These badges stand beside the icon, because they may cover little more than a corner of it.
  count: {left: 20, top: -6},
  dot: {left: 20, top: 2},
});
