import {createHash} from 'node:crypto';
import {copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync} from 'node:fs';
import {dirname, join, sep} from 'node:path';

import {cutOffLateModules} from './compiled_ahead.cjs';
import {pdfReaderFiles} from './pdf_reader.cjs';
import {mustRun, ROOT} from './run.mjs';

const SERVICE_WORKER = 'service_worker.js';
/** This setting adds `testDevice` and `testApp` to the app. */
const TEST_DEVICE = {EXPO_PUBLIC_TEST_DEVICE: '1'};

/** Builds the app for the browser, and returns its folder. */
export function buildPage() {
  return exportPage('Building the app (up to two minutes the first time)', 'build/page', {});
}

/** Builds the same with `window.testDevice` and `window.testApp`, for journeys and benchmarks. */
export function buildTestPage() {
  return exportPage('Building the app for the journeys', 'build/test_page', TEST_DEVICE);
}

/** Builds the script of an Android release, but readable and with `testApp`, and returns its file. */
export async function buildPhoneScript() {
  const options = ['--no-bytecode', '--no-minify'];
  const folder = 'build/phone';
  await exportApp('Building the app for the simulated phone', 'android', folder, TEST_DEVICE, options);
  const scripts = join(folder, '_expo/static/js/android');
  return join(scripts, readdirSync(join(ROOT, scripts))[0]);
}

async function exportPage(title, folder, settings) {
  await exportApp(title, 'web', folder, settings);
  finishPage(join(ROOT, folder));
  return folder;
}

function exportApp(title, platform, folder, settings, options = []) {
  return mustRun(title, 'expo', ['export', '--platform', platform, '--output-dir', folder, ...options], {
    env: {CI: '1', ...settings},
    advice: 'The app could not be built: mend what is named above, then try again.',
  });
}

function finishPage(folder) {
  for (const [url, file] of Object.entries(pdfReaderFiles())) {
    mkdirSync(dirname(join(folder, url)), {recursive: true});
    copyFileSync(file, join(folder, url));
  }
  cutOffLateModules(join(folder, '_expo/static/js/web'));
  const files = readdirSync(folder, {recursive: true})
    .map((path) => `/${path.replaceAll(sep, '/')}`)
    .filter((url) => /\.(css|ico|js|mp3|otf|png|svg|ttf|wasm|woff2)$/.test(url));
  const page = join(folder, 'index.html');
  const tags = [
    ...files.filter((url) => /\/(run_app|late)-|\.[ot]tf$/.test(url)).map(earlyTag),
    `<link rel="service-worker" href="/${SERVICE_WORKER}">`,
  ];
  const html = readFileSync(page, 'utf8')
    // The drawing is put into the page itself: slow phones would first set up a document for a picture.
    .replace('<div id="splash">', `$&${readFileSync(join(folder, 'splash.svg'), 'utf8')}`)
    // These scripts run first, but without this they would arrive after the large bundle.
    .replaceAll(' defer></script>', ' defer fetchpriority="high"></script>')
    .replace('</body>', `${tags.join('\n')}\n</body>`);
  writeFileSync(page, html);

  const build = {
    page: html,
    files: Object.fromEntries(files.map((url) => [url, statSync(join(folder, url)).size])),
    keptOnceUsed: files.filter((url) => isLanguage(url) || /\.(ico|png|svg|woff2)$/.test(url)),
    compiledLate: files.filter((url) => /\/(late|pdf|tokenize|typeset)-/.test(url)),
  };
  const worker = readFileSync(new URL(SERVICE_WORKER, import.meta.url), 'utf8');
  const name = createHash('sha256').update(JSON.stringify(build)).update(worker).digest('hex');
  writeFileSync(join(folder, SERVICE_WORKER), `const BUILD = ${JSON.stringify({name, ...build})};\n\n${worker}`);
}

function isLanguage(url) {
  const [, module] = /\/([^/]+)-[0-9a-f]{32}\.js$/.exec(url) ?? [];
  return existsSync(join(ROOT, 'src/assets/i18n', `${module}.json`));
}

/**
 * Makes the browser fetch what every start needs. By itself it would notice only when the code that needs it has run.
 */
function earlyTag(url) {
  return url.endsWith('.js')
    ? `<script src="${url}" defer fetchpriority="low"></script>`
    : `<link rel="preload" as="font" href="${url}" fetchpriority="low" crossorigin>`;
}
