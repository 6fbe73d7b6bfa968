import {startDetached} from '@/utils/detached';
import {delay, untilItSucceeds} from '@/utils/promises';

/** For this time, the first screen has the network to itself. */
const HEAD_START_MS = 2000;

/** The build writes the worker and names it in the page. Metro's page has none. */
export async function keepAppForOffline(): Promise<void> {
  // On a full disk, Chromium deletes what a site has stored, unless it has agreed to keep it. It decides that by
  // itself. Firefox is not asked, because it would ask the user.
  if ('userAgentData' in navigator) {
    startDetached(navigator.storage.persist(), 'Asking to keep what is stored');
  }
  const link = document.querySelector<HTMLLinkElement>('link[rel="service-worker"]');
  if (link && 'serviceWorker' in navigator) {
    await delay(HEAD_START_MS);
    await untilItSucceeds(() => install(link.href));
  }
}

async function install(address: string): Promise<void> {
  const {installing} = await navigator.serviceWorker.register(address);
  if (installing) {
    await new Promise((resolve) => installing.addEventListener('statechange', resolve, {once: true}));
    if (installing.state === 'redundant') {
      throw new Error('Not all files of the app could be fetched');
    }
  }
}
