module.exports = {
  rootDir: '../..',
  roots: ['<rootDir>/test/phone'],
  testMatch: ['**/*.journey.ts'],
  testEnvironment: 'node',
  moduleNameMapper: {'^@/(.*)$': '<rootDir>/src/$1', '^@(chat_server|test)/(.*)$': '<rootDir>/$1/$2'},
  moduleFileExtensions: ['sim.ts', 'ts', 'js', 'json', 'node'],
  // Babel imports this module wherever the code reads `process.env`, and Node cannot load it as it is.
  transformIgnorePatterns: ['/node_modules/(?!expo/virtual/)'],
  // Each start of the app takes some 300 MB, and a processor core while it runs.
  maxWorkers: '50%',
  testTimeout: 120_000,
};
