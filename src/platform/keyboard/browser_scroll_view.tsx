import {useEffect, useImperativeHandle, useRef} from 'react';
import {ScrollView} from 'react-native';

import type {KeyboardAwareScrollViewProps} from '.';
import {isField} from '../browser_field';

/** Added to `bottomOffset`, because a browser's field is only the line of text within a padded frame. */
const MORE_ROOM = 32;

/**
 * Keeps the focused field in view when the keyboard takes the room, with what stands below it: its error, its button.
 */
export function KeyboardAwareScrollView({bottomOffset = 0, ref, ...props}: KeyboardAwareScrollViewProps) {
  const view = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => view.current!, []);

  useEffect(() => {
    const scroller: HTMLElement = view.current?.getScrollableNode();
    const reveal = () => revealFocusedField(scroller, bottomOffset + MORE_ROOM);
    const sizes = new ResizeObserver(reveal);
    sizes.observe(scroller);
    scroller.addEventListener('focusin', reveal);
    return () => {
      sizes.disconnect();
      scroller.removeEventListener('focusin', reveal);
    };
  }, [bottomOffset]);

  // The toolkit would take the focus from a field at every scroll, also at one that shows this very field.
  return <ScrollView {...props} ref={view} keyboardDismissMode='none' />;
}

function revealFocusedField(scroller: HTMLElement, roomBelow: number) {
  const field = document.activeElement;
  if (isField(field) && scroller.contains(field)) {
    const [inner, outer] = [field.getBoundingClientRect(), scroller.getBoundingClientRect()];
    const hidden = Math.min(inner.bottom + roomBelow - outer.bottom, inner.top - outer.top);
    if (hidden > 0) {
      scroller.scrollBy({top: hidden, behavior: 'smooth'});
    }
  }
}
