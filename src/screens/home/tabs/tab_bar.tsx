import {useState} from 'react';
import {useIntl} from 'react-intl';
import {useWindowDimensions, View} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {TAB_SLIDE_MS} from '@/components/tabs/use_tab_slide';
import {Events} from '@/constants/events';
import {Navigation} from '@/constants/navigation';
import {type ScreenName, Screens} from '@/constants/screens';
import {BOTTOM_TAB_HEIGHT} from '@/constants/view';
import {useIsHomeDue} from '@/managers/launch/reopening';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {propsToParams} from '@/managers/navigation/params';
import {NavigationStore} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import {dropSecondPress} from '@/platform/focus';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useAppEvent} from '@/utils/hooks/use_app_event';

import {HOME_TABS} from './tabs';

type Props = {
  selectedTab: string;
  /** The parameters replace those that the tab had. */
  navigate: (tab: string, params: Record<string, string>) => void;
};

/** A tab's share of the bar, in percent. */
const SHARE = 100 / HOME_TABS.length;

/** A touched window is lower than this only while a keyboard is on the screen: Android's split view leaves more. */
const LOW_WINDOW = 220;

export function TabBar({selectedTab, navigate}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {bottom} = useSafeAreaInsets();
  const hiding = useHiding(BOTTOM_TAB_HEIGHT + bottom);
  const selectedPlace = Math.max(0, placeOf(selectedTab));
  const isDue = useIsHomeDue();

  function show(tab: ScreenName, params?: object) {
    dropSecondPress();
    navigate(tab, propsToParams({direction: selectedPlace < placeOf(tab) ? 'right' : 'left', ...params}));
  }

  function press(tab: ScreenName) {
    events.emit(Navigation.TAB_PRESSED);
    if (tab !== selectedTab) {
      show(tab);
    }
  }

  useAppEvent(Navigation.NAVIGATE_TO_TAB, ({screen, params}) => show(screen, params));
  useAppEvent(
    Navigation.NAVIGATION_HOME,
    // Not for a channel: it takes longer to open, and closes by itself what must go.
    (screen) =>
      screen !== Screens.CHANNEL && NavigationStore.getVisibleScreen() !== Screens.CHANNEL_LIST && navigateToRoot(),
  );

  return (
    <Animated.View role='tablist' style={[styles.bar, {paddingBottom: bottom}, hiding]}>
      {(isDue ? HOME_TABS : []).map(({name, label, Icon}, place) => (
        <TouchFeedback
          litOnHover
          key={name}
          role='tab'
          aria-selected={place === selectedPlace}
          accessibilityLabel={intl.formatMessage(label)}
          onPress={() => press(name)}
          style={styles.tab}
          testID={`tab_bar.${name}.tab`}
        >
          <Icon isFocused={place === selectedPlace} />
        </TouchFeedback>
      ))}
      {isDue && <Indicator place={selectedPlace} />}
    </Animated.View>
  );
}

function Indicator({place}: {place: number}) {
  const styles = getStyles(useTheme());
  const left = `${place * SHARE}%` as const;
  const moving = useAnimatedStyle(() => ({left: withTiming(left, {duration: TAB_SLIDE_MS})}));
  return (
    <Animated.View style={[styles.slot, moving]}>
      <View style={styles.indicator} />
    </Animated.View>
  );
}

/** The bar hides while a search field is used, and on a phone on its side while somebody writes beside the list. */
function useHiding(height: number) {
  const [isVisible, setIsVisible] = useState(true);
  const isLow = useWindowDimensions().height < LOW_WINDOW && !device.hasMouse();
  useAppEvent(Events.TAB_BAR_VISIBLE, setIsVisible);
  return useAnimatedStyle(() => ({
    marginBottom: isVisible && !isLow ? withTiming(0, {duration: 200}) : withTiming(-height, {duration: 150}),
  }));
}

function placeOf(tab: string) {
  return HOME_TABS.findIndex(({name}) => name === tab);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {
    flexDirection: 'row',
    borderTopWidth: 0.5,
    borderTopColor: changeOpacity(theme.centerChannelColor, 0.08),
    backgroundColor: theme.centerChannelBg,
    boxShadow: '0 -2px 4px rgba(0, 0, 0, 0.06)',
  },
  tab: {flex: 1, height: BOTTOM_TAB_HEIGHT, alignItems: 'center', justifyContent: 'center'},
  slot: {position: 'absolute', top: 0, width: `${SHARE}%`, alignItems: 'center', pointerEvents: 'none'},
  indicator: {
    width: 48,
    height: 4,
    // This is a border, because a browser with forced colours would not show a fill.
    borderWidth: 2,
    borderBottomLeftRadius: 4,
    borderBottomRightRadius: 4,
    borderColor: theme.buttonBg,
  },
}));
