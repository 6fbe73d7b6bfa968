module.exports = {
  rootDir: '../..',
  roots: ['<rootDir>/test/journeys'],
  testMatch: ['**/*.journey.ts'],
  testEnvironment: '<rootDir>/test/journeys/environment.js',
  moduleNameMapper: {'^@/(.*)$': '<rootDir>/src/$1', '^@(chat_server|test)/(.*)$': '<rootDir>/$1/$2'},
  moduleFileExtensions: ['sim.ts', 'ts', 'js', 'json', 'node'],
  // ES modules, which Jest cannot load as they are. Babel turns a read of `process.env` into an import of the first.
  transformIgnorePatterns: ['/node_modules/(?!expo/virtual/|@formatjs/|intl-messageformat/|react-intl/)'],
  // Each worker drives up to two browsers.
  maxWorkers: '50%',
  testTimeout: 180_000,
  // The WebRTC library, which carries calls on the practice server, can leave a timer behind that never ends.
  forceExit: true,
};
