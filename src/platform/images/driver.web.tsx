import {Image} from 'expo-image';
import {useEffect, useEffectEvent, useState} from 'react';

import {startDetached} from '@/utils/detached';

import type {ImagesDriver, PictureProps, PictureSource, SvgDocumentProps} from '.';
import {
  dropBroken,
  fetchPicture,
  forgetAllOf,
  keepShown,
  knownPicture,
  needsFetch,
  pictureKey,
  type PictureFetch,
} from './fetched_pictures';
import {deleteAllOf} from './kept_pictures';

export const driver: ImagesDriver = {
  Picture,
  SvgDocument,
  pictureCache: {
    load: ({url, headers}) => measure({uri: url, headers}),
    prefetch: (picture) => startDetached(measure(picture), 'Prefetching a picture'),
    clear(cachePath) {
      forgetAllOf(cachePath);
      return deleteAllOf(cachePath);
    },
  },
};

function Picture({placeholder, onLoad, onError, transition, accessibilityLabel = '', ...props}: PictureProps) {
  const source = Array.isArray(props.source) ? props.source[0] : props.source;
  const shown = useShown(source, onError);
  const shownPlaceholder = useShown(typeof placeholder === 'string' ? {uri: placeholder} : placeholder);
  // Only pictures that had to load fade in. Others would blink each time that their row is drawn again.
  const [wasAwaited] = useState(shown === undefined);
  // Without a source the library reports on the placeholder instead.
  const reports = shown !== undefined;
  return (
    <Image
      {...props}
      source={shown}
      placeholder={shownPlaceholder}
      accessibilityLabel={accessibilityLabel}
      transition={wasAwaited ? transition : undefined}
      draggable={false}
      loading='eager'
      onLoad={(event) => {
        if (reports) {
          onLoad?.({width: event.source.width, height: event.source.height});
        }
        if (reports && typeof source === 'object' && props.cachePolicy !== 'memory') {
          keepShown(source);
        }
      }}
      onError={(event) => {
        if (!reports) {
          return;
        }
        if (typeof source === 'object') {
          dropBroken(source, shown);
        }
        onError?.(event);
      }}
    />
  );
}

function SvgDocument({uri, headers, width, height, onError}: SvgDocumentProps) {
  const address = useShown({uri, headers, isSvg: true}, onError);
  const source = typeof address === 'string' ? {uri: address} : undefined;
  return <Picture source={source} contentFit='contain' style={{width, height}} onError={onError} />;
}

/** The source in a form that an `img` can show. Undefined while that is loading. */
function useShown(source: PictureSource | PictureFetch | undefined, onError?: (error: unknown) => void) {
  const request = typeof source === 'object' && needsFetch(source) ? source : undefined;
  const key = request && pictureKey(request);
  const known = request && knownPicture(request)?.address;
  const [fetched, setFetched] = useState({key, address: known});

  const fetchRequested = useEffectEvent((signal: AbortSignal) => request && fetchPicture(request, signal));
  const fail = useEffectEvent((error: unknown) => onError?.(error));
  useEffect(() => {
    const leaving = new AbortController();
    const {signal} = leaving;
    fetchRequested(signal)?.then(
      ({address}) =>
        !signal.aborted && setFetched((last) => (last.key === key && last.address === address ? last : {key, address})),
      (error: unknown) => !signal.aborted && fail(error),
    );
    // Without a reason, the browser would build an error with its stack for every face that scrolls out of sight.
    return () => leaving.abort(null);
  }, [key]);

  if (!request) {
    return typeof source === 'object' ? source.uri || undefined : source;
  }
  return (fetched.key === key && fetched.address) || known;
}

async function measure(request: PictureFetch) {
  const fetched = needsFetch(request) ? await fetchPicture(request) : undefined;
  const picture = document.createElement('img');
  await new Promise((resolve, reject) => {
    picture.onload = resolve;
    picture.onerror = () => reject(new Error('A picture could not be read'));
    picture.src = fetched?.address ?? request.uri;
  });
  return {width: picture.naturalWidth, height: picture.naturalHeight, mediaType: fetched?.mediaType};
}
