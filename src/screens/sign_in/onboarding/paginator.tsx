import {useIntl} from 'react-intl';
import {View} from 'react-native';
import Animated, {type SharedValue, useAnimatedStyle} from 'react-native-reanimated';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {SLIDES} from './slides';

type Props = {position: SharedValue<number>; moveToSlide: (index: number) => void};

export function Paginator(props: Props) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.row}>
      {SLIDES.map(({title}, index) => (
        <Dot key={title.id} index={index} {...props} />
      ))}
    </View>
  );
}

function Dot({index, position, moveToSlide}: Props & {index: number}) {
  const label = useIntl().formatMessage(SLIDES[index].title);
  const styles = getStyles(useTheme());
  const lit = useAnimatedStyle(() => ({opacity: Math.max(0, 1 - Math.abs(position.get() - index))}));
  return (
    <TouchFeedback onPress={() => moveToSlide(index)} accessibilityLabel={label} style={styles.reach}>
      <View style={[styles.dot, styles.faint]} />
      <Animated.View style={[styles.halo, lit]}>
        <View style={styles.dot} />
      </Animated.View>
    </TouchFeedback>
  );
}

const CENTRED = {alignItems: 'center', justifyContent: 'center'} as const;

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', justifyContent: 'center'},
  reach: {...CENTRED, width: 32, height: 32, borderRadius: 16},
  dot: {width: 8, height: 8, borderRadius: 4, backgroundColor: theme.buttonBg},
  faint: {opacity: 0.25},
  halo: {
    ...CENTRED,
    position: 'absolute',
    width: 16,
    height: 16,
    borderRadius: 8,
    backgroundColor: changeOpacity(theme.buttonBg, 0.15),
  },
}));
