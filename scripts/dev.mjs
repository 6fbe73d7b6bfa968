// npm run dev: the app with fast refresh. Metro cannot send the headers that the browser's SQLite needs,
// so the practice server stands in front of it.
import {createServer} from 'node:net';

import {ensurePackages} from './steps/install.mjs';
import {giveUp, serve, start} from './steps/run.mjs';
import {checkSettings} from './steps/settings.mjs';

checkSettings();
await ensurePackages();

const port = await freePort();
const metro = start('expo', ['start', '--port', String(port)], {stdio: ['ignore', 'ignore', 'inherit']});
metro.on('close', () => giveUp('Metro has ended: mend what is named above, then try again.'));
process.on('exit', () => metro.kill());

serve(['--metro', `http://localhost:${port}`, ...process.argv.slice(2)]);

function freePort() {
  return new Promise((resolve) => {
    const probe = createServer().listen(0, () => {
      const address = probe.address();
      probe.close(() => resolve(address.port));
    });
  });
}
