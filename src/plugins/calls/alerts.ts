/*
 * Words and shows the alerts about calls. The end of a call is explained by looking up its reason,
 * and a reason without its own wording falls back to the general error alert. Titles, texts and
 * buttons are translated at the moment of showing, with the `intl` that the caller passes in.
 */
import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

import {showAlert} from '@/platform/alerts';
import {getErrorMessage} from '@/utils/errors';

import {callLostErr, hostRemovedErr, userLeftChannelErr, userRemovedFromChannelErr} from './in_call';

/**
 * Declared outside any component, so these are only descriptors, and nothing is translated until
 * an alert is shown.
 */
const messages = defineMessages({
  dismiss: {id: 'mobile.calls_dismiss', defaultMessage: 'Dismiss'},
  lost: {id: 'mobile.calls_connection_lost', defaultMessage: 'The connection to the call was lost.'},
  ended: {id: 'mobile.calls_call_ended', defaultMessage: 'Call ended'},
  noMicrophone: {
    id: 'mobile.calls_no_microphone',
    defaultMessage: 'Your microphone could not be opened, so you can only listen.',
  },
  notUnmuted: {
    id: 'mobile.calls_unmute_failed',
    defaultMessage: 'Your microphone could not be turned on. Please try again.',
  },
  okay: {id: 'mobile.calls_okay', defaultMessage: 'Okay'},
  removed: {id: 'mobile.calls_removed_alert_body', defaultMessage: 'The host removed you from the call.'},
  removedTitle: {id: 'mobile.calls_removed_alert_title', defaultMessage: 'You were removed from the call'},
  requestTitle: {id: 'mobile.calls_request_title', defaultMessage: 'Calls is not currently enabled'},
  request: {
    id: 'mobile.calls_request_message',
    defaultMessage:
      'Calls are currently running in test mode and only system admins can start them. Reach out directly to your system admin for assistance',
  },
  userLeft: {
    id: 'mobile.calls_user_left_channel_error_message',
    defaultMessage: 'You have left the channel, and have been disconnected from the call.',
  },
  userLeftTitle: {id: 'mobile.calls_user_left_channel_error_title', defaultMessage: 'You left the channel'},
  userRemoved: {
    id: 'mobile.calls_user_removed_from_channel_error_message',
    defaultMessage: 'You have been removed from the channel, and have been disconnected from the call.',
  },
  userRemovedTitle: {
    id: 'mobile.calls_user_removed_from_channel_error_title',
    defaultMessage: 'You were removed from channel',
  },
});

/**
 * The order matches the last parameters of `show`, into which a wording is spread.
 */
type Wording = [title: MessageDescriptor, text: MessageDescriptor, button?: MessageDescriptor];

/**
 * The keys are the error objects themselves, compared by identity. Whoever ends a call must pass
 * on the very same object: a new error with the text "user has left channel" would not be found.
 */
const ENDS = new Map<Error, Wording>([
  [callLostErr, [messages.ended, messages.lost]],
  [hostRemovedErr, [messages.removedTitle, messages.removed, messages.dismiss]],
  [userLeftChannelErr, [messages.userLeftTitle, messages.userLeft]],
  [userRemovedFromChannelErr, [messages.userRemovedTitle, messages.userRemoved]],
]);

/**
 * Takes any error. For `hostRemovedErr` the user reads that the host removed them, with a button
 * to dismiss, while an unlisted error appears under the title "Error".
 */
export function alertEndOfCall(reason: Error, intl: IntlShape): void {
  const wording = ENDS.get(reason);
  if (wording) {
    show(intl, ...wording);
  } else {
    // Reached for reasons such as a failure of the network, whose text comes from
    // `getErrorMessage`.
    errorAlert(reason, intl);
  }
}

export function contactAdminAlert(intl: IntlShape): void {
  show(intl, messages.requestTitle, messages.request, messages.okay);
}

export function noMicrophoneAlert(intl: IntlShape): void {
  // The title is left empty, because the text says everything. The call goes on, with the user
  // only listening.
  showAlert('', intl.formatMessage(messages.noMicrophone));
}

export function unmuteFailedAlert(intl: IntlShape): void {
  showAlert('', intl.formatMessage(messages.notUnmuted));
}

/**
 * The limit is put into the text in place of `{maxParticipants}`, so a limit of 8 reads "The
 * maximum number of participants per call is 8."
 */
export function showLimitRestrictedAlert(maxParticipants: number | undefined, intl: IntlShape): void {
  showAlert(
    intl.formatMessage({id: 'mobile.calls_participant_limit_title_GA', defaultMessage: 'This call is at capacity'}),
    intl.formatMessage(
      {
        id: 'mobile.calls_limit_msg',
        defaultMessage:
          'The maximum number of participants per call is {maxParticipants}. Contact your System Admin to increase the limit.',
      },
      {maxParticipants},
    ),
    [{text: intl.formatMessage({id: 'mobile.calls_ok', defaultMessage: 'Okay'}), style: 'cancel'}],
  );
}

/**
 * Accepts a value of any type, as caught errors are unknown, and leaves it to `getErrorMessage` to
 * find a text.
 */
export function errorAlert(error: unknown, intl: IntlShape): void {
  showAlert(
    intl.formatMessage({id: 'mobile.calls_error_title', defaultMessage: 'Error'}),
    getErrorMessage(error, intl),
  );
}

function show(
  {formatMessage}: IntlShape,
  title: MessageDescriptor,
  text: MessageDescriptor,
  button?: MessageDescriptor,
) {
  // Without a button descriptor the third argument is undefined, which leaves the choice of
  // buttons to `showAlert`. A given button only has a text and no action of its own.
  showAlert(formatMessage(title), formatMessage(text), button && [{text: formatMessage(button)}]);
}
