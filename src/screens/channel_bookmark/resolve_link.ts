import {pageInfo} from '@/platform/http';
import {withTimeLimit} from '@/utils/promises';
import {parseUrl} from '@/utils/url/parse';
import {getUrlAfterRedirect} from '@/utils/url/redirects';
import {sanitizeUrl} from '@/utils/url/rewrite';

import type {BookmarkDraft} from './draft';

const TIME_LIMIT_MS = 12_000;

/**
 * The link without spaces around it, and without slashes after its path. Two links that give the same are duplicates.
 */
export function getComparableUrl(text: string): string {
  return text.trim().replace(/^[^?#]*/, (path) => path.replace(/(?<!\/)\/+$/, ''));
}

/** The bookmark for what the user typed, or nothing when no site answers there. */
export async function resolveLink(text: string): Promise<BookmarkDraft | undefined> {
  const url = await resolveBookmarkTargetUrl(text);
  if (!url) {
    return undefined;
  }
  const page = await withTimeLimit(pageInfo(url), TIME_LIMIT_MS).catch(() => undefined);
  return {link_url: url, display_name: page?.title || text, image_url: page?.favicon || page?.image || ''};
}

async function resolveBookmarkTargetUrl(text: string) {
  // When the site does not answer in time, the link is taken as it was typed.
  const url = await withTimeLimit(followLink(text), TIME_LIMIT_MS).catch(() => sanitizeUrl(text));
  return url && withTypedQuery(url, text);
}

async function followLink(text: string) {
  const secure = await getUrlAfterRedirect(text);
  const answer = 'error' in secure ? await getUrlAfterRedirect(text, {useHttp: true}) : secure;
  return 'error' in answer ? undefined : answer.url;
}

/** The site is asked without query and fragment. They still belong to the link, unless it led to another page. */
function withTypedQuery(url: string, text: string) {
  const pathOf = (link: string) => parseUrl(sanitizeUrl(link)).pathname;
  const {search, hash} = parseUrl(text);
  return pathOf(url) === pathOf(text) && !/[?#]/.test(url) ? url + search + hash : url;
}
