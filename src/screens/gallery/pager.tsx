import type {ReactNode} from 'react';
import {StyleSheet, useWindowDimensions} from 'react-native';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';

import type {GalleryItem} from '@/types/gallery';

import type {Motion} from './motion';

const GUTTER = 10;

type Props = {
  items: readonly GalleryItem[];
  index: number;
  motion: Motion;
  renderPage: (item: GalleryItem, isCurrent: boolean) => ReactNode;
};

/** The pages side by side. Only the current one and its neighbours are drawn. */
export function Pager({items, index, motion, renderPage}: Props) {
  return items.map(
    (item, place) =>
      Math.abs(place - index) <= 1 && (
        <PagerPage key={`${item.id}-${place}`} place={place} isCurrent={place === index} motion={motion}>
          {renderPage(item, place === index)}
        </PagerPage>
      ),
  );
}

type PageProps = {place: number; isCurrent: boolean; motion: Motion; children: ReactNode};

function PagerPage({place, isCurrent, motion: {position, pull}, children}: PageProps) {
  const stride = useWindowDimensions().width + GUTTER;
  const moving = useAnimatedStyle(() => ({
    transform: [{translateX: (place - position.get()) * stride}, {translateY: pull.get()}],
  }));
  return (
    <Animated.View aria-hidden={!isCurrent} style={[StyleSheet.absoluteFill, moving]}>
      {children}
    </Animated.View>
  );
}
