import {isZeroPersistenceConfig} from './persistence';

test.each([
  ['true', '0', true],
  ['true', '7', false],
  ['true', undefined, false],
  ['false', '0', false],
])('ephemeral mode %s with %s days of cache keeps nothing: %s', (enabled, days, expected) => {
  const config = {MobileEphemeralModeEnabled: enabled, MobileEphemeralModeAutoCacheCleanupDays: days};
  expect(isZeroPersistenceConfig(config)).toBe(expected);
});
