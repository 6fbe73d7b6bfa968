import type {IntlShape} from 'react-intl';

import {switchToGlobalThreads} from '@/actions/local/team_screen';
import {enterChannel} from '@/actions/remote/channel_join';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {makeDirectChannel} from '@/actions/remote/direct_channel';
import type {Entry} from '@/components/conversation_search/entries';
import type {UserModel} from '@/database/models/user';
import {JOIN_FAILED} from '@/managers/alerts';
import {showAlert} from '@/platform/alerts';
import type {RawChannel} from '@/types/channel';
import {displayUsername} from '@/utils/user';

/** Opens the conversation, which closes this screen. If it cannot be joined or created, the screen stays. */
export function openEntry(
  serverUrl: string,
  intl: IntlShape,
  entry: Entry,
  close: () => Promise<unknown>,
): Promise<unknown> {
  switch (entry.kind) {
    case 'threads':
      return close().then(() => switchToGlobalThreads(serverUrl));
    case 'joined':
      return switchToChannelById(serverUrl, entry.id);
    case 'person':
      return openDirectChannel(serverUrl, intl, entry.user);
    case 'unjoined':
      return joinAndOpen(serverUrl, intl, entry.channel);
  }
}

async function openDirectChannel(serverUrl: string, intl: IntlShape, user: UserModel) {
  const result = await makeDirectChannel(serverUrl, user.id);
  if ('error' in result) {
    const displayName = displayUsername(user, intl.locale);
    showAlert(
      '',
      intl.formatMessage(
        {id: 'mobile.direct_message.error', defaultMessage: "We couldn't open a DM with {displayName}."},
        {displayName},
      ),
    );
  }
}

async function joinAndOpen(serverUrl: string, intl: IntlShape, channel: RawChannel) {
  const result = await enterChannel(serverUrl, channel.id, {skipLastUnread: true});
  if ('error' in result) {
    showAlert('', intl.formatMessage(JOIN_FAILED, {displayName: channel.display_name}));
  }
}
