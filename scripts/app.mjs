// npm run app [-- --port 8800] [-- --server https://chat.example.com]
import {ensurePackages} from './steps/install.mjs';
import {buildPage} from './steps/page.mjs';
import {serve} from './steps/run.mjs';
import {checkSettings} from './steps/settings.mjs';

checkSettings();
await ensurePackages();
serve(['--page', await buildPage(), ...process.argv.slice(2)]);
