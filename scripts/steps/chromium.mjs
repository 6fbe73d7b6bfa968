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
    const options = {env: {DEBIAN_FRONTEND: 'noninteractive'}, advice: ADVICE};
    await mustRun('Looking for Chromium', 'apt-get', ['update'], options);
    await mustRun('Installing Chromium', 'apt-get', ['install', '-y', 'chromium', 'fonts-noto-color-emoji'], options);
  }
  return findOnPath() ?? giveUp(ADVICE);
}

function findOnPath() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return NAMES.flatMap((name) => folders.map((folder) => join(folder, name))).find((path) => existsSync(path));
}
