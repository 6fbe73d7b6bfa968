import {giveUp} from './run.mjs';

/** The app reads these settings when it loads. With broken ones it could be built, but would show an empty page. */
export function checkSettings() {
  if (!isJsonObject(process.env.EXPO_PUBLIC_LOCAL_CONFIG || '{}')) {
    giveUp(`EXPO_PUBLIC_LOCAL_CONFIG is no JSON object: write it like '{"ShowReview": false}', or unset it.`);
  }
}

function isJsonObject(text) {
  try {
    return JSON.parse(text).constructor === Object;
  } catch {
    return false;
  }
}
