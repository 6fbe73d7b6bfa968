import {General} from '@/constants/general';

import {userFields, type AnyUser} from './fields';
import {unique} from './lists';
import {matchesWordPrefix} from './search_words';

/** The users in whose names or e-mail address a word starts with the term. */
export function filterProfilesMatchingTerm<T extends AnyUser>(users: readonly T[], term: string): T[] {
  const wanted = term.replace(/^@/, '');
  return users.filter((user) => {
    const {username, firstName, lastName, nickname, email} = userFields(user);
    const usernameTails = getSuggestionsSplitByMultiple(username, General.AUTOCOMPLETE_SPLIT_CHARACTERS);
    return matchesWordPrefix([...usernameTails, `${firstName} ${lastName}`, nickname, email], wanted);
  });
}

function getSuggestionsSplitByMultiple(term: string, separators: readonly string[]): string[] {
  return unique(separators.flatMap((separator) => getSuggestionsSplitBy(term, separator)));
}

/** For "a.b.c" and the dot: "a.b.c", ".b.c", "b.c", ".c", "c". */
function getSuggestionsSplitBy(term: string, separator: string): string[] {
  return term.split(separator).flatMap((_, index, pieces) => {
    const tail = pieces.slice(index).join(separator);
    return index === 0 || separator === ' ' ? tail : [separator + tail, tail];
  });
}
