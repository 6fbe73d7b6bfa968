import {useRef, type ReactNode} from 'react';
import type {View, ViewStyle} from 'react-native';

const AT_REST: ViewStyle = {};

// Not built yet.
export function GalleryInit({children}: {galleryIdentifier: string; children: ReactNode}) {
  return children;
}

// Not built yet.
export function useGalleryItem(_galleryIdentifier: string, _index: number, onPress: () => void) {
  return {ref: useRef<View>(null), onGestureEvent: onPress, styles: AT_REST};
}
