import {defineMessage, type IntlShape, type MessageDescriptor} from 'react-intl';

import {HTTP_NOT_IMPLEMENTED, HTTP_TOO_MANY_REQUESTS, HTTP_UNAUTHORIZED} from '@/constants/network';

import {isStorageFull} from './database_errors';
import {ensureString, isRecord, isString} from './type_tests';

const UNKNOWN_ERROR = defineMessage({id: 'mobile.error.unknown', defaultMessage: 'An unknown error occurred.'});
export const STORAGE_FULL = defineMessage({
  id: 'mobile.error.storage_full',
  defaultMessage: 'Your device has no storage left: free some up, and the app goes on by itself.',
});
const MAX_CAUSES = 3;

/** An error with a message that can be translated. */
type LocalizedError = {intl: MessageDescriptor & {values?: Record<string, string | number>}};

/** What to show a user: the error's translated text, else its own words, else a general sentence. */
export function getErrorMessage(error: unknown, intl?: IntlShape): string {
  if (intl && isStorageFull(error)) {
    return intl.formatMessage(STORAGE_FULL);
  }
  if (intl && isLocalizedError(error)) {
    const {values, ...descriptor} = error.intl;
    return intl.formatMessage(descriptor, values);
  }
  return ownMessage(error) || (intl?.formatMessage(UNKNOWN_ERROR) ?? UNKNOWN_ERROR.defaultMessage);
}

/** The error's own words, followed by those of what caused it. Empty when it has none. */
export function getFullErrorMessage(error: unknown): string {
  const messages = new Set([ownMessage(error)]);
  let cause = causeOf(error);
  for (let depth = 0; cause && depth < MAX_CAUSES; depth++) {
    messages.add(ownMessage(cause));
    cause = causeOf(cause);
  }
  return [...messages].filter(Boolean).join('; ');
}

/** Whether the answer of some work is that of an action which has failed. */
export function isFailure(answer: unknown): answer is {error: unknown} {
  return isRecord(answer) && 'error' in answer;
}

export function isErrorWithMessage(error: unknown): error is {message: string} {
  return isRecord(error) && isString(error.message);
}

export function isErrorWithStatusCode(error: unknown): error is {status_code: number} {
  return isRecord(error) && typeof error.status_code === 'number';
}

export function isErrorWithUrl(error: unknown): error is {url: string} {
  return isRecord(error) && isString(error.url);
}

export function isServerError(error: unknown): error is {server_error_id: string; message?: string} {
  return isRecord(error) && Boolean(ensureString(error.server_error_id));
}

export function getServerError(error: unknown): string | undefined {
  return isServerError(error) ? error.server_error_id : undefined;
}

/** A request of the client that got no answer: it carries the transport's failure and no status. */
export function isConnectionError(error: unknown): boolean {
  return isRecord(error) && Boolean(error.url && error.details && !error.status_code);
}

/** Whether the error has a message for the user, like a failed request or a full device. */
export function hasWordsForUser(error: unknown): boolean {
  return isConnectionError(error) || isErrorWithStatusCode(error) || isStorageFull(error);
}

/**
 * The server itself has answered, or a plugin, whose errors have no id. A proxy, router or sign-in page before them
 * uses the same statuses, and knows nothing of what was asked.
 */
function isFromServer(error: unknown): boolean {
  const isPage = isRecord(error) && error.isPage;
  return isServerError(error) || (isErrorWithUrl(error) && error.url.startsWith('/plugins/') && !isPage);
}

/**
 * The server cannot be reached, is asked too much or has a fault of its own, or something before it has answered. So
 * the same request may succeed later. Not so when the server says that what is asked for is turned off.
 */
export function isPassingFailure(error: unknown): boolean {
  return (
    isConnectionError(error) ||
    (isErrorWithStatusCode(error) &&
      (error.status_code === HTTP_TOO_MANY_REQUESTS ||
        (error.status_code >= 500 && error.status_code !== HTTP_NOT_IMPLEMENTED) ||
        !isFromServer(error)))
  );
}

/** The server does not have the thing. */
export function isNotFound(error: unknown): boolean {
  return isErrorWithStatusCode(error) && error.status_code === 404 && isFromServer(error);
}

/** The server does not have the thing, or the user may not see it. The same request would fail again. */
export function isRefusal(error: unknown): boolean {
  return isErrorWithStatusCode(error) && [403, 404].includes(error.status_code) && isFromServer(error);
}

/** Whether the answer is that of an action which the server has refused. */
export function isRefused(answer: unknown): boolean {
  return isFailure(answer) && isRefusal(answer.error);
}

/** The server does not accept the session, or the sign-in. */
export function isUnauthorized(error: unknown): boolean {
  return isErrorWithStatusCode(error) && error.status_code === HTTP_UNAUTHORIZED && isServerError(error);
}

function isLocalizedError(error: unknown): error is LocalizedError {
  return isRecord(error) && isRecord(error.intl) && isString(error.intl.id);
}

function ownMessage(error: unknown): string {
  if (!isRecord(error)) {
    return ensureString(error);
  }
  return ensureString(error.message) || (isLocalizedError(error) ? ensureString(error.intl.defaultMessage) : '');
}

function causeOf(error: unknown): unknown {
  return isRecord(error) ? (error.details ?? error.cause) : undefined;
}
