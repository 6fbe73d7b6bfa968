import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text, useWindowDimensions, View} from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import {aroundText} from '@/constants/view';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import {ONBOARDING_CONTENT_MAX_WIDTH, type Slide} from './slides';

/** In a lower window, the picture would push the text out of view. */
const LOWEST_WINDOW_WITH_PICTURE = aroundText(640);

type SlideMotion = {index: number; position: SharedValue<number>};
type LayerProps = SlideMotion & {
  /** By how many page widths it runs ahead of a swipe. */
  lead: number;
  entranceMs: number;
  children: ReactNode;
};

export function SlideItem({item: {Picture, title, description}, ...motion}: SlideMotion & {item: Slide}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {width, height} = useWindowDimensions();
  // One long word must fit into the width, such as "Willkommen".
  const fontSize = Math.min(66, width / 7.5);
  const welcome = {fontSize, lineHeight: fontSize * 1.1};
  return (
    <View style={[styles.slide, {width}]}>
      {height >= LOWEST_WINDOW_WITH_PICTURE && (
        <Layer {...motion} lead={2} entranceMs={600}>
          <Picture />
        </Layer>
      )}
      <Layer {...motion} lead={0.6} entranceMs={800}>
        <Text role='heading' style={[styles.text, styles.title, motion.index === 0 && welcome]}>
          {intl.formatMessage(title)}
        </Text>
      </Layer>
      <Layer {...motion} lead={0.2} entranceMs={1000}>
        <Text style={[styles.text, styles.description]}>{intl.formatMessage(description)}</Text>
      </Layer>
    </View>
  );
}

/** Moves at its own speed during a swipe. On the first slide it also flies in. */
function Layer({index, position, lead, entranceMs, children}: LayerProps) {
  const {width} = useWindowDimensions();
  const arrived = useSharedValue(index === 0 ? 0 : 1);
  useDidMount(() => arrived.set(withTiming(1, {duration: entranceMs})));

  const style = useAnimatedStyle(() => {
    const away = interpolate(position.get(), [index - 1, index + 1], [1, -1], 'clamp');
    return {
      opacity: arrived.get() * (1 - 0.8 * Math.abs(away)),
      transform: [{translateX: width * (lead * away + 1 - arrived.get())}],
    };
  });
  return <Animated.View style={style}>{children}</Animated.View>;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  slide: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24, overflow: 'hidden'},
  text: {maxWidth: textSize(ONBOARDING_CONTENT_MAX_WIDTH, 0).fontSize, textAlign: 'center'},
  title: {
    ...typography('Heading', 1000),
    marginTop: 32,
    marginBottom: 12,
    letterSpacing: -1,
    color: theme.centerChannelColor,
  },
  description: {...typography('Body', 200), color: dimmedColor(theme)},
}));
