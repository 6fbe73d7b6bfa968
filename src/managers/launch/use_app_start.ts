import {useEffect, useState} from 'react';

import {listenForLinks} from '@/managers/navigation/deep_links';
import {device} from '@/platform/device';
import {keepAppForOffline, hideSplash} from '@/platform/runtime';
import {startDetached} from '@/utils/detached';
import {logError} from '@/utils/log';

import {determineInitialRoute} from './initial_route';
import {cleanup, initialize} from './lifecycle';
import {openLaunchRoute} from './route';

/** True once the first screen is chosen. If the app were drawn earlier, each step of the start would draw it again. */
export function useAppStart(): boolean {
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    startDetached(
      start().finally(() => setIsReady(true)),
      'Choosing the first screen',
    );
    return cleanup;
  }, []);

  useEffect(() => {
    if (!isReady) {
      return undefined;
    }
    hideSplash();
    startDetached(keepAppForOffline(), 'Keeping the app for offline use');
    const subscription = listenForLinks();
    return () => subscription.remove();
  }, [isReady]);

  return isReady;
}

/** Goes on after a failure, so that the user at least gets a sign-in screen and not the splash for ever. */
async function start() {
  try {
    await initialize();
    device.lockPortrait();
  } catch (error) {
    logError('Starting the managers failed', error);
  }
  openLaunchRoute(await determineInitialRoute());
}
