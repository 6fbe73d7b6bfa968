import {useEffect, useRef} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';
import {firstValueFrom} from 'rxjs';

import {saveOwnPreference} from '@/actions/remote/preference';
import {General} from '@/constants/general';
import {Preferences} from '@/constants/preference';
import {getChannelById} from '@/database/queries/channel';
import {observeHasGMasDMFeature} from '@/database/queries/features';
import {observePreferenceAsBool} from '@/database/queries/preference';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {askUser} from '@/managers/alerts';
import {isReadingChannel} from '@/managers/reading';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {handsRest$} from '@/utils/hands';

const NOTICE = {category: Preferences.CATEGORIES.SYSTEM_NOTICE, name: Preferences.NOTICES.GM_AS_DM};

const messages = defineMessages({
  title: {id: 'system_notice.title.gm_as_dm', defaultMessage: 'Updates to Group Messages'},
  body: {
    id: 'system_noticy.body.gm_as_dm',
    defaultMessage:
      'You will now be notified for all activity in your group messages along with a notification badge for every new message. You can configure this in notification preferences for each group message.',
  },
  later: {id: 'system_notice.remind_me', defaultMessage: 'Remind Me Later'},
  never: {id: 'system_notice.dont_show', defaultMessage: "Don't Show Again"},
});

/** If the first channel of the screen is a group message, tells the user that these notify like direct messages. */
export function useGMasDMNotice(channelId: string): void {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const hasChecked = useRef(false);
  useEffect(() => {
    if (channelId && !hasChecked.current) {
      hasChecked.current = true;
      startDetached(showIfDue(intl, serverUrl, database, channelId), 'Telling about group messages');
    }
  }, [intl, serverUrl, database, channelId]);
}

async function showIfDue(intl: IntlShape, serverUrl: string, database: Database, channelId: string) {
  const [channel, hasFeature, isDismissed] = await Promise.all([
    getChannelById(database, channelId),
    firstValueFrom(observeHasGMasDMFeature(database)),
    firstValueFrom(observePreferenceAsBool(database, NOTICE.category, NOTICE.name)),
  ]);
  if (
    channel?.type !== General.GM_CHANNEL ||
    !hasFeature ||
    isDismissed ||
    EphemeralStore.noticeShown.has(NOTICE.name)
  ) {
    return;
  }
  await firstValueFrom(handsRest$);
  // If the user has left the channel meanwhile, a notice about groups would not fit what they see now.
  if (!isReadingChannel(serverUrl, channelId)) {
    return;
  }
  const {isForGood} = await askUser(intl.formatMessage(messages.title), intl.formatMessage(messages.body), [
    {text: intl.formatMessage(messages.later), isForGood: false},
    {text: intl.formatMessage(messages.never), isForGood: true},
  ]);
  EphemeralStore.noticeShown.add(NOTICE.name);
  if (isForGood) {
    await saveOwnPreference(serverUrl, {...NOTICE, value: 'true'});
  }
}
