// npm run android: builds the app and starts it on the connected phone or emulator.
import {ensurePackages} from './steps/install.mjs';
import {giveUp, mustRun, start} from './steps/run.mjs';
import {checkSettings} from './steps/settings.mjs';

if (!process.env.ANDROID_HOME && !process.env.ANDROID_SDK_ROOT) {
  giveUp('No Android SDK was found: install it and set ANDROID_HOME to its folder.');
}
checkSettings();
await ensurePackages();
// `expo run:android` leaves an existing project as it is, so changes in app.json need this step each time.
await mustRun('Generating the Android project', 'expo', ['prebuild', '--platform', 'android', '--no-install'], {
  env: {CI: '1'},
  advice: 'The Android project could not be generated.',
});
start('expo', ['run:android', ...process.argv.slice(2)]).on('close', (code) => process.exit(code ?? 1));
