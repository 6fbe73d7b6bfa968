// npm run dev: the app with fast refresh. The practice server stands in front of Metro, so that the app finds a chat
// server at its own address.
import {createServer} from 'node:net';
import {createInterface} from 'node:readline';
import {setTimeout as pause} from 'node:timers/promises';

import {ensurePackages} from './steps/install.mjs';
import {giveUp, serve, start} from './steps/run.mjs';
import {checkSettings} from './steps/settings.mjs';

let isFailure = false;

checkSettings();
await ensurePackages();

console.log('A change in src/ shows at once. After one in chat_server/, start this command again.');
console.log('Starting Metro (the first page takes it a minute) ...');
const port = await freePort();
const metroUrl = `http://127.0.0.1:${port}`;
const metro = start('expo', ['start', '--localhost', '--port', String(port)], {stdio: ['ignore', 'pipe', 'inherit']});
createInterface({input: metro.stdout}).on('line', showFailure);
metro.on('close', () => giveUp('Metro has ended: mend what is named above, then try again.'));

// The page's address is printed after this. Until Metro answers, it would lead to an error.
while (!(await answers(`${metroUrl}/status`))) {
  await pause(250);
}
serve(['--metro', metroUrl, ...process.argv.slice(2)]);

/**
 * Prints Metro's errors, since a page that could not be built stays white. Its other lines repeat the browser's log.
 */
function showFailure(line) {
  isFailure = line.startsWith('Web ') ? line.includes('Bundling failed') : isFailure || line.includes('ERROR');
  if (isFailure && !/^ +at /.test(line)) {
    console.log(line);
  }
}

function answers(url) {
  return fetch(url).then(
    ({ok}) => ok,
    () => false,
  );
}

function freePort() {
  return new Promise((resolve) => {
    const probe = createServer().listen(0, () => {
      const address = probe.address();
      probe.close(() => resolve(address.port));
    });
  });
}
