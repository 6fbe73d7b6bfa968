import {Image} from 'react-native';

import type {ImagesDriver, PictureProps, PictureSize} from '.';

export const control = {
  /** What `pictureCache.load` finds, by address. Any other address fails. */
  sizes: new Map<string, PictureSize & {mediaType?: string}>(),
  /** The addresses loaded or prefetched since the cache was last cleared. */
  cached: new Set<string>(),
  reset() {
    control.sizes.clear();
    control.cached.clear();
  },
};

export const driver: ImagesDriver = {
  Picture,
  SvgDocument: ({uri, headers, width, height, onError}) => (
    <Picture source={{uri, headers}} style={{width, height}} onError={onError} />
  ),
  pictureCache: {
    async load({url}) {
      const size = control.sizes.get(url);
      if (!size) {
        throw new Error('A picture could not be read');
      }
      control.cached.add(url);
      return size;
    },
    prefetch({uri}) {
      control.cached.add(uri);
    },
    clear: async () => control.cached.clear(),
  },
};

/** Loads nothing: a test reads `source` and fires 'load' or 'error' itself. */
function Picture({source, onLoad, onError, accessibilityLabel, style, testID}: PictureProps) {
  return (
    <Image
      source={Array.isArray(source) ? source[0] : source}
      onLoad={({nativeEvent}) => onLoad?.(nativeEvent.source)}
      {...{onError, accessibilityLabel, style, testID}}
    />
  );
}
