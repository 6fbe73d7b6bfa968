import {use, useEffect, useMemo} from 'react';
import {of} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {ServerContext, useServerUrl} from '@/database/server_context';
import {watchForFreeze} from '@/managers/launch/reopening';
import {
  Picture,
  PictureBackground,
  SvgDocument,
  type PictureAddress,
  type PictureBackgroundProps,
  type PictureProps,
  type SvgDocumentProps,
} from '@/platform/images';
import {urlSafeBase64Encode} from '@/utils/ids';

import {useAttempts} from '../use_attempts';
import {maybeProxied, pictureAddress, pictureHeaders} from './picture_headers';

/** `id` is the key under which the server's picture is cached: see `imageCacheId`. By default, it is the address. */
type Cached = {id?: string};
type Sources = Pick<PictureProps, 'source' | 'placeholder'>;

export type CachedImageProps = PictureProps &
  Cached & {
    /** The server of the picture, if it is not the current one. */
    serverUrl?: string;
  };

/** Draws every picture that comes from a server or from the network. */
export function CachedImage({id, serverUrl, ...props}: CachedImageProps) {
  const {attempt, noteFailure} = useAttempts();
  return (
    <Picture
      key={attempt}
      {...props}
      {...useSources(id, props, {withSession: true, ownServerUrl: serverUrl})}
      onError={(error) => {
        noteFailure();
        props.onError?.(error);
      }}
    />
  );
}

/** Draws its children over the picture. Unlike `CachedImage`, it never sends the session. */
export function CachedImageBackground({id, ...props}: Omit<PictureBackgroundProps, 'onError'> & Cached) {
  const {attempt, noteFailure} = useAttempts();
  return <PictureBackground key={attempt} {...props} {...useSources(id, props)} onError={noteFailure} />;
}

export function SvgImage({uri, ...props}: Omit<SvgDocumentProps, 'headers'>) {
  const serverUrl = useServerUrl();
  const hasProxy = useImageProxy(maybeProxied(serverUrl, uri));
  const address = pictureAddress(serverUrl, uri, hasProxy);
  const headers = useMemo(() => pictureHeaders(serverUrl, address), [serverUrl, address]);
  return hasProxy === undefined ? null : <SvgDocument {...props} uri={address} headers={headers} />;
}

function useSources(
  id: string | undefined,
  {source, placeholder}: Sources,
  {withSession = false, ownServerUrl}: {withSession?: boolean; ownServerUrl?: string} = {},
): Sources {
  const currentServerUrl = useServerUrl();
  const serverUrl = ownServerUrl ?? currentServerUrl;
  const cachePath = useMemo(() => urlSafeBase64Encode(serverUrl), [serverUrl]);
  const foreign = [source, placeholder].filter(isAddress).find(({uri}) => maybeProxied(serverUrl, uri))?.uri;
  const hasProxy = useImageProxy(foreign !== undefined);
  useEffect(() => {
    // A picture from another host may be an SVG drawing. Even a tiny one can freeze the app, and again at each start.
    if (foreign) {
      watchForFreeze();
    }
  }, [foreign]);

  return useMemo(() => {
    const prepare = (address: PictureAddress, cacheKey?: string): PictureAddress => {
      const uri = pictureAddress(serverUrl, address.uri, hasProxy);
      return {
        ...address,
        uri,
        ...((withSession || uri !== address.uri) && {headers: pictureHeaders(serverUrl, uri, address.headers)}),
        ...(address.uri && {cacheKey, cachePath}),
      };
    };
    if (hasProxy === undefined) {
      return {source: undefined, placeholder: undefined};
    }
    return {
      source: isAddress(source) ? prepare(source, id) : source,
      placeholder: isAddress(placeholder) ? prepare(placeholder, id && `${id}-thumb`) : placeholder,
    };
  }, [id, source, placeholder, withSession, serverUrl, cachePath, hasProxy]);
}

/** Whether the server loads foreign pictures itself, to hide the reader from their hosts; `undefined` until known. */
function useImageProxy(isNeeded: boolean): boolean | undefined {
  const database = use(ServerContext)?.database;
  return useObserved(
    () => (database && isNeeded ? observeConfigBooleanValue(database, 'HasImageProxy') : of(false)),
    [database, isNeeded],
  );
}

function isAddress(source: Sources['source' | 'placeholder']): source is PictureAddress {
  return typeof source === 'object' && !Array.isArray(source);
}
