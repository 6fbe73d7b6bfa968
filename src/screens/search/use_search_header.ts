import {useEffect} from 'react';
import type Animated from 'react-native-reanimated';

import {useCollapsibleHeader} from '@/utils/hooks/use_collapsible_header';

/** The large title scrolls away with the first view. It is also hidden while the user types, and above results. */
export function useSearchHeader(isTyping: boolean, hasResults: boolean) {
  const header = useCollapsibleHeader<Animated.ScrollView>(true, snapTo);
  const {scrollRef, scrollValue, headerOffset, setAutoScroll} = header;

  function snapTo(y: number) {
    scrollRef.current?.scrollTo({y, animated: true});
  }

  useEffect(() => {
    setAutoScroll(true);
    if (hasResults) {
      // The first view is not scrolled when it comes back.
      scrollValue.set(0);
    } else {
      scrollRef.current?.scrollTo({y: isTyping ? headerOffset : 0, animated: true});
    }
  }, [isTyping, hasResults, headerOffset, scrollRef, scrollValue, setAutoScroll]);

  return {...header, lockValue: hasResults ? header.defaultHeight : 0};
}
