import {type ReactNode, useRef} from 'react';
import {ScrollView, Text, useWindowDimensions, View} from 'react-native';
import Animated, {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';
import {SafeAreaView} from 'react-native-safe-area-context';

import {Button} from '@/components/button';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {holdFocus} from '@/platform/focus';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

import {VimbraIcon} from './vimbra_icon';

type Answer = {text: string; onAnswer: () => void};

type Props = {
  title: string;
  subtitle: string;
  illustration: ReactNode;
  closeLabel: string;
  no: Answer;
  yes: Answer;
  /** A link under the buttons. It takes effect at once, so the back key cannot cancel it while the card slides out. */
  never?: {text: string; onPress: () => void};
  /** Runs as soon as the prompt is answered or closed. */
  onClose?: () => void;
  /** Removes the prompt after its card has slid out. The action of the answer runs after that. */
  onDismiss: () => void;
  testID: string;
};

const SLIDE_MS = 300;

/** A question over everything else, until it is answered or closed. */
export function PromptCard({title, subtitle, illustration, closeLabel, no, yes, never, testID, ...props}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const card = useRef<View>(null);
  const {height} = useWindowDimensions();
  const below = useSharedValue(1);
  const slide = useAnimatedStyle(() => ({transform: [{translateY: below.get() * height}]}));
  const timer = useLatestTimer();
  useDidMount(() => {
    below.set(withTiming(0, {duration: SLIDE_MS}));
    return holdFocus(card.current);
  });

  // If the back key is pressed while the card slides out, it cancels the answer.
  function close(onAnswer?: () => void) {
    props.onClose?.();
    below.set(withTiming(1, {duration: SLIDE_MS}));
    timer.start(SLIDE_MS, () => {
      props.onDismiss();
      onAnswer?.();
    });
  }
  function refuse() {
    never?.onPress();
    close();
  }
  useBackKey(() => close());

  const button = ({text, onAnswer}: Answer, emphasis: 'primary' | 'tertiary') => (
    <Button
      size='lg'
      emphasis={emphasis}
      text={text}
      onPress={() => close(onAnswer)}
      buttonContainerStyle={styles.button}
    />
  );

  return (
    <SafeAreaView style={styles.backdrop} testID={testID}>
      <Animated.View style={[styles.place, slide]}>
        <View ref={card} role='dialog' aria-modal aria-label={title} style={styles.card}>
          <ScrollView contentContainerStyle={styles.content}>
            <TouchFeedback onPress={() => close()} style={styles.close} accessibilityLabel={closeLabel} hitSlop={12}>
              <VimbraIcon name='close' size={24} color={dimmedColor(theme)} />
            </TouchFeedback>
            {illustration}
            <Text role='heading' style={styles.title}>
              {title}
            </Text>
            <Text style={styles.subtitle}>{subtitle}</Text>
            <View style={styles.buttons}>
              {button(no, 'tertiary')}
              {button(yes, 'primary')}
            </View>
            {never && (
              <TouchFeedback onPress={refuse} hitSlop={8}>
                <Text style={styles.never}>{never.text}</Text>
              </TouchFeedback>
            )}
          </ScrollView>
        </View>
      </Animated.View>
    </SafeAreaView>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  const color = theme.centerChannelColor;
  return {
    backdrop: {
      position: 'absolute',
      inset: 0,
      justifyContent: 'center',
      padding: 16,
      backgroundColor: 'rgba(0,0,0,0.5)',
    },
    place: {flexShrink: 1, alignItems: 'center'},
    card: {
      flexShrink: 1,
      width: '100%',
      maxWidth: 680,
      borderRadius: 12,
      borderWidth: 1,
      borderColor: changeOpacity(color, 0.16),
      backgroundColor: theme.centerChannelBg,
    },
    content: {alignItems: 'center', padding: 24, gap: 12},
    close: {alignSelf: 'flex-start'},
    title: {...typography('Heading', 600, 'SemiBold'), color, textAlign: 'center'},
    subtitle: {...typography('Body', 200), color: changeOpacity(color, 0.75), textAlign: 'center'},
    buttons: {flexDirection: 'row', alignSelf: 'stretch', gap: 8, marginTop: 12},
    button: {flex: 1},
    never: {...typography('Body', 75, 'SemiBold'), color: theme.buttonBg, marginTop: 4},
  };
});
