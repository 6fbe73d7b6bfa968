import {useIntl} from 'react-intl';

import {useObserved} from '@/database/hooks';
import {observeIsMilitaryTime} from '@/database/queries/preference';
import {useServer} from '@/database/server_context';
import {deviceTimeZone} from '@/platform/locale';
import {getReadableTimestamp} from '@/utils/time';

/** Gives the user's time zone, whether they use a 24-hour clock, and the text for when a scheduled post goes out. */
export function useClock() {
  const intl = useIntl();
  const {database} = useServer();
  const isMilitaryTime = useObserved(() => observeIsMilitaryTime(database), [database]) ?? false;
  // `UserLocaleProvider` sets this zone by the user's settings.
  const zone = intl.timeZone || deviceTimeZone();
  const sendOn = (scheduledAt: number) =>
    intl.formatMessage(
      {id: 'channel_info.scheduled', defaultMessage: 'Send on {time}'},
      {time: getReadableTimestamp(scheduledAt, zone, isMilitaryTime, intl.locale)},
    );
  return {zone, isMilitaryTime, sendOn};
}
