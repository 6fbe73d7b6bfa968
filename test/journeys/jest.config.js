module.exports = {
  rootDir: '../..',
  roots: ['<rootDir>/test/journeys'],
  testMatch: ['**/*.journey.ts'],
  testEnvironment: 'node',
  moduleNameMapper: {'^@/(.*)$': '<rootDir>/src/$1', '^@(chat_server|test)/(.*)$': '<rootDir>/$1/$2'},
  moduleFileExtensions: ['sim.ts', 'ts', 'js', 'json', 'node'],
  // Babel turns a read of `process.env` into an import of this module, which Node cannot load as it is.
  transformIgnorePatterns: ['/node_modules/(?!expo/virtual/)'],
  // Each worker drives up to two browsers.
  maxWorkers: '50%',
  testTimeout: 180_000,
  // The WebRTC library, which carries calls on the practice server, can leave a timer behind that never ends.
  forceExit: true,
};
