import {readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {join, sep} from 'node:path';

import {mustRun, ROOT} from './run.mjs';

/** Builds the browser build and gives its folder. */
export function buildPage() {
  return exportPage('Building the app', 'build/page', {});
}

/** The same with `window.testDevice` and `window.testApp`, for journeys and benchmarks. */
export function buildTestPage() {
  return exportPage('Building the app for the journeys', 'build/test_page', {EXPO_PUBLIC_TEST_DEVICE: '1'});
}

async function exportPage(title, folder, settings) {
  await mustRun(title, 'expo', ['export', '--platform', 'web', '--output-dir', folder], {
    env: {CI: '1', ...settings},
    advice: 'The app could not be built: mend what is named above, then try again.',
  });
  announceFiles(join(ROOT, folder));
  return folder;
}

/** Names the build's files in the page. Else the browser learns of each only when the code that needs it has run. */
function announceFiles(folder) {
  const page = join(folder, 'index.html');
  const html = readFileSync(page, 'utf8');
  const tags = readdirSync(folder, {recursive: true})
    .map((path) => `/${path.replaceAll(sep, '/')}`)
    .filter((url) => /\.(js|otf|png|ttf|wasm)$/.test(url) && !html.includes(url))
    .map(tagFor);
  writeFileSync(page, html.replace('</body>', `${tags.join('\n')}\n</body>`));
}

function tagFor(url) {
  if (/\.[ot]tf$/.test(url)) {
    return `<link rel="preload" as="font" href="${url}" fetchpriority="low" crossorigin>`;
  }
  const isSqlite = /\/worker-|\.wasm$/.test(url);
  // A browser ignores the second kind: `fetchRestOfApp` reads it.
  return `<link rel="${isSqlite ? 'prefetch' : 'rest-of-app'}" href="${url}">`;
}
