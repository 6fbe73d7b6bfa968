module.exports = {
  rootDir: '../..',
  roots: ['<rootDir>/test/journeys'],
  testMatch: ['**/*.journey.ts'],
  testEnvironment: '<rootDir>/test/journeys/environment.js',
  moduleNameMapper: {'^@/(.*)$': '<rootDir>/src/$1', '^@(chat_server|test)/(.*)$': '<rootDir>/$1/$2'},
  moduleFileExtensions: ['sim.ts', 'ts', 'js', 'json', 'node'],
  // Jest cannot load these ES modules as they are. Babel imports the first one wherever the code reads `process.env`.
  transformIgnorePatterns: ['/node_modules/(?!expo/virtual/|@formatjs/|intl-messageformat/|react-intl/)'],
  // Each worker drives up to two browsers.
  maxWorkers: '50%',
  testTimeout: 180_000,
  // The practice server's WebRTC library can leave a timer behind that never ends.
  forceExit: true,
};
