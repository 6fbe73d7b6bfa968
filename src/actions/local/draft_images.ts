import {pictureCache} from '@/platform/images';
import type {PostImage} from '@/types/post';
import {getExtensionFromMime} from '@/utils/file/mime';
import {urlSafeBase64Encode} from '@/utils/ids';
import {unique} from '@/utils/lists';
import {removeImageProxyForKey} from '@/utils/markdown';
import {settled} from '@/utils/promises';
import {isParsableUrl} from '@/utils/url/parse';

import {changeDraft, type DraftPlace} from './draft_change';

/** The keys are the addresses as they stand in the text. */
export type ImageMetadata = Record<string, PostImage & {url: string}>;

const MARKDOWN_IMAGE = /!\[.*?\]\(([a-z][a-z\d+.-]*:\/\/[^\s()<>]+(?:\([^\s()<>]+\))*)\)/gi;
const EXTENSION = /\.(\w+)(?:\?|$)/;

/** Stores the sizes of linked pictures, which the list of drafts needs before they have loaded. */
export async function measureDraftImages(place: DraftPlace, message: string): Promise<void> {
  const imageMetadata: ImageMetadata = {};
  await parseMarkdownImages(place.serverUrl, message, imageMetadata);
  if (Object.keys(imageMetadata).length > 0) {
    await updateDraftMarkdownImageMetadata({...place, imageMetadata});
  }
}

/** Measures the pictures that a message links to, as the server does once it is sent. Leaves out those that fail. */
export async function parseMarkdownImages(serverUrl: string, message: string, imageMetadata: ImageMetadata) {
  const urls = unique(Array.from(message.matchAll(MARKDOWN_IMAGE), ([, url]) => url)).filter(isParsableUrl);
  for (const image of await settled(urls.map((url) => getImageMetadata(serverUrl, url)))) {
    imageMetadata[image.url] = image;
  }
}

export function updateDraftMarkdownImageMetadata({
  imageMetadata,
  ...place
}: DraftPlace & {imageMetadata: ImageMetadata}) {
  return changeDraft('updateDraftMarkdownImageMetadata', place, (draft) =>
    draft ? {metadata: {...draft.metadata, images: imageMetadata}, updateAt: Date.now()} : 'keep',
  );
}

async function getImageMetadata(serverUrl: string, url: string) {
  const {width, height, mediaType} = await pictureCache.load({
    url,
    cacheKey: `uid-${urlSafeBase64Encode(removeImageProxyForKey(url))}`,
    cacheFolder: urlSafeBase64Encode(serverUrl),
  });
  const format = mediaType ? getExtensionFromMime(mediaType) : EXTENSION.exec(url)?.[1];
  return {url, width, height, format, frame_count: 1};
}
