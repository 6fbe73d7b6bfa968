import {mustRun} from './run.mjs';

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
  return folder;
}
