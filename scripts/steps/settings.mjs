import {readFileSync} from 'node:fs';
import {join} from 'node:path';

import {giveUp, ROOT} from './run.mjs';

const FILE = 'src/constants/local_config.ts';

/** The app reads these settings when it loads. With broken ones it could be built, but would show an empty page. */
export function checkSettings() {
  const given = process.env.EXPO_PUBLIC_LOCAL_CONFIG || '{}';
  if (!isJsonObject(given)) {
    giveUp(`EXPO_PUBLIC_LOCAL_CONFIG is no JSON object: write it like '{"ShowReview": false}', or unset it.`);
  }
  const settings = readFileSync(join(ROOT, FILE), 'utf8');
  const unknown = Object.keys(JSON.parse(given)).filter((name) => !settings.includes(`\n  ${name}: `));
  if (unknown.length > 0) {
    giveUp(`EXPO_PUBLIC_LOCAL_CONFIG names ${unknown.join(', ')}, but ${FILE} has no such setting.`);
  }
}

function isJsonObject(text) {
  try {
    return JSON.parse(text).constructor === Object;
  } catch {
    return false;
  }
}
