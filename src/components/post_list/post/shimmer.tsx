import {LinearGradient} from 'expo-linear-gradient';
import {useEffect, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

import {useServerUrl} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {EphemeralStore} from '@/utils/ephemeral_store';

const MOST_RUNNING = 10;
const SWEEP = {duration: 2000, easing: Easing.linear};

/** Lies over a post while it is being translated. */
export function ShimmerAnimation({postId}: {postId: string}) {
  const {centerChannelBg} = useTheme();
  const [width, setWidth] = useState(0);
  const sweeping = useShimmerAnimation(postId, width);
  const veil = (opacity: number) => changeOpacity(centerChannelBg, opacity);

  return (
    <View
      style={[styles.overlay, {backgroundColor: veil(0.32)}]}
      onLayout={(event) => setWidth(event.nativeEvent.layout.width)}
    >
      <Animated.View style={[styles.strip, sweeping]}>
        <LinearGradient
          colors={[veil(0), veil(0.4), veil(1), veil(0.4), veil(0)]}
          locations={[0, 0.3, 0.5, 0.7, 1]}
          start={{x: 0, y: 0}}
          end={{x: 0.766, y: 0.643}}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
    </View>
  );
}

/** Stands still if enough other posts are shimmering already. */
function useShimmerAnimation(postId: string, width: number) {
  const serverUrl = useServerUrl();
  const position = useSharedValue(0);

  useEffect(() => {
    if (EphemeralStore.totalRunningTranslations(serverUrl) >= MOST_RUNNING) {
      return undefined;
    }
    EphemeralStore.addRunningTranslation(serverUrl, postId);
    position.set(-1);
    position.set(withRepeat(withTiming(1, SWEEP), -1));
    return () => {
      EphemeralStore.removeRunningTranslation(serverUrl, postId);
      cancelAnimation(position);
    };
  }, [serverUrl, postId, position]);

  return useAnimatedStyle(() => ({transform: [{translateX: 4 * width * position.get()}]}));
}

const styles = StyleSheet.create({
  overlay: {position: 'absolute', inset: 0, overflow: 'hidden', pointerEvents: 'none'},
  strip: {width: '300%', height: '100%'},
});
