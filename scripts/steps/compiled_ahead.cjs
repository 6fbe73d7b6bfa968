// The service worker has the browser compile whole files ahead, or each start would wait for that. But what is compiled
// and never runs holds memory and makes garbage collections longer. So the browser build has the app's code in two files,
// and only the first is compiled ahead.
const {createHash} = require('node:crypto');
const {readdirSync, readFileSync, writeFileSync} = require('node:fs');
const path = require('node:path');

/** What every start runs much of. It need not be exact: a wrong entry costs some time or memory, and breaks nothing. */
const COMPILED_AHEAD = [
  'node_modules/(@babel|expo|expo-image|expo-router|markdown-it|moment|moment-timezone|rxjs|scheduler)/',
  'node_modules/(react|react-dom|react-intl|intl-messageformat)/',
  'node_modules/react-native-(gesture-handler|reanimated|web)/',
  'src/(actions|client|constants|database|managers|platform|theme|utils)/',
  'src/components/(markdown|post_list|press)/',
  'src/screens/(channel|home)/',
];
const PATTERN = new RegExp(`/(${COMPILED_AHEAD.join('|')})`);

const FIRST_LATE_ID = 1_000_000;

/** For Metro, which puts the modules of a file in the order of their numbers. */
function numberLateModulesLast(createModuleIdFactory) {
  return () => {
    const idOf = createModuleIdFactory();
    return (file, ...context) =>
      idOf(file, ...context) + (PATTERN.test(file.replaceAll(path.sep, '/')) ? 0 : FIRST_LATE_ID);
  };
}

/** Moves the late modules of the app's file, with the entry among them, to a file of their own. */
function cutOffLateModules(scripts) {
  const runApp = path.join(
    scripts,
    readdirSync(scripts).find((name) => /^run_app-.*\.js$/.test(name)),
  );
  const modules = readFileSync(runApp, 'utf8').split(/^(?=__d\()/m);
  const late = modules.splice(modules.findIndex((module) => idOf(module) >= FIRST_LATE_ID)).join('');
  writeFileSync(runApp, modules.join(''));
  writeFileSync(path.join(scripts, `late-${createHash('md5').update(late).digest('hex')}.js`), late);
}

/** A module ends with its number and those of what it imports. */
function idOf(module) {
  return Number(/\}, ?(\d+), ?[[{].*\);\s*$/.exec(module)?.[1] ?? 0);
}

module.exports = {cutOffLateModules, numberLateModulesLast};
