import {useEffect} from 'react';

import {removeLastViewedChannelIdAndServer, storeLastViewedChannelIdAndServer} from '@/actions/local/global';
import {startDetached} from '@/utils/detached';

/** The view that was opened last. A window that changes its width closes the old one after it. */
let newest = {};

/** The next start of the app opens this channel, or this screen that has taken a channel's place. */
export function useChannelAtNextStart(id: string): void {
  useEffect(() => {
    if (!id) {
      return undefined;
    }
    const own = {};
    newest = own;
    startDetached(storeLastViewedChannelIdAndServer(id), 'Noting what is open');
    return () => {
      if (newest === own) {
        startDetached(removeLastViewedChannelIdAndServer(), 'Noting what was closed');
      }
    };
  }, [id]);
}
