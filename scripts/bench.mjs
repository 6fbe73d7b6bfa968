// npm run bench [-- suite ...]
import {ensureChromium} from './steps/chromium.mjs';
import {ensureNodeSqlite, ensurePackages} from './steps/install.mjs';
import {buildTestPage} from './steps/page.mjs';
import {start} from './steps/run.mjs';

const suites = process.argv.slice(2);

await ensurePackages();
await ensureNodeSqlite();
const needsBrowser =
  suites.length === 0 || ['agents', 'browser', 'calls', 'phone', 'runs'].some((suite) => suites.includes(suite));
const env = needsBrowser ? {CHROMIUM: await ensureChromium(), APP_PAGE: await buildTestPage()} : {};
start('node', ['--expose-gc', '--import', 'tsx', 'scripts/bench/index.ts', ...suites], {env}).on('close', (code) =>
  process.exit(code ?? 1),
);
