import {useAnimatedStyle, withTiming} from 'react-native-reanimated';

const MOVE = {duration: 300};

/** Animates the height limit of content that can be opened. `height` is its full height, once that is known. */
export function useShowMoreAnimatedStyle(height: number | undefined, maxHeight: number, isOpen: boolean) {
  return useAnimatedStyle(
    () => ({maxHeight: height === undefined ? maxHeight : withTiming(isOpen ? height : maxHeight, MOVE)}),
    [height, maxHeight, isOpen],
  );
}
