import type {SharedItem} from '@/platform/share_entry';
import {extractStartLink} from '@/utils/url/links';
import {isValidUrl} from '@/utils/url/parse';

export type SharedContent = {text: string; link: string; files: SharedItem[]};

/** Takes a link at the start out of the text, to show its page beside it. */
export function contentOf(items: readonly SharedItem[]): SharedContent {
  const text = items.find(({isString}) => isString)?.value ?? '';
  const start = extractStartLink(text);
  const link = isValidUrl(start) ? start : '';
  return {text: text.replace(link, ''), link, files: items.filter(({isString}) => !isString)};
}

export function messageOf({text, link}: Pick<SharedContent, 'text' | 'link'>): string {
  return [text, link].filter(Boolean).join('\n\n');
}
