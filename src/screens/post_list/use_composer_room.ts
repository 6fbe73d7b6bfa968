import {type RefObject, useEffect, useState} from 'react';
import {useAnimatedReaction, useAnimatedStyle} from 'react-native-reanimated';

import {useKeyboardState} from '@/components/composer/keyboard/state';
import {device} from '@/platform/device';
import {type InvertedListRef, useListScroll} from '@/platform/lists';

/** Keeps the list clear of the composer that lies over it, and its rows in place while the keyboard moves. */
export function useComposerRoom(
  list: RefObject<InvertedListRef | null>,
  hasComposer: boolean,
  onRest: (offset: number) => void,
) {
  const {stateContext, onScroll, isEmojiSearchFocused, postInputContainerHeight: height} = useKeyboardState();
  const {postInputContainerHeight, postInputTranslateY, scrollOffset, scrollPosition, isReconcilerPaused} =
    stateContext;
  const isCovered = hasComposer && device.isEdgeToEdge;

  // The UI thread cannot read a reference, but it can call the worklet in it.
  const [scrollToOffset, setScrollToOffset] = useState<InvertedListRef['scrollToOffset']>();
  useEffect(() => setScrollToOffset(() => list.current?.scrollToOffset), [list]);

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
