import {useIntl} from 'react-intl';
import {map} from 'rxjs';

import {useObservedAll} from '@/database/hooks';
import {observeIsMilitaryTime} from '@/database/queries/preference';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {getReadableTimestamp} from '@/utils/time';
import {userZone} from '@/utils/timezone';

/** How the user reads times, and the words for when a scheduled post goes out. */
export function useClock() {
  const intl = useIntl();
  const {database} = useServer();
  const {zone = userZone(), isMilitaryTime = false} =
    useObservedAll(
      () => ({
        zone: observeCurrentUser(database).pipe(map((user) => userZone(user?.timezone))),
        isMilitaryTime: observeIsMilitaryTime(database),
      }),
      [database],
    ) ?? {};
  const sendOn = (scheduledAt: number) =>
    intl.formatMessage(
      {id: 'channel_info.scheduled', defaultMessage: 'Send on {time}'},
      {time: getReadableTimestamp(scheduledAt, zone, isMilitaryTime, intl.locale)},
    );
  return {zone, isMilitaryTime, sendOn};
}
