import {Image, type ImageSource} from 'expo-image';
import {useEffect, useEffectEvent, useState} from 'react';
import {Image as Bundled, View} from 'react-native';
import {SvgXml} from 'react-native-svg';

import {files} from '@/platform/files';
import {plainFetch} from '@/platform/http';
import {startDetached} from '@/utils/detached';

import type {ImagesDriver, PictureProps, PictureSource, SvgDocumentProps} from '.';

/** The library's own folder. */
const LIBRARY_CACHE = 'image_manager_disk_cache';

export const driver: ImagesDriver = {
  Picture,
  SvgDocument,
  pictureCache: {
    async load({url, headers, cacheKey, cacheFolder}) {
      const picture = await Image.loadAsync(toNative({uri: url, headers, cacheKey, cachePath: cacheFolder}));
      const size = {width: picture.width * picture.scale, height: picture.height * picture.scale};
      picture.release();
      return size;
    },
    prefetch: ({uri, headers}) =>
      startDetached(Image.prefetch(uri, {cachePolicy: 'disk', headers}), 'Prefetching a picture'),
    async clear() {
      const outcomes = await Promise.all([Image.clearMemoryCache(), Image.clearDiskCache()]);
      // Without a window the library clears nothing, and only says so.
      if (outcomes.includes(false)) {
        files.deleteCacheFolder(LIBRARY_CACHE);
      }
    },
  },
};

function Picture({source, placeholder, cachePolicy, onLoad, ...props}: PictureProps) {
  return (
    <Image
      {...props}
      source={Array.isArray(source) ? source.map(toNative) : source && toNative(source)}
      placeholder={typeof placeholder === 'object' ? toNative(placeholder) : placeholder}
      cachePolicy={cachePolicy === 'memory' ? 'memory' : 'memory-disk'}
      accessible={Boolean(props.accessibilityLabel)}
      onLoad={(event) => onLoad?.({width: event.source.width, height: event.source.height})}
    />
  );
}

/** The library has no cache folders, so the key names them. */
function toNative(source: PictureSource): ImageSource {
  if (typeof source === 'number') {
    return Bundled.resolveAssetSource(source);
  }
  const {uri, headers, cacheKey, cachePath = ''} = source;
  return {uri, headers, cacheKey: cacheKey && `${cachePath}/${cacheKey}`};
}

/** Loads the text itself, since the drawing library sends no headers. */
function SvgDocument({uri, headers, width, height, onError}: SvgDocumentProps) {
  const [loaded, setLoaded] = useState<{uri: string; xml: string}>();
  const fail = useEffectEvent(onError);

  useEffect(() => {
    const request = new AbortController();
    plainFetch(uri, {headers, signal: request.signal})
      .then((answer) => (answer.ok ? answer.text() : Promise.reject(new Error(`HTTP ${answer.status}`))))
      .then((xml) => setLoaded({uri, xml}))
      .catch(() => !request.signal.aborted && fail());
    return () => request.abort();
  }, [uri, headers]);

  if (loaded?.uri !== uri) {
    return <View style={{width, height}} />;
  }
  return <SvgXml xml={loaded.xml} width={width} height={height} onError={onError} />;
}
