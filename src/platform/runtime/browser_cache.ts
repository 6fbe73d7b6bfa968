import {delay, untilItSucceeds} from '@/utils/promises';

/** The first screen has the line to itself. */
const HEAD_START_MS = 2000;

/** The build names the files in the page. An address never changes its content, so the browser keeps what it got. */
export async function fetchRestOfApp(): Promise<void> {
  await delay(HEAD_START_MS);
  for (const {href} of document.querySelectorAll<HTMLLinkElement>('link[rel="rest-of-app"]')) {
    await untilItSucceeds(async () => (await fetch(href, {priority: 'low'})).blob());
  }
}
