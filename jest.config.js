const preset = require('jest-expo/android/jest-preset');

const [untouched, ...others] = preset.transformIgnorePatterns;
const ES_MODULES = ['@formatjs', '@noble', '@shopify/flash-list', 'intl-messageformat', 'react-intl'];

module.exports = {
  preset: 'jest-expo/android',
  roots: ['<rootDir>/src', '<rootDir>/chat_server', '<rootDir>/scripts', '<rootDir>/test'],
  testMatch: ['**/*.test.ts?(x)'],
  testEnvironment: '<rootDir>/test/environment.js',
  resolver: '<rootDir>/test/resolver.js',
  moduleFileExtensions: ['sim.ts', 'sim.tsx', ...preset.moduleFileExtensions],
  transformIgnorePatterns: [untouched.replace('(?!(', `(?!(${ES_MODULES.join('|')}|`), ...others],
  setupFilesAfterEnv: ['<rootDir>/test/set_up.ts'],
  testTimeout: 60_000,
};
