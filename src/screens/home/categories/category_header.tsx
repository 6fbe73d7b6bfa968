import {memo} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import Animated, {Easing, useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {toggleCollapseCategory} from '@/actions/local/category';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {CHANNELS_CATEGORY, DMS_CATEGORY, FAVORITES_CATEGORY} from '@/constants/category';
import {HOME_PADDING} from '@/constants/view';
import {useRecord} from '@/database/hooks';
import type {CategoryModel} from '@/database/models/category';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

const NAMES = defineMessages({
  [CHANNELS_CATEGORY]: {id: 'channel_list.channels_category', defaultMessage: 'Channels'},
  [DMS_CATEGORY]: {id: 'channel_list.dms_category', defaultMessage: 'Direct messages'},
  [FAVORITES_CATEGORY]: {id: 'channel_list.favorites_category', defaultMessage: 'Favorites'},
});
const TURN = {duration: 100, easing: Easing.linear};

export const CategoryHeader = memo(function CategoryHeader({category}: {category: CategoryModel}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const styles = getStyles(useTheme());
  const {id, type, displayName, collapsed, muted} = useRecord(category);
  const name = type === 'custom' || !(type in NAMES) ? displayName : intl.formatMessage(NAMES[type]);
  return (
    <TouchFeedback
      litOnHover
      onPress={() => toggleCollapseCategory(serverUrl, id)}
      accessibilityLabel={name}
      aria-expanded={!collapsed}
      style={styles.header}
      testID={`channel_list.category_header.${type}`}
    >
      <View style={[styles.line, muted && styles.muted]}>
        <Chevron key={id} isCollapsed={collapsed} />
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
      </View>
    </TouchFeedback>
  );
});

export function UnreadsHeader() {
  const styles = getStyles(useTheme());
  return (
    <View style={[styles.header, styles.line, HOME_PADDING]}>
      <FormattedText
        id='mobile.channel_list.unreads'
        defaultMessage='Unreads'
        role='heading'
        aria-level={2}
        style={styles.name}
      />
    </View>
  );
}

function Chevron({isCollapsed}: {isCollapsed: boolean}) {
  const styles = getStyles(useTheme());
  const turning = useAnimatedStyle(() => ({transform: [{rotate: withTiming(isCollapsed ? '-90deg' : '0deg', TURN)}]}));
  return (
    <Animated.View style={turning}>
      <VimbraIcon name='chevron-down' size={20} style={styles.chevron} />
    </Animated.View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {
    minHeight: 36,
    marginTop: 8,
    justifyContent: 'center',
    paddingLeft: 16,
    paddingRight: HOME_PADDING.paddingRight,
  },
  line: {flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: 2},
  muted: {opacity: 0.32},
  chevron: {color: changeOpacity(theme.sidebarText, 0.64)},
  name: {
    ...typography('Heading', 75),
    flexShrink: 1,
    color: changeOpacity(theme.sidebarText, 0.64),
    textTransform: 'uppercase',
  },
}));
