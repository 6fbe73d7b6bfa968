import {useMemo} from 'react';

import {useServerUrl} from '@/database/server_context';
import {
  AnimatedPicture,
  Picture,
  PictureBackground,
  SvgDocument,
  type AnimatedPictureProps,
  type PictureAddress,
  type PictureBackgroundProps,
  type PictureProps,
  type SvgDocumentProps,
} from '@/platform/images';
import {urlSafeBase64Encode} from '@/utils/ids';

import {pictureAddress, pictureHeaders} from './picture_headers';

/** The key under which the picture is kept for the current server: see `imageCacheId`. */
type Cached = {id?: string};
type Sources = Pick<PictureProps, 'source' | 'placeholder'>;

export type CachedImageProps = PictureProps &
  Cached & {
    /** Where the picture is not the current server's. */
    serverUrl?: string;
  };

/** Draws every picture that comes from a server or from the network. */
export function CachedImage({id, serverUrl, ...props}: CachedImageProps) {
  return <Picture {...props} {...useSources(id, props, true, serverUrl)} />;
}

export function CachedImageAnimated({id, ...props}: AnimatedPictureProps & Cached) {
  return <AnimatedPicture {...props} {...useSources(id, props, true)} />;
}

/** Draws its children over the picture, and never sends the session. */
export function CachedImageBackground({id, ...props}: PictureBackgroundProps & Cached) {
  return <PictureBackground {...props} {...useSources(id, props, false)} />;
}

export function SvgImage({uri, ...props}: Omit<SvgDocumentProps, 'headers'>) {
  const serverUrl = useServerUrl();
  const headers = useMemo(() => pictureHeaders(serverUrl, uri), [serverUrl, uri]);
  return <SvgDocument {...props} uri={pictureAddress(serverUrl, uri)} headers={headers} />;
}

function useSources(
  id: string | undefined,
  {source, placeholder}: Sources,
  withSession: boolean,
  ownServerUrl?: string,
): Sources {
  const currentServerUrl = useServerUrl();
  const serverUrl = ownServerUrl ?? currentServerUrl;
  const cachePath = useMemo(() => urlSafeBase64Encode(serverUrl), [serverUrl]);

  return useMemo(() => {
    const prepare = (address: PictureAddress, cacheKey?: string): PictureAddress => ({
      ...address,
      uri: pictureAddress(serverUrl, address.uri),
      ...(withSession && {headers: pictureHeaders(serverUrl, address.uri, address.headers)}),
      ...(cacheKey && address.uri ? {cacheKey, cachePath} : undefined),
    });
    return {
      source: isAddress(source) ? prepare(source, id) : source,
      placeholder: isAddress(placeholder) ? prepare(placeholder, id && `${id}-thumb`) : placeholder,
    };
  }, [id, source, placeholder, withSession, serverUrl, cachePath]);
}

function isAddress(source: Sources['source' | 'placeholder']): source is PictureAddress {
  return typeof source === 'object' && !Array.isArray(source);
}
