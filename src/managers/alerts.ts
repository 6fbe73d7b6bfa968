import {defineMessage, defineMessages, type IntlShape, type MessageDescriptor, type PrimitiveType} from 'react-intl';

import {HTTP_GONE} from '@/constants/network';
import {showAlert, type AlertButton} from '@/platform/alerts';
import {
  getErrorMessage,
  hasWordsForUser,
  isConnectionError,
  isErrorWithMessage,
  isErrorWithStatusCode,
  isFailure,
} from '@/utils/errors';

const TRANSPORT_FAILURE = 'Network request failed';

const messages = defineMessages({
  badChannel: {
    id: 'mobile.server_link.unreachable_channel.error',
    defaultMessage: 'This link belongs to a deleted channel or to a channel to which you do not have access.',
  },
  cancel: {id: 'mobile.post.cancel', defaultMessage: 'Cancel'},
  tryAgain: {id: 'mobile.post.failed_retry', defaultMessage: 'Try Again'},
  unknownUser: {
    id: 'mobile.server_link.unreachable_user.error',
    defaultMessage: "We can't redirect you to the DM. The user specified is unknown.",
  },
});

/** The title that `offeringRetry` shows for settings and other small changes. */
export const UNSAVED = defineMessage({
  id: 'mobile.request.unsaved.title',
  defaultMessage: "Your changes weren't saved",
});

export const JOIN_FAILED = {
  id: 'mobile.join_channel.error',
  defaultMessage: "We couldn't join the channel {displayName}.",
};

/** Resolves to the button object that was pressed, so buttons can carry values of the caller's. */
export function askUser<Button extends Omit<AlertButton, 'onPress'>>(
  title: string,
  text: string,
  buttons: [Button, ...Button[]],
): Promise<Button> {
  return new Promise((resolve) => {
    showAlert(
      title,
      text,
      buttons.map((button) => ({text: button.text, style: button.style, onPress: () => resolve(button)})),
    );
  });
}

/** A message without values, or a text that the caller has formatted. */
type Wording = MessageDescriptor | string;

/** Without `no`, that button is called "Cancel". */
type Question = {title: Wording; question: Wording; no?: Wording; yes: Wording; isDestructive?: boolean};

export async function askYesOrNo(
  intl: IntlShape,
  {title, question, no = messages.cancel, yes, isDestructive}: Question,
): Promise<boolean> {
  const text = (wording: Wording) => (typeof wording === 'string' ? wording : intl.formatMessage(wording));
  const {style} = await askUser(text(title), text(question), [
    {text: text(no), style: 'cancel'},
    {text: text(yes), style: isDestructive ? 'destructive' : 'default'},
  ]);
  return style !== 'cancel';
}

/**
 * Makes a change, and offers another try when it fails. For one that may fail after its screen has closed: the user
 * need not enter everything anew, unless somebody has removed what they changed. Gives the result of the last try.
 */
export async function offeringRetry<Result>(
  intl: IntlShape,
  title: Wording,
  change: () => Promise<Result>,
  {explanation = '', firstTry}: {explanation?: string; firstTry?: Promise<Result>} = {},
): Promise<Result> {
  const result = await (firstTry ?? change());
  if (!isFailure(result)) {
    return result;
  }
  const reason = hasWordsForUser(result.error) ? getErrorMessage(result.error, intl) : '';
  const question = [explanation, reason].filter(Boolean).join('\n\n');
  // A 404 may pass: a plugin gives it while it is being updated.
  if (isErrorWithStatusCode(result.error) && result.error.status_code === HTTP_GONE) {
    showAlert(typeof title === 'string' ? title : intl.formatMessage(title), question);
    return result;
  }
  return (await askYesOrNo(intl, {title, question, yes: messages.tryAgain}))
    ? offeringRetry(intl, title, change, {explanation})
    : result;
}

/** Shows the error's own text. If it has none, or the server was not reached, shows the caller's text. */
export function alertErrorWithFallback(
  intl: IntlShape,
  error: unknown,
  fallback: MessageDescriptor,
  values?: Record<string, PrimitiveType>,
  buttons?: AlertButton[],
): void {
  showAlert('', hasTellingText(error) ? getErrorMessage(error, intl) : intl.formatMessage(fallback, values), buttons);
}

export function errorBadChannel(intl: IntlShape): void {
  showAlert('', intl.formatMessage(messages.badChannel));
}

export function errorUnknownUser(intl: IntlShape): void {
  showAlert('', intl.formatMessage(messages.unknownUser));
}

function hasTellingText(error: unknown) {
  return isErrorWithMessage(error) && !['', TRANSPORT_FAILURE].includes(error.message) && !isConnectionError(error);
}
