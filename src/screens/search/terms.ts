import type {PostSearchResults, SearchParams} from '@/types/post';
import {type FileFilter, filterFileExtensions} from '@/utils/file/kinds';
import {convertSearchTermToRegex, parseSearchTerms, type SearchPattern} from '@/utils/search_terms';

export function getSearchParams(term: string, filter: FileFilter): SearchParams {
  const terms = [withStraightQuotes(term), filterFileExtensions(filter)].filter(Boolean).join(' ');
  return {terms, is_or_search: false, include_deleted_channels: true};
}

/** A phone's keyboard curls the quotes around a phrase. */
export function withStraightQuotes(term: string): string {
  return term.replace(/[“”]/g, '"');
}

/** Filters for people and channels of one team are useless in another. */
export function removeChannelAndUserFiltersFromString(text: string): string {
  return text.replace(/(?<!\S)-?(?:from|channel|in):\s?\S+/gi, '').trim();
}

export function withModifier(text: string, modifier: string): string {
  return text === '' || text.endsWith(' ') ? text + modifier : `${text} ${modifier}`;
}

/** The parts to highlight in each post. The server names the matching words, but would split up a phrase. */
export function highlightsFor(
  term: string,
  matches: PostSearchResults['matches'],
): (postId: string) => SearchPattern[] | undefined {
  if (matches && !/"[^"]*"/.test(term)) {
    const byPost = new Map(Object.entries(matches).map(([id, words]) => [id, words.map(convertSearchTermToRegex)]));
    return (postId) => byPost.get(postId);
  }
  const patterns = (parseSearchTerms(term) ?? []).sort((a, b) => b.length - a.length).map(convertSearchTermToRegex);
  return () => patterns;
}
