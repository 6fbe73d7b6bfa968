import {createHash} from 'node:crypto';
import {readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {join, sep} from 'node:path';

import {mustRun, ROOT} from './run.mjs';

const SERVICE_WORKER = 'service_worker.js';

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
  finishPage(join(ROOT, folder));
  return folder;
}

function finishPage(folder) {
  const files = readdirSync(folder, {recursive: true})
    .map((path) => `/${path.replaceAll(sep, '/')}`)
    .filter((url) => /\.(css|html|ico|js|otf|png|svg|ttf|wasm)$/.test(url));
  const page = join(folder, 'index.html');
  const tags = [...files.flatMap(earlyTags), `<link rel="service-worker" href="/${SERVICE_WORKER}">`];
  const html = readFileSync(page, 'utf8').replace('</body>', `${tags.join('\n')}\n</body>`);
  writeFileSync(page, html);

  const name = createHash('sha256').update(html).update(files.join()).digest('hex');
  const worker = readFileSync(new URL(SERVICE_WORKER, import.meta.url), 'utf8');
  writeFileSync(join(folder, SERVICE_WORKER), `const BUILD = ${JSON.stringify({name, files})};\n\n${worker}`);
}

/** For what every start needs. Else the browser learns of it only when the code that needs it has run. */
function earlyTags(url) {
  if (/\.[ot]tf$/.test(url)) {
    return [`<link rel="preload" as="font" href="${url}" fetchpriority="low" crossorigin>`];
  }
  return url.includes('/run_app-') ? [`<link rel="preload" as="script" href="${url}">`] : [];
}
