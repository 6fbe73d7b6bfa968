import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, Text, useWindowDimensions, View} from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
} from 'react-native-reanimated';
import {scheduleOnRN} from 'react-native-worklets';

import {Button} from '@/components/button';
import {buttonBackgroundStyle, buttonTextStyle, getColorByType} from '@/components/button/styles';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useTheme} from '@/theme/provider';

import {LAST_SLIDE_INDEX, ONBOARDING_CONTENT_MAX_WIDTH} from './slides';

type Props = {position: SharedValue<number>; nextSlideHandler: () => void; signInHandler: () => void};

const BUTTON_SIZE = 120;

const messages = defineMessages({
  next: {id: 'mobile.onboarding.next', defaultMessage: 'Next'},
  start: {id: 'mobile.onboarding.sign_in_to_get_started', defaultMessage: 'Sign in to get started'},
  signIn: {id: 'mobile.onboarding.sign_in', defaultMessage: 'Sign in'},
});

/** On the way to the last slide "Next" grows into the button that signs in, and the link beneath it fades. */
export function FooterButtons({position, nextSlideHandler, signInHandler}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const finalWidth = Math.min(0.8 * useWindowDimensions().width, ONBOARDING_CONTENT_MAX_WIDTH);
  const labelStyle = buttonTextStyle(theme, 'lg');

  const morph = useDerivedValue(() =>
    interpolate(position.get(), [LAST_SLIDE_INDEX - 1, LAST_SLIDE_INDEX], [0, 1], 'clamp'),
  );
  const growing = useAnimatedStyle(() => ({width: interpolate(morph.get(), [0, 1], [BUTTON_SIZE, finalWidth])}));
  const nextLabel = useAnimatedStyle(() => ({opacity: Math.max(0, 1 - 2 * morph.get())}));
  const startLabel = useAnimatedStyle(() => ({opacity: Math.max(0, 2 * morph.get() - 1)}));
  const link = useAnimatedStyle(() => ({opacity: 1 - morph.get()}));

  const [isAtEnd, setIsAtEnd] = useState(false);
  useAnimatedReaction(
    () => morph.get() >= 0.5,
    (now, before) => now !== before && scheduleOnRN(setIsAtEnd, now),
  );

  return (
    <View style={styles.footer}>
      <Animated.View style={growing}>
        <TouchFeedback
          onPress={nextSlideHandler}
          style={[buttonBackgroundStyle(theme, 'lg'), styles.main]}
          accessibilityLabel={intl.formatMessage(isAtEnd ? messages.start : messages.next)}
          testID='mobile.onboaring.next'
        >
          <Animated.View style={[styles.label, nextLabel]}>
            <Text style={labelStyle}>{intl.formatMessage(messages.next)}</Text>
            <VimbraIcon name='arrow-forward-ios' size={12} color={getColorByType(theme, 'default', 'primary')} />
          </Animated.View>
          <Animated.View style={[styles.label, startLabel]}>
            <Text numberOfLines={1} style={labelStyle}>
              {intl.formatMessage(messages.start)}
            </Text>
          </Animated.View>
        </TouchFeedback>
      </Animated.View>
      <Animated.View style={link} aria-hidden={isAtEnd}>
        <Button
          size='lg'
          emphasis='link'
          text={intl.formatMessage(messages.signIn)}
          onPress={signInHandler}
          testID='mobile.onboaring.sign_in'
        />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  footer: {alignItems: 'center', gap: 8, marginTop: 20, marginBottom: 20},
  main: {height: 48, outlineOffset: 2},
  label: {position: 'absolute', inset: 0, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 5},
});
