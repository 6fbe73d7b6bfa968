import type {IntlShape} from 'react-intl';

import {askUser} from '@/managers/alerts';

/** A system admin can join any private channel, but must not do so unknowingly by following a link. */
export async function privateChannelJoinPrompt(channel: string, intl: IntlShape): Promise<{join: boolean}> {
  const {join} = await askUser(
    intl.formatMessage({id: 'permalink.show_dialog_warn.title', defaultMessage: 'Join private channel'}),
    intl.formatMessage(
      {
        id: 'permalink.show_dialog_warn.description',
        defaultMessage:
          'You are about to join {channel} without explicitly being added by the channel admin. Are you sure you wish to join this private channel?',
      },
      {channel},
    ),
    [
      {text: intl.formatMessage({id: 'permalink.show_dialog_warn.cancel', defaultMessage: 'Cancel'}), join: false},
      {text: intl.formatMessage({id: 'permalink.show_dialog_warn.join', defaultMessage: 'Join'}), join: true},
    ],
  );
  return {join};
}
