// The service worker makes the browser compile whole files ahead, so that no start has to wait for it. But compiled
// code that never runs takes memory and makes garbage collections longer. So the app's code comes in two files, of
// which only the first is compiled ahead.
const {createHash} = require('node:crypto');
const {readdirSync, readFileSync, writeFileSync} = require('node:fs');
const path = require('node:path');

/** Modules of which every start runs a good part. A wrong entry costs some time or memory, and breaks nothing. */
const COMPILED_AHEAD = [
  'node_modules/(@babel|expo|expo-constants|expo-image|expo-router|moment|moment-timezone|rxjs|scheduler)/',
  'node_modules/(linkify-it|markdown-it)/',
  'node_modules/(react|react-dom|react-intl|intl-messageformat)/',
  'node_modules/react-native-(gesture-handler|reanimated|safe-area-context|web|worklets)/',
  'src/(actions|client|constants|database|managers|platform|theme|utils)/',
  'src/components/(composer|markdown|post_list|press|providers|user)/',
  'src/screens/(channel|home)/',
];
const PATTERN = new RegExp(`/(${COMPILED_AHEAD.join('|')})`);

const FIRST_LATE_ID = 1_000_000;

/** Gives Metro the numbers of modules. It sorts the modules of a file by them, so the late ones come last. */
function numberLateModulesLast(createModuleIdFactory) {
  return () => {
    const idOf = createModuleIdFactory();
    return (file, ...context) =>
      idOf(file, ...context) + (PATTERN.test(file.replaceAll(path.sep, '/')) ? 0 : FIRST_LATE_ID);
  };
}

/** Moves the late modules of the app's file, and with them the app's entry point, to a file of their own. */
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

/** Reads a module's number from its end, where the numbers of its imports follow. */
function idOf(module) {
  return Number(/\}, ?(\d+), ?[[{].*\);\s*$/.exec(module)?.[1] ?? 0);
}

module.exports = {cutOffLateModules, numberLateModulesLast};
