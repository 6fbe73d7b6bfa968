import {getFullErrorMessage, getServerError, isErrorWithMessage, isErrorWithStatusCode, isErrorWithUrl} from './errors';
import {declareSlot} from './slot';
import {cleanUrlForLogging} from './url/logging';

export type LogLevel = 'debug' | 'info' | 'warning' | 'error';

const CONSOLE_METHODS = {debug: 'debug', info: 'info', warning: 'warn', error: 'error'} as const;

export const writeLine = declareSlot('writeLine', (level: LogLevel, line: string) => {
  console[CONSOLE_METHODS[level]](line);
});

/** Tokens, secrets, passwords and message texts never go into any of these: logs are sent with problem reports. */
export const logDebug = (...parts: unknown[]) => log('debug', parts);
export const logInfo = (...parts: unknown[]) => log('info', parts);
export const logWarning = (...parts: unknown[]) => log('warning', parts);
export const logError = (...parts: unknown[]) => log('error', parts);

function log(level: LogLevel, parts: unknown[]) {
  writeLine(level, parts.map(describe).join(' '));
}

function describe(part: unknown): string {
  if (isErrorWithMessage(part)) {
    return describeError(part);
  }
  if (typeof part !== 'object' || part === null) {
    return String(part);
  }
  try {
    return JSON.stringify(part);
  } catch {
    return '[circular]';
  }
}

/** For a failed request, gives its status, the server's error id and the route. */
function describeError(error: unknown): string {
  const facts = [
    isErrorWithStatusCode(error) && error.status_code,
    getServerError(error),
    isErrorWithUrl(error) && cleanUrlForLogging('', error.url),
  ].filter(Boolean);
  return getFullErrorMessage(error) + (facts.length ? ` (${facts.join(', ')})` : '');
}
