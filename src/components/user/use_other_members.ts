import {useEffect} from 'react';

import {fetchProfilesInChannel} from '@/actions/remote/channel_profiles';
import {useObserved, useObservedAll} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeChannelMembers} from '@/database/queries/channel';
import {observeCurrentUserId} from '@/database/queries/system';
import {queryUsersById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {startDetached} from '@/utils/detached';

/** The other members of a direct or group message. They are fetched if none is stored. */
export function useOtherMembers(channelId: string): UserModel[] {
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(
    () => ({myId: observeCurrentUserId(database), members: observeChannelMembers(database, channelId)}),
    [database, channelId],
  );
  const myId = stored?.myId;
  const otherIds = stored?.members.map(({userId}) => userId).filter((userId) => userId !== myId);
  const areOthersMissing = otherIds?.length === 0;
  useEffect(() => {
    if (areOthersMissing) {
      startDetached(
        fetchProfilesInChannel(serverUrl, channelId, {excludedUserId: myId}),
        'Fetching the members of a conversation',
      );
    }
  }, [areOthersMissing, serverUrl, channelId, myId]);
  return useObserved(() => queryUsersById(database, otherIds ?? []).observe(), [database, otherIds?.join()]) ?? [];
}
