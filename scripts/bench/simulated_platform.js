// Node cannot load React Native. Like the tests, the suites get the simulated driver of each platform folder.
const {existsSync} = require('node:fs');
const Module = require('node:module');

const resolve = Module._resolveFilename;

Module._resolveFilename = (...request) => {
  const file = resolve(...request);
  const simulated = file.replace(/\.tsx?$/, '.sim.ts');
  return existsSync(simulated) ? simulated : file;
};
