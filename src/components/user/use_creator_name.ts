import {useEffect} from 'react';
import {useIntl} from 'react-intl';
import {map} from 'rxjs';

import {fetchChannelCreator} from '@/actions/remote/channel';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {startDetached} from '@/utils/detached';
import {displayUsername} from '@/utils/user';

/** Empty while the creator is not known. */
export function useCreatorName({id, creatorId}: ChannelModel): string | undefined {
  const {locale} = useIntl();
  const {serverUrl, database} = useServer();
  const name = useObserved(
    () => observeUser(database, creatorId).pipe(map((user) => (user ? displayUsername(user, locale) : ''))),
    [database, creatorId, locale],
  );
  const isMissing = Boolean(creatorId) && name === '';
  useEffect(() => {
    if (isMissing) {
      startDetached(fetchChannelCreator(serverUrl, id), "Fetching a channel's creator");
    }
  }, [isMissing, serverUrl, id]);
  return name;
}
