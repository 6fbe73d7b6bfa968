import {getViewPortWidth} from './images';
import {extractFilenameFromUrl, parseUrl, safeDecodeURIComponent} from './url/parse';

type Size = {width: number; height: number};

/** A width or height of 0 means that it is not known. */
export function getMarkdownImageSize(
  isReplyPost: boolean,
  isTablet: boolean,
  writtenSize: Partial<Size> = {},
  knownSize: Partial<Size> = {},
  layoutWidth?: number,
  layoutHeight?: number,
): Size {
  const {width, height} = writtenSize;
  const natural = knownSize.width && knownSize.height ? {width: knownSize.width, height: knownSize.height} : undefined;
  const aspect = natural ? natural.width / natural.height : 1;
  if (width) {
    return {width, height: height || width / aspect};
  }
  if (height) {
    return {width: height * aspect, height};
  }
  if (natural) {
    return natural;
  }
  const available = layoutWidth || getViewPortWidth(isReplyPost, isTablet);
  return {width: available, height: layoutHeight || available};
}

/** The key of an image in a post's metadata: its own address, also when it is loaded through the server's proxy. */
export function removeImageProxyForKey(url: string): string {
  const proxied = new URLSearchParams(parseUrl(url).search).get('url');
  return proxied ? safeDecodeURIComponent(proxied) : url;
}

/** Whether an image of a message is an SVG, by what the server has found or by its name. */
export function isSvgImage(metadata: {format?: string} | undefined, url: string): boolean {
  return metadata?.format === 'svg' || /\.svg$/i.test(extractFilenameFromUrl(removeImageProxyForKey(url)));
}
