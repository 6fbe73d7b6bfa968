import {useEffect, useState} from 'react';
import {StyleSheet, Text, View, type StyleProp, type TextStyle} from 'react-native';
import Animated, {Easing, useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

type Props = {animateToNumber: number; fontStyle: StyleProp<TextStyle>};

const ROLL = {duration: 450, easing: Easing.elastic(1.2)};
const STRIP = Array.from({length: 10}, (_, digit) => digit).join('\n');

/** A count whose digits roll when it changes. At rest it is a plain text, which costs a long list nothing. */
export function AnimatedNumber({animateToNumber, fontStyle}: Props) {
  const [atRest, setAtRest] = useState(animateToNumber);
  useEffect(() => {
    const timer = setTimeout(() => setAtRest(animateToNumber), ROLL.duration);
    return () => clearTimeout(timer);
  }, [animateToNumber]);

  if (atRest === animateToNumber) {
    return <Text style={fontStyle}>{animateToNumber}</Text>;
  }
  const places = Array.from(String(animateToNumber), (_, place) => 10 ** place);
  const digitOf = (number: number, place: number) => Math.floor(number / place) % 10;
  return (
    <View style={styles.digits} aria-hidden>
      {places.map((place) => (
        <RollingDigit
          key={place}
          from={digitOf(atRest, place)}
          to={digitOf(animateToNumber, place)}
          style={fontStyle}
        />
      ))}
    </View>
  );
}

function RollingDigit({from, to, style}: {from: number; to: number; style: StyleProp<TextStyle>}) {
  const shown = useSharedValue(from);
  useEffect(() => shown.set(withTiming(to, ROLL)), [shown, to]);
  const rolling = useAnimatedStyle(() => ({transform: [{translateY: `${-10 * shown.get()}%`}]}));
  return (
    <View style={styles.window}>
      <Text style={[style, styles.measure]}>{to}</Text>
      <Animated.Text style={[style, styles.strip, rolling]}>{STRIP}</Animated.Text>
    </View>
  );
}

const styles = StyleSheet.create({
  digits: {flexDirection: 'row-reverse'},
  window: {overflow: 'hidden'},
  measure: {opacity: 0},
  strip: {position: 'absolute', top: 0},
});
