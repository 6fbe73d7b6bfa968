import {useAnimatedReaction, useAnimatedStyle} from 'react-native-reanimated';

import {useKeyboardState} from '@/components/composer/keyboard/state';
import {isEdgeToEdge} from '@/constants/device';
import {type InvertedListRef, useListScroll} from '@/platform/lists';

/** Keeps the list clear of the composer that lies over it, and its rows in place while the keyboard moves. */
export function useComposerRoom(list: InvertedListRef | null, hasComposer: boolean, onRest: (offset: number) => void) {
  const {stateContext, onScroll, isEmojiSearchFocused, postInputContainerHeight: height} = useKeyboardState();
  const {postInputContainerHeight, postInputTranslateY, scrollOffset, scrollPosition, isReconcilerPaused} =
    stateContext;
  const isCovered = hasComposer && isEdgeToEdge;
  const scrollToOffset = list?.scrollToOffset;

  useAnimatedReaction(
    () => scrollOffset.get(),
    (lift, before) => {
      if (before !== null && Math.abs(lift - before) > 0.5 && !isReconcilerPaused.get()) {
        scrollToOffset?.({offset: scrollPosition.get() - lift, animated: false});
      }
    },
    [scrollToOffset],
  );

  return {
    height,
    scroll: useListScroll({onScroll, onRest}),
    keyboardDismissMode: isEmojiSearchFocused ? ('none' as const) : ('interactive' as const),
    containerStyle: useAnimatedStyle(() => ({marginBottom: isCovered ? Math.max(postInputTranslateY.get(), 0) : 0})),
    spacerStyle: useAnimatedStyle(() => ({height: isCovered ? postInputContainerHeight.get() : 0})),
  };
}
