// Node cannot load React Native, so the benchmarks use the simulated driver of each platform folder, as the tests do.
const {existsSync} = require('node:fs');
const Module = require('node:module');

const resolve = Module._resolveFilename;

Module._resolveFilename = (...request) => {
  const file = resolve(...request);
  const simulated = file.replace(/\.tsx?$/, '.sim.ts');
  return existsSync(simulated) ? simulated : file;
};
