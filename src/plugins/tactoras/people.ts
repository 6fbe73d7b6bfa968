import {useEffect} from 'react';

import {fetchUserByIdBatched} from '@/actions/remote/user';
import {useIsReachable} from '@/components/use_outage';
import {useObserved} from '@/database/hooks';
import {queryUsersById} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {unique} from '@/utils/lists';

import {type AnyRun, runFields} from './fields';

export function peopleIdsOf(run: AnyRun): string[] {
  const {ownerUserId, participantIds} = runFields(run);
  return unique([ownerUserId, ...participantIds]).filter(Boolean);
}

/** The people of the run, as far as they are stored. The others are fetched. */
export function useRunPeople(run: AnyRun) {
  const {database} = useServer();
  const {ownerUserId} = runFields(run);
  const ids = peopleIdsOf(run);
  const users = useObserved(() => queryUsersById(database, ids).observe(), [database, ids.join()]);
  useFetchedPeople(users ? ids.filter((userId) => users.every(({id}) => id !== userId)) : []);
  return {
    owner: users?.find(({id}) => id === ownerUserId),
    participants: users?.filter(({id}) => id !== ownerUserId) ?? [],
  };
}

/** Fetches users who are not stored yet. Tries again when the server can be reached again. */
export function useFetchedPeople(unknownIds: readonly string[]): void {
  const serverUrl = useServerUrl();
  const isReachable = useIsReachable();
  const ids = unique(unknownIds).join();
  useEffect(() => {
    if (isReachable && ids) {
      ids.split(',').forEach((id) => fetchUserByIdBatched(serverUrl, id));
    }
  }, [serverUrl, ids, isReachable]);
}
