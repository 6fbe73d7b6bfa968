import {invalid} from '../http/errors';
import {fold} from './words';

type FilterName = 'from' | 'in' | 'on' | 'before' | 'after' | 'ext';

export type Search = {
  filters: {name: string; value: string; isExcluded: boolean}[];
  terms: {text: string; pattern: RegExp; isExcluded: boolean}[];
  isAnyEnough: boolean;
};

/** A minus, then a filter with its value, a "phrase" or a word. */
const TOKEN = /(-?)(?:(from|in|channel|on|before|after|ext):\s*(\S+)|"([^"]+)"|([^\s"]+))/gi;

export function parseSearch(text: string, {isAnyEnough}: Pick<Search, 'isAnyEnough'>): Search {
  const search: Search = {filters: [], terms: [], isAnyEnough};
  for (const [, minus, filter, value, phrase, word] of text.matchAll(TOKEN)) {
    const isExcluded = minus === '-';
    if (filter) {
      search.filters.push({name: filter.toLowerCase().replace('channel', 'in'), value, isExcluded});
    } else {
      const term = phrase ?? word;
      search.terms.push({text: term.replace(/\*$/, ''), pattern: patternOf(term), isExcluded});
    }
  }
  if (search.filters.length + search.terms.length === 0) {
    throw invalid('terms');
  }
  return search;
}

/** Whether one of the filters with this name fits, and none of the excluding ones. */
export function passes({filters}: Search, name: FilterName, fits: (value: string) => boolean): boolean {
  const wanted = filters.filter((filter) => filter.name === name && !filter.isExcluded);
  return (
    (wanted.length === 0 || wanted.some(({value}) => fits(value))) &&
    !filters.some((filter) => filter.name === name && filter.isExcluded && fits(filter.value))
  );
}

/** The terms that the text holds, or nothing when it does not match. */
export function findWords({terms, isAnyEnough}: Search, text: string): string[] | undefined {
  const folded = fold(text);
  const held = terms.filter(({pattern}) => pattern.test(folded));
  const wanted = terms.filter(({isExcluded}) => !isExcluded).length;
  const isHit = !held.some(({isExcluded}) => isExcluded) && held.length >= (isAnyEnough ? Math.min(wanted, 1) : wanted);
  return isHit ? held.map((term) => term.text) : undefined;
}

/** Whole words, or with a star behind the term, words that begin so. */
function patternOf(term: string): RegExp {
  const literal = fold(term.replace(/\*$/, '')).replace(/[.*+?^${}()|[\]\\/]/g, '\\$&');
  return new RegExp(`(?<![\\p{L}\\p{N}])${literal}${term.endsWith('*') ? '' : '(?![\\p{L}\\p{N}])'}`, 'u');
}
