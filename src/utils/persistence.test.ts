import {isZeroPersistenceConfig} from './persistence';
import {hasReliableWebsocket} from './server_version';

test.each([
  ['true', '0', true],
  ['true', '7', false],
  ['true', undefined, false],
  ['false', '0', false],
])('ephemeral mode %s with %s days of cache keeps nothing: %s', (enabled, days, expected) => {
  const config = {MobileEphemeralModeEnabled: enabled, MobileEphemeralModeAutoCacheCleanupDays: days};
  expect(isZeroPersistenceConfig(config)).toBe(expected);
});

test.each([
  ['6.5.0', 'false', true],
  ['6.4.9', 'false', false],
  ['6.4.9', 'true', true],
  [undefined, undefined, false],
])('version %s with the setting %s resumes connections: %s', (version, setting, expected) => {
  expect(hasReliableWebsocket(version, setting)).toBe(expected);
});
