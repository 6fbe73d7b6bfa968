module.exports = {
  rootDir: '../..',
  roots: ['<rootDir>/test/journeys'],
  testMatch: ['**/*.journey.ts'],
  testEnvironment: 'node',
  moduleNameMapper: {'^@/(.*)$': '<rootDir>/src/$1', '^@(chat_server|test)/(.*)$': '<rootDir>/$1/$2'},
  // Each worker drives up to two browsers.
  maxWorkers: '40%',
  testTimeout: 180_000,
};
