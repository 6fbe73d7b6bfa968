import {pictureCache} from '@/platform/images';
import {getExtensionFromMime} from '@/utils/file/mime';
import {urlSafeBase64Encode} from '@/utils/ids';
import {unique} from '@/utils/lists';
import {removeImageProxyForKey} from '@/utils/markdown';
import {settled} from '@/utils/promises';
import {isParsableUrl} from '@/utils/url/parse';

import {changeDraft, type DraftPlace} from './draft_change';

const MARKDOWN_IMAGE = /!\[.*?\]\(([a-z][a-z\d+.-]*:\/\/[^\s()<>]+(?:\([^\s()<>]+\))*)\)/gi;
const EXTENSION = /\.(\w+)(?:\?|$)/;

/**
 * Stores the sizes of linked pictures, which the list of drafts needs before they have loaded. The server measures them
 * once the message is sent. Those that cannot be loaded are left out.
 */
export async function updateDraftMarkdownImageMetadata(place: DraftPlace, message: string): Promise<void> {
  const measured = await parseMarkdownImages(place.serverUrl, message);
  if (measured.length > 0) {
    const images = Object.fromEntries(measured.map((image) => [image.url, image]));
    await changeDraft('updateDraftMarkdownImageMetadata', place, (draft) =>
      draft ? {metadata: {...draft.metadata, images}} : 'keep',
    );
  }
}

function parseMarkdownImages(serverUrl: string, message: string) {
  const urls = unique(Array.from(message.matchAll(MARKDOWN_IMAGE), ([, url]) => url)).filter(isParsableUrl);
  return settled(urls.map((url) => getImageMetadata(serverUrl, url)));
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
