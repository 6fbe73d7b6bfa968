import {type RefObject, useEffect, useRef} from 'react';
import type {LayoutRectangle, View, ViewStyle} from 'react-native';

import {useObserved} from '@/database/hooks';
import {select} from '@/utils/select';
import {createStore} from '@/utils/store';

const SHOWN: ViewStyle = {opacity: 1};
const HIDDEN: ViewStyle = {opacity: 0};

const thumbnails = new Map<string, RefObject<View | null>>();
/** The thumbnail whose picture is in the viewer. */
const lifted = createStore<string | undefined>(undefined);

const keyOf = (galleryIdentifier: string, index: number) => `${galleryIdentifier}/${index}`;

/** Makes a view the thumbnail from which the gallery's picture with that index comes, and to which it returns. */
export function useGalleryItem(galleryIdentifier: string, index: number, onPress: () => void) {
  const ref = useRef<View>(null);
  const key = keyOf(galleryIdentifier, index);
  const isLifted = useObserved(
    () => select(lifted.observe(), (now) => now === key && thumbnails.get(key) === ref),
    [key],
  );

  useEffect(() => {
    thumbnails.set(key, ref);
    return () => {
      if (thumbnails.get(key) === ref) {
        thumbnails.delete(key);
      }
    };
  }, [key]);

  function onGestureEvent() {
    // A message may show one picture twice: the one that was pressed counts.
    thumbnails.set(key, ref);
    onPress();
  }
  return {ref, onGestureEvent, styles: isLifted ? HIDDEN : SHOWN};
}

/** Hides the thumbnail until the returned function is called. */
export function liftThumbnail(galleryIdentifier: string, index: number): () => void {
  lifted.set(keyOf(galleryIdentifier, index));
  return () => lifted.set(undefined);
}

/** Resolves to the thumbnail's place in the window, if it is drawn. */
export function measureItem(galleryIdentifier: string, index: number): Promise<LayoutRectangle | undefined> {
  const view = thumbnails.get(keyOf(galleryIdentifier, index))?.current;
  return new Promise((resolve) => {
    if (view) {
      view.measureInWindow((x, y, width, height) => resolve(width > 0 ? {x, y, width, height} : undefined));
    } else {
      resolve(undefined);
    }
  });
}
