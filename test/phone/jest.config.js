module.exports = {
  rootDir: '../..',
  roots: ['<rootDir>/test/phone'],
  testMatch: ['**/*.journey.ts'],
  testEnvironment: 'node',
  moduleNameMapper: {'^@/(.*)$': '<rootDir>/src/$1', '^@(chat_server|test)/(.*)$': '<rootDir>/$1/$2'},
  moduleFileExtensions: ['sim.ts', 'ts', 'js', 'json', 'node'],
  // Babel turns a read of `process.env` into an import of this module, which Node cannot load as it is.
  transformIgnorePatterns: ['/node_modules/(?!expo/virtual/)'],
  // Each start of the app takes some 300 MB, and a core for as long as it lasts.
  maxWorkers: '50%',
  testTimeout: 120_000,
};
