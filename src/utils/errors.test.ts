import {SqliteError} from '@/platform/sqlite';

import {isDatabaseCorruptionError} from './database_errors';
import {getErrorMessage, getFullErrorMessage, isConnectionError, isPassingFailure, isRefusal} from './errors';
import {getIntlShape} from './intl';
import {logError, writeLine} from './log';

const refused = {
  message: 'No access',
  url: '/api/v4/users/ann/teams?q=secret',
  status_code: 403,
  server_error_id: 'denied',
};
const unanswered = {message: 'No answer', url: '/api/v4/users/me', details: new Error('Socket closed')};
const localized = {message: 'raw', intl: {id: 'mobile.link.error.text', defaultMessage: 'Unable to open the link.'}};
const selfCaused: Error = new Error('Loop');
selfCaused.cause = selfCaused;

test.each([
  {error: 'A plain text', forUser: 'A plain text', full: 'A plain text'},
  {error: refused, forUser: 'No access', full: 'No access'},
  {error: unanswered, forUser: 'No answer', full: 'No answer; Socket closed'},
  {error: localized, forUser: 'Unable to open the link.', full: 'raw'},
  {error: selfCaused, forUser: 'Loop', full: 'Loop'},
  {error: undefined, forUser: 'An unknown error occurred.', full: ''},
  {error: {message: 5}, forUser: 'An unknown error occurred.', full: ''},
])('an error reads "$forUser" to a user and "$full" in full', ({error, forUser, full}) => {
  expect(getErrorMessage(error, getIntlShape('en'))).toBe(forUser);
  expect(getFullErrorMessage(error)).toBe(full);
});

test('only a request without an answer is a connection error', () => {
  expect([unanswered, refused, new Error('Other'), null].filter(isConnectionError)).toEqual([unanswered]);
});

test('what a proxy refuses may succeed later, but not what the server or a plugin refuses', () => {
  const byProxy = {status_code: 404, url: '/api/v4/posts/p1'};
  const byPlugin = {status_code: 404, url: '/plugins/tactoras/api/v0/runs/r1'};
  const beforePlugin = {...byPlugin, isPage: true};
  const turnedOff = {...refused, status_code: 501};
  const errors = [byProxy, beforePlugin, byPlugin, refused, turnedOff];
  expect(errors.filter(isPassingFailure)).toEqual([byProxy, beforePlugin]);
  expect(errors.filter(isRefusal)).toEqual([byPlugin, refused]);
});

test('only the codes of a damaged file count as corruption', () => {
  const errors = [11, 26, 19, 1].map((code) => new SqliteError(code, 'malformed'));
  expect([...errors, new Error('database disk image is malformed')].filter(isDatabaseCorruptionError)).toEqual(
    errors.slice(0, 2),
  );
});

test('a logged request keeps its route and loses names and query', () => {
  const write = jest.fn();
  writeLine.fill(write);
  logError('error on fetchTeams', refused);
  expect(write).toHaveBeenCalledWith(
    'error',
    'error on fetchTeams No access (403, denied, /api/v4/users/<filtered>/teams?<filtered>)',
  );
});
