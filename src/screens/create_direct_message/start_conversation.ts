import {defineMessages, type IntlShape} from 'react-intl';

import {makeDirectChannel, makeGroupChannel} from '@/actions/remote/direct_channel';
import {getUserById} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {alertErrorWithFallback} from '@/managers/alerts';
import {displayUsername} from '@/utils/user';

const failures = defineMessages({
  dm: {
    id: 'mobile.open_dm.error',
    defaultMessage: "We couldn't open a direct message with {displayName}. Please check your connection and try again.",
  },
  gm: {
    id: 'mobile.open_gm.error',
    defaultMessage: "We couldn't open a group message with those users. Please check your connection and try again.",
  },
});

export async function startConversation(
  {serverUrl, database}: {serverUrl: string; database: Database},
  intl: IntlShape,
  userIds: string[],
): Promise<void> {
  const isGroup = userIds.length > 1;
  const result = await (isGroup ? makeGroupChannel(serverUrl, userIds) : makeDirectChannel(serverUrl, userIds[0]));
  if ('error' in result) {
    const displayName = displayUsername(await getUserById(database, userIds[0]), intl.locale);
    alertErrorWithFallback(intl, result.error, isGroup ? failures.gm : failures.dm, {displayName});
  }
}
