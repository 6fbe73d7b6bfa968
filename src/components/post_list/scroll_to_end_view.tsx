import {useEffect} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {useKeyboardState} from '@/components/composer/keyboard/state';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {isEdgeToEdge} from '@/constants/device';
import {type ScreenName, Screens} from '@/constants/screens';
import {aroundText} from '@/constants/view';
import {dropSecondPress} from '@/platform/focus';
import type {ListMover} from '@/platform/lists';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {
  ref: ListMover['coverRef'];
  onPress: () => void;
  isNewMessage: boolean;
  showScrollToEndBtn: boolean;
  location: ScreenName;
};

const SCROLL_TO_END_BOTTOM_OFFSET = 15;
/** Some languages take a quarter more than English. */
const SCROLL_TO_END_BADGE_MAX_WIDTH = aroundText(240);
const SCROLL_TO_END_BUTTON_WIDTH = 40;

const messages = defineMessages({
  newMessages: {id: 'postList.scrollToBottom.newMessages', defaultMessage: 'New messages'},
  newReplies: {id: 'postList.scrollToBottom.newReplies', defaultMessage: 'New replies'},
  toNewest: {id: 'postList.scrollToBottom.label', defaultMessage: 'Go to the newest message'},
});

/** The round button above the composer, which grows into a badge when something new has come. */
export function ScrollToEndView({ref, onPress, isNewMessage, showScrollToEndBtn: isShown, location}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  useEffect(dropSecondPress, [isShown]);
  const {postInputContainerHeight, postInputTranslateY, inputAccessoryHeight} = useKeyboardState().stateContext;

  const placement = useAnimatedStyle(() => {
    const composerTop =
      postInputContainerHeight.get() + Math.max(postInputTranslateY.get(), inputAccessoryHeight.get());
    // Without edge-to-edge display, the list ends above the composer.
    const covered = isEdgeToEdge ? composerTop : 0;
    return {
      transform: [{translateY: -(covered + SCROLL_TO_END_BOTTOM_OFFSET)}],
      opacity: withTiming(isShown ? 1 : 0),
      maxWidth: withTiming(isNewMessage ? SCROLL_TO_END_BADGE_MAX_WIDTH : SCROLL_TO_END_BUTTON_WIDTH, {duration: 300}),
    };
  });

  const news = location === Screens.THREAD ? messages.newReplies : messages.newMessages;
  const label = intl.formatMessage(isNewMessage ? news : messages.toNewest);
  return (
    <Animated.View
      ref={ref}
      style={[styles.place, placement]}
      pointerEvents={isShown ? 'auto' : 'none'}
      aria-hidden={!isShown}
    >
      <TouchFeedback
        onPress={onPress}
        disabled={!isShown}
        style={[styles.button, isNewMessage && styles.badge]}
        accessibilityLabel={label}
        testID='scroll-to-end-view'
      >
        <VimbraIcon name='arrow-down' size={18} color={isNewMessage ? theme.buttonColor : dimmedColor(theme)} />
        {isNewMessage && (
          <Text numberOfLines={1} style={styles.label}>
            {label}
          </Text>
        )}
      </TouchFeedback>
    </Animated.View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  place: {position: 'absolute', bottom: 0, alignSelf: 'center'},
  button: {
    height: SCROLL_TO_END_BUTTON_WIDTH,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    borderRadius: SCROLL_TO_END_BUTTON_WIDTH / 2,
    borderWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
    boxShadow: '0 4px 8px rgba(0,0,0,0.16)',
  },
  badge: {borderRadius: 8, borderColor: theme.buttonBg, backgroundColor: theme.buttonBg},
  label: {...typography('Body', 200, 'SemiBold'), flexShrink: 1, color: theme.buttonColor},
}));
