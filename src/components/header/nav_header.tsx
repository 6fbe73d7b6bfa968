import {Text} from 'react-native';
import Animated, {clamp, useAnimatedStyle} from 'react-native-reanimated';

import {SearchBar, type SearchBarProps} from '@/components/search/search_bar';
import {Events} from '@/constants/events';
import {SEARCH_INPUT_HEIGHT, SEARCH_INPUT_MARGIN} from '@/constants/view';
import {events} from '@/platform/events';
import {keyboard} from '@/platform/keyboard';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {MAX_OVERSCROLL} from '@/utils/hooks/use_collapsible_header';
import {useHeaderHeight} from '@/utils/hooks/use_header_height';
import {useListener} from '@/utils/hooks/use_listener';

import {Header, type HeaderProps} from './header';
import {PageTitle} from './page_title';

type Props = Omit<HeaderProps, 'hasSearch' | 'heightOffset'> & {
  /** Adds a search field with these props, its `ref` among them. */
  search?: SearchBarProps;
  /** Holds the header shut at this height, whatever `scrollValue` says. */
  lockValue?: number;
};

/** Lies over the top of a screen: the header's row, and under it a large title and a search field that scroll away. */
export function NavHeader({search, lockValue = 0, ...row}: Props) {
  const {isLargeTitle, scrollValue} = row;
  const styles = getStyles(useTheme());
  const {defaultHeight, largeHeight, headerOffset} = useHeaderHeight();
  const heightOffset = lockValue || headerOffset;

  const height = useAnimatedStyle(() => {
    const wanted = lockValue || (isLargeTitle ? largeHeight : defaultHeight) - (scrollValue?.get() ?? 0);
    return {height: clamp(wanted, defaultHeight, largeHeight + MAX_OVERSCROLL)};
  });
  const titleShift = useAnimatedStyle(() => ({
    transform: [{translateY: lockValue ? -lockValue : Math.min(-(scrollValue?.get() ?? 0), headerOffset)}],
  }));

  return (
    <Animated.View style={[styles.header, height]}>
      <Header {...row} hasSearch={Boolean(search)} heightOffset={heightOffset} />
      {isLargeTitle && (
        <Animated.View style={[styles.largeTitles, {height: heightOffset}, titleShift]}>
          <PageTitle size={800} numberOfLines={1} style={styles.title} testID='navigation.large_header.title'>
            {row.title}
          </PageTitle>
          {!search && Boolean(row.subtitle) && (
            <Text numberOfLines={2} style={styles.subtitle} testID='navigation.large_header.subtitle'>
              {row.subtitle}
            </Text>
          )}
        </Animated.View>
      )}
      {search && <NavSearch {...search} />}
    </Animated.View>
  );
}

/** The search field stays at the header's lower edge, and so moves up into its row when the header shrinks. */
function NavSearch(search: SearchBarProps) {
  const theme = useTheme();
  useListener(keyboard.onShow, () => events.emit(Events.TAB_BAR_VISIBLE, false));
  useListener(keyboard.onHide, () => events.emit(Events.TAB_BAR_VISIBLE, true));
  return (
    <SearchBar
      {...search}
      color={theme.sidebarText}
      containerStyle={getStyles(theme).search}
      testID='navigation.header.search_bar'
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {
    position: 'absolute',
    top: 0,
    zIndex: 10,
    width: '100%',
    overflow: 'hidden',
    backgroundColor: theme.sidebarBg,
  },
  largeTitles: {marginTop: -4, paddingHorizontal: 20},
  title: {color: theme.sidebarHeaderTextColor},
  subtitle: {...typography('Heading', 200, 'Regular'), color: changeOpacity(theme.sidebarHeaderTextColor, 0.8)},
  search: {
    position: 'absolute',
    bottom: 0,
    zIndex: 2,
    width: '100%',
    height: SEARCH_INPUT_HEIGHT + SEARCH_INPUT_MARGIN,
    paddingHorizontal: 20,
    backgroundColor: theme.sidebarBg,
  },
}));
