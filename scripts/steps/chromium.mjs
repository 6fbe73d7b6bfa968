import {existsSync} from 'node:fs';
import {delimiter, join} from 'node:path';

import {giveUp, mustRun} from './run.mjs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const ADVICE = 'No Chromium was found: install Chromium or Chrome, or set CHROMIUM to the path of its program.';

/** The path of a Chromium to run the journeys in. Root on Debian gets one installed. */
export async function ensureChromium() {
  if (process.env.CHROMIUM) {
    return existsSync(process.env.CHROMIUM)
      ? process.env.CHROMIUM
      : giveUp(`CHROMIUM names ${process.env.CHROMIUM}, which does not exist: correct the setting, or unset it.`);
  }
  if (!findOnPath() && process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    // A new machine updates itself in its first minutes. apt-get itself can wait for one of the locks only.
    const busy = 'Could not get lock';
    const options = {env: {DEBIAN_FRONTEND: 'noninteractive', LC_ALL: 'C'}, advice: ADVICE, busy};
    await mustRun('Looking for Chromium', 'apt-get', ['update'], options);
    await mustRun('Installing Chromium', 'apt-get', ['install', '-y', 'chromium', 'fonts-noto-color-emoji'], options);
  }
  return findOnPath() ?? giveUp(ADVICE);
}

function findOnPath() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return NAMES.flatMap((name) => folders.map((folder) => join(folder, name))).find((path) => existsSync(path));
}
