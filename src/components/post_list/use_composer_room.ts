import {useAnimatedReaction, useAnimatedStyle} from 'react-native-reanimated';

import {useKeyboardState} from '@/components/composer/keyboard/state';
import {isEdgeToEdge} from '@/constants/device';
import {type ListMover, useListScroll} from '@/platform/lists';

/** Keeps the end of a list visible above the composer, on devices where the composer lies over the list. */
export function useComposerRoom(hasComposer = true) {
  const {stateContext, postInputContainerHeight: height} = useKeyboardState();
  const {postInputContainerHeight, postInputTranslateY} = stateContext;
  const isCovered = hasComposer && isEdgeToEdge;

  return {
    height,
    containerStyle: useAnimatedStyle(() => ({marginBottom: isCovered ? Math.max(postInputTranslateY.get(), 0) : 0})),
    spacerStyle: useAnimatedStyle(() => ({height: isCovered ? postInputContainerHeight.get() : 0})),
  };
}

/** Keeps a list's rows in place while the keyboard moves. */
export function useKeyboardScroll({scrollToOffset}: ListMover, onRest: (offset: number) => void) {
  const {stateContext, onScroll, isEmojiSearchFocused} = useKeyboardState();
  const {isDraggingKeyboard, postInputTranslateY, scrollPosition} = stateContext;

  useAnimatedReaction(
    () => postInputTranslateY.get(),
    (lift, before) => {
      if (before !== null && Math.abs(lift - before) > 0.5 && !isDraggingKeyboard.get()) {
        scrollToOffset({offset: scrollPosition.get() - lift, animated: false});
      }
    },
    [scrollToOffset],
  );

  return {
    scroll: useListScroll({onScroll, onRest}),
    keyboardDismissMode: isEmojiSearchFocused ? ('none' as const) : ('interactive' as const),
  };
}
