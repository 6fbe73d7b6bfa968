import {hasReliableWebsocket, isMinimumServerVersion} from './server_version';

test.each<[unknown, number[], boolean]>([
  ['9.1', [9, 1, 0], true],
  ['9.0.9', [9, 1], false],
  ['10', [9, 99, 99], true],
  ['9.1.0.12345', [9, 1, 1], false],
  ['9.12abc', [9, 12], true],
  ['dev', [99], true],
  ['', [], false],
  [2.3, [1], false],
])('version %p against the minimum %j is %p', (version, minimum, expected) => {
  expect(isMinimumServerVersion(version, ...minimum)).toBe(expected);
});

test.each([
  ['6.5.0', 'false', true],
  ['6.4.9', 'false', false],
  ['6.4.9', 'true', true],
  [undefined, undefined, false],
])('version %s with the setting %s resumes connections: %s', (version, setting, expected) => {
  expect(hasReliableWebsocket(version, setting)).toBe(expected);
});
