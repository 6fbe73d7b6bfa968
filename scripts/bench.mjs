// npm run bench [-- suite ...]
import {ensureChromium} from './steps/chromium.mjs';
import {ensureNodeSqlite, ensurePackages} from './steps/install.mjs';
import {start} from './steps/run.mjs';

await ensurePackages();
await ensureNodeSqlite();
start('node', ['--expose-gc', '--import', 'tsx', 'scripts/bench/index.ts', ...process.argv.slice(2)], {
  env: {CHROMIUM: await ensureChromium()},
}).on('close', (code) => process.exit(code ?? 1));
