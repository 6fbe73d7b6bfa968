import {useEffect, useState} from 'react';

import {listenForLinks} from '@/managers/navigation/deep_links';
import {device} from '@/platform/device';
import {keepAppForOffline, hideSplash} from '@/platform/runtime';
import {startDetached} from '@/utils/detached';
import {logError} from '@/utils/log';

import {cleanup, initialize} from './lifecycle';

/** True once the start has been tried. After a failure too: a sign-in screen is better than a splash for ever. */
export function useAppStart(): boolean {
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    initialize()
      .then(device.lockPortrait)
      .finally(() => setIsReady(true))
      .catch((error: unknown) => logError('Starting the managers failed', error));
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
