import '@expo/metro-runtime';
// This import sets up the loading of further bundles.
import 'expo';
import {openStorage} from '@/open_storage';
import {links} from '@/platform/links';
import {warmUpFormatting} from '@/platform/locale';

if (process.env.EXPO_OS !== 'web') {
  require('@/run_app');
} else if (!links.finishSignInWindow()) {
  warmUpFormatting();
  // What is imported above makes a small first bundle, so SQLite starts while the browser still reads the large ones.
  // A failure goes to the browser, since the app's log is not wired yet.
  Promise.all([openStorage(), allScriptsRead().then(() => import('@/run_app'))]).catch(globalThis.reportError);
}

function allScriptsRead() {
  return new Promise((resolve) => globalThis.addEventListener('DOMContentLoaded', resolve, {once: true}));
}
