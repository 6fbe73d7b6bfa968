import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import Animated, {useAnimatedStyle, withTiming, type SharedValue} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {LARGE_HEADER_TITLE_HEIGHT} from '@/constants/view';
import {usePageTitle} from '@/platform/router';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';

import {type IconName, VimbraIcon} from '../vimbra_icon';
import {NavigationButton, type NavigationButtonProps} from './navigation_button';
import {HeaderNotice} from './notice';
import {PageTitle} from './page_title';

export type HeaderRightButton = Omit<NavigationButtonProps, 'text'> & {iconName: IconName; accessibilityLabel: string};

export type HeaderProps = {
  title?: string;
  subtitle?: string;
  /** Takes the subtitle's place, so that it covers nothing and moves nothing. */
  warning?: string;
  titleCompanion?: ReactNode;
  subtitleCompanion?: ReactNode;
  onTitlePress?: () => void;
  showBackButton?: boolean;
  onBackPress?: () => unknown;
  /** Stands right after the back arrow, as a part of the same button. */
  leftComponent?: ReactNode;
  rightComponent?: ReactNode;
  rightButtons?: HeaderRightButton[];
  /** The search field takes the title's place. */
  hasSearch?: boolean;
  /** The title shows only when the large one, which is `heightOffset` high, has scrolled away. */
  isLargeTitle?: boolean;
  heightOffset?: number;
  scrollValue?: SharedValue<number>;
};

/** The row at the top of a screen, in the sidebar's colours. */
export function Header({showBackButton = true, ...props}: HeaderProps) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  usePageTitle(props.title);
  const size = {height: useDefaultHeaderHeight(), paddingTop: useSafeAreaInsets().top};
  return (
    <View style={[styles.header, size]}>
      {showBackButton && (
        <TouchFeedback
          type='native'
          borderlessRipple
          rippleRadius={20}
          hitSlop={16}
          onPress={() => props.onBackPress?.()}
          style={[styles.back, !props.leftComponent && styles.backAlone]}
          accessibilityLabel={intl.formatMessage({id: 'generic.back', defaultMessage: 'Back'})}
          testID='navigation.header.back'
        >
          <VimbraIcon name='arrow-left' color={theme.sidebarHeaderTextColor} />
          {props.leftComponent}
        </TouchFeedback>
      )}
      {props.onTitlePress ? (
        <TouchFeedback onPress={() => props.onTitlePress?.()} style={styles.titles}>
          <Titles {...props} />
        </TouchFeedback>
      ) : (
        <View style={styles.titles}>
          <Titles {...props} />
        </View>
      )}
      <View style={styles.right}>
        {props.rightComponent}
        {props.rightButtons?.map((button) => (
          <NavigationButton key={button.iconName} iconSize={24} {...button} />
        ))}
      </View>
    </View>
  );
}

function Titles({title, subtitle, warning, isLargeTitle, heightOffset = 0, scrollValue, ...props}: HeaderProps) {
  const styles = getStyles(useTheme());
  const fading = useAnimatedStyle(() => {
    if (!isLargeTitle) {
      return {opacity: 1};
    }
    const isLargeTitleGone = (scrollValue?.get() ?? 0) >= heightOffset - LARGE_HEADER_TITLE_HEIGHT;
    return {opacity: isLargeTitleGone ? withTiming(1, {duration: 200}) : withTiming(0, {duration: 50})};
  });
  return (
    <>
      {!props.hasSearch && (
        <Animated.View style={[styles.line, fading]} aria-hidden={isLargeTitle}>
          <PageTitle size={300} numberOfLines={1} style={styles.title} testID='navigation.header.title'>
            {title}
          </PageTitle>
          {props.titleCompanion}
        </Animated.View>
      )}
      {warning && (
        <View style={isLargeTitle && styles.aboveLargeTitle}>
          <HeaderNotice text={warning} testID='navigation.header.warning' />
        </View>
      )}
      {!warning && !isLargeTitle && Boolean(subtitle || props.subtitleCompanion) && (
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.subtitle} testID='navigation.header.subtitle'>
            {subtitle}
          </Text>
          {props.subtitleCompanion}
        </View>
      )}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {
    zIndex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    backgroundColor: theme.sidebarBg,
  },
  back: {zIndex: 1, marginRight: 4, flexDirection: 'row', alignItems: 'center', outlineOffset: 0},
  backAlone: {marginRight: 20, outlineOffset: 4},
  titles: {flex: 1, alignSelf: 'stretch', justifyContent: 'center'},
  line: {flexDirection: 'row', alignItems: 'center'},
  title: {flexShrink: 1, color: theme.sidebarHeaderTextColor},
  subtitle: {...typography('Body', 75), flexShrink: 1, color: changeOpacity(theme.sidebarHeaderTextColor, 0.72)},
  /** The large title begins this much further in than the header does. */
  aboveLargeTitle: {paddingLeft: 4},
  right: {flexDirection: 'row', alignItems: 'center', gap: 6, marginLeft: 8},
}));
