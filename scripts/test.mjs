// npm test                       everything
// npm test -- unit [pattern]     the unit tests, or those whose path matches; Jest's options may follow
// npm test -- journeys [pattern] the same for the journeys in Chromium
// npm test -- phone [pattern]    the same for those on the simulated phone
import {existsSync, mkdirSync, readFileSync, rmSync} from 'node:fs';
import {join, relative} from 'node:path';

import {ensureChromium} from './steps/chromium.mjs';
import {ensureNodeSqlite, ensurePackages} from './steps/install.mjs';
import {buildPhoneScript, buildTestPage} from './steps/page.mjs';
import {capture, giveUp, ROOT} from './steps/run.mjs';

const CHECKS = [
  {name: 'types', command: ['tsc', '--noEmit']},
  {name: 'lint', command: ['oxlint']},
  {name: 'format', command: ['oxfmt', '--check']},
  {name: 'messages', command: ['tsx', 'scripts/messages/check.ts']},
];
const STAGES = {checks: prepareChecks, unit: prepareUnitTests, journeys: prepareJourneys, phone: preparePhone};

const [only, ...jestArgs] = process.argv.slice(2);
if (only && !Object.hasOwn(STAGES, only)) {
  giveUp(`There is no stage "${only}": name one of ${Object.keys(STAGES).join(', ')}, or none for all.`);
}

await ensurePackages();

// Preparations run together. The tests have deadlines, so each kind of them gets the whole machine.
const stages = only ? [STAGES[only]] : Object.values(STAGES);
const outcomes = [];
for (const run of await Promise.all(stages.map((prepare) => prepare()))) {
  outcomes.push(...(await run()));
}

const failures = outcomes.filter(({ok}) => !ok);
for (const {name, output, repeat} of failures) {
  console.log(`\nFAILED ${name}\n${output.trimEnd()}\nRepeat with: ${repeat}`);
}
console.log(`\n${outcomes.length - failures.length} passed, ${failures.length} failed`);
process.exitCode = failures.length > 0 ? 1 : 0;

async function prepareChecks() {
  console.log('Checking types, lint, format and messages ...');
  const checked = await Promise.all(
    CHECKS.map(async ({name, command}) => ({
      name,
      repeat: `npx ${command.join(' ')}`,
      ...(await capture(command[0], command.slice(1))),
    })),
  );
  checked.forEach(showHints);
  return () => checked;
}

async function prepareUnitTests() {
  await Promise.all([ensureNodeSqlite(), only ? undefined : translateForUnitTests()]);
  return () => runJest('Running the unit tests', 'unit', 'jest.config.js', {});
}

/**
 * Loads the test that imports the most, but runs none of its cases. This translates the app once. Otherwise, on a fresh
 * clone, each of Jest's workers would do it for itself.
 */
function translateForUnitTests() {
  return capture('jest', ['--runInBand', '--testNamePattern', '(?!)', 'src/screens/home/home_tab.test.tsx']);
}

async function prepareJourneys() {
  const env = {CHROMIUM: await ensureChromium(), APP_PAGE: await buildTestPage()};
  return () => runJest('Running the journeys in Chromium', 'journeys', 'test/journeys/jest.config.js', env);
}

async function preparePhone() {
  await ensureNodeSqlite();
  const env = {PHONE_SCRIPT: await buildPhoneScript()};
  return () => runJest('Running the app on a simulated phone', 'phone', 'test/phone/jest.config.js', env);
}

/** Returns an outcome for each test, and for each file or run that failed outside its tests. */
async function runJest(title, stage, config, env) {
  console.log(`${title} ...`);
  const reportFile = join(ROOT, 'build', `${stage}.json`);
  mkdirSync(join(ROOT, 'build'), {recursive: true});
  rmSync(reportFile, {force: true});

  const run = await capture('jest', ['--config', config, '--json', '--outputFile', reportFile, ...jestArgs], {env});
  const files = existsSync(reportFile) ? JSON.parse(readFileSync(reportFile, 'utf8')).testResults : [];
  files.flatMap(({assertionResults}) => assertionResults).forEach(showFirstFailure);
  const results = files.flatMap((file) => outcomesOfFile(stage, file));
  const isExplained = run.ok || results.some(({ok}) => !ok);
  return isExplained ? results : [...results, {name: stage, repeat: `npm test -- ${stage}`, ...run}];
}

function showHints({output}) {
  output.match(/^Hint: .*/gm)?.forEach((hint) => console.log(hint));
}

function showFirstFailure({fullName, status, retryReasons}) {
  if (status === 'passed' && retryReasons.length > 0) {
    console.log(`\nHint: "${fullName}" passed, but had failed at its first try:\n${retryReasons.join('\n')}\n`);
  }
}

function outcomesOfFile(stage, {name, status, message, assertionResults}) {
  const path = relative(ROOT, name);
  const repeat = `npm test -- ${stage} ${path}`;
  const tests = assertionResults
    .filter((test) => test.status === 'passed' || test.status === 'failed')
    .map((test) => ({
      name: `${path}: ${test.fullName}`,
      ok: test.status === 'passed',
      output: test.failureMessages.join('\n'),
      repeat,
    }));
  const failedOutsideTests = status === 'failed' && tests.every(({ok}) => ok);
  return failedOutsideTests ? [...tests, {name: path, ok: false, output: message, repeat}] : tests;
}
