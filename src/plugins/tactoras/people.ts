import {useEffect} from 'react';
import {of} from 'rxjs';

import {fetchUserByIdBatched} from '@/actions/remote/user';
import {useOutage} from '@/components/use_outage';
import {useObserved, useObservedAll} from '@/database/hooks';
import {observeUser, queryUsersById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';

import {type AnyRun, runFields} from './fields';

/** Who works on the run, as far as they are stored. The others are fetched. */
export function useRunPeople(run: AnyRun) {
  const {serverUrl, database} = useServer();
  const {ownerUserId, participantIds} = runFields(run);
  const ids = [...new Set([ownerUserId, ...participantIds])].filter(Boolean).join();
  // A request that failed for want of a network is made again.
  const isReachable = !useOutage();
  const users = useObserved(() => queryUsersById(database, ids.split(',')).observe(), [database, ids]);
  useEffect(() => {
    const stored = new Set(users?.map(({id}) => id));
    if (users && isReachable) {
      ids
        .split(',')
        .filter((id) => id && !stored.has(id))
        .forEach((id) => fetchUserByIdBatched(serverUrl, id));
    }
  }, [serverUrl, ids, users, isReachable]);
  return {
    owner: users?.find(({id}) => id === ownerUserId),
    participants: users?.filter(({id}) => id !== ownerUserId) ?? [],
  };
}

/** Somebody of whom only the id is known, as soon as they are stored. The empty id is nobody's. */
export function usePerson(userId: string) {
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(
    () => ({user: userId ? observeUser(database, userId) : of(undefined)}),
    [database, userId],
  );
  const isMissing = Boolean(userId && stored && !stored.user);
  useEffect(() => {
    if (isMissing) {
      fetchUserByIdBatched(serverUrl, userId);
    }
  }, [serverUrl, userId, isMissing]);
  return stored?.user;
}
