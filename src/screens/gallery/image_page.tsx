import {useEffect, useState} from 'react';
import {StyleSheet, useWindowDimensions, View} from 'react-native';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';

import {FileIcon} from '@/components/files/file_icon';
import {galleryItemToFileInfo, galleryItemUris} from '@/components/gallery/items';
import {CachedImage, SvgImage} from '@/components/pictures/cached_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {useServerUrl} from '@/database/server_context';
import type {GalleryItem} from '@/types/gallery';
import {isSvg} from '@/utils/file/kinds';
import {calculateDimensions, type Size} from '@/utils/images';

import {AT_REST} from './geometry';
import {type Motion, zoomOf} from './motion';
import {useRoomForBars} from './room_for_bars';

type Props = {item: GalleryItem; isCurrent: boolean; hasBars: boolean; motion: Motion};

/** A picture fitted into the window. It grows out of its thumbnail, or fades in if there is none. */
export function ImagePage({item, isCurrent, hasBars, motion}: Props) {
  const window = useWindowDimensions();
  const [loadedSize, setLoadedSize] = useState<Size>();
  const natural = loadedSize ?? item;
  const side = Math.min(window.width, window.height);
  const {width, height} = calculateDimensions(
    natural.height || side,
    natural.width || side,
    window.width,
    window.height - 2 * useRoomForBars(hasBars),
    {matchViewPort: true},
  );

  useEffect(() => {
    if (isCurrent) {
      motion.picture.set({width, height});
    }
  }, [motion, isCurrent, width, height]);

  const {openness, thumbnail} = motion;
  const flying = useAnimatedStyle(() => {
    const fitted = {x: (window.width - width) / 2, y: (window.height - height) / 2, width, height};
    const start = isCurrent ? thumbnail.get() : undefined;
    const now = (key: keyof typeof fitted) =>
      fitted[key] + ((start ?? fitted)[key] - fitted[key]) * (1 - openness.get());
    const {x, y, scale} = isCurrent ? zoomOf(motion) : AT_REST;
    return {
      left: now('x'),
      top: now('y'),
      width: now('width'),
      height: now('height'),
      opacity: start ? 1 : openness.get(),
      transform: [{translateX: x}, {translateY: y}, {scale}],
    };
  });
  return (
    <Animated.View role='img' aria-label={item.name} style={[styles.frame, flying]} testID='gallery.picture'>
      {(isCurrent || !isDrawing(item)) && <Picture item={item} size={{width, height}} onLoad={setLoadedSize} />}
    </Animated.View>
  );
}

function Picture({item, size, onLoad}: {item: GalleryItem; size: Size; onLoad: (size: Size) => void}) {
  const {hasFailed, noteFailure} = useFailedUris();
  const uri = galleryItemUris(useServerUrl(), item).find((candidate) => !hasFailed(candidate));
  if (!uri) {
    return <FileIcon failed iconSize={120} backgroundColor='transparent' />;
  }
  const onError = () => noteFailure(uri);
  return isDrawing(item) ? (
    <View style={styles.drawing}>
      <SvgImage uri={uri} {...size} onError={onError} />
    </View>
  ) : (
    <CachedImage
      id={item.cacheKey}
      source={{uri}}
      autoplay
      contentFit='cover'
      onLoad={onLoad}
      onError={onError}
      style={StyleSheet.absoluteFill}
    />
  );
}

function isDrawing(item: GalleryItem) {
  return isSvg(galleryItemToFileInfo(item));
}

const styles = StyleSheet.create({
  frame: {position: 'absolute', alignItems: 'center', justifyContent: 'center', overflow: 'hidden'},
  drawing: {borderRadius: 8, backgroundColor: '#FFF'},
});
