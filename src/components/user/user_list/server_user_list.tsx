import {LoadFailed} from '@/components/states/load_failed';
import {General} from '@/constants/general';
import type {RawUser} from '@/types/user';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {usePages} from '@/utils/hooks/use_pages';
import {pageOf} from '@/utils/pages';
import {filterProfilesMatchingTerm} from '@/utils/user_search';

import {UserList, type UserListProps} from '.';

/** Makes the filter for the matches of a search. People whom the filter adds to `exactMatches` are listed first. */
export type CreateFilter = (exactMatches: RawUser[], term: string) => (user: RawUser) => boolean;

type Props = Pick<
  UserListProps,
  'term' | 'selectedIds' | 'handleSelectProfile' | 'location' | 'maxSelected' | 'customSection' | 'testID'
> & {
  /** Pages count from 0, and an empty page is the last one. Both functions return `undefined` if they fail. */
  fetchFunction: (page: number) => Promise<RawUser[] | undefined>;
  searchFunction: (term: string) => Promise<RawUser[] | undefined>;
  createFilter: CreateFilter;
};

/** Lists the people on the server page by page, or those whom a search finds. */
export function ServerUserList({fetchFunction, searchFunction, createFilter, term, ...props}: Props) {
  const pages = usePages(async (page) => pageOf(await fetchFunction(page)));
  const search = useDelayedSearch({
    term: term || undefined,
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    search: searchFunction,
  });

  function matches() {
    const found = filterProfilesMatchingTerm(search.result ?? [], term);
    const candidates = found.length > 0 ? found : filterProfilesMatchingTerm(pages.items, term);
    const exactMatches: RawUser[] = [];
    const others = candidates.filter(createFilter(exactMatches, term));
    return [...exactMatches, ...others];
  }

  const profiles = term ? matches() : pages.items;
  const loading = term ? search.isLoading : pages.isLoading;
  const hasFailed = term ? search.hasFailed : pages.hasFailed;
  if (hasFailed && !loading && profiles.length === 0) {
    return <LoadFailed onRetry={term ? search.retry : pages.fetchMore} />;
  }
  return <UserList {...props} term={term} profiles={profiles} loading={loading} fetchMore={pages.fetchMore} />;
}
