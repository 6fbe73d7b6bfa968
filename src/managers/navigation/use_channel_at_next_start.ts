import {useEffect} from 'react';

import {removeLastViewedChannelIdAndServer, storeLastViewedChannelIdAndServer} from '@/actions/local/global';
import {startDetached} from '@/utils/detached';

/** What the open views show, the newest last. While a window changes its width, a channel can have two. */
const shown: {id: string}[] = [];

/** The next start of the app opens this channel, or this screen that has taken a channel's place. */
export function useChannelAtNextStart(id: string): void {
  useEffect(() => {
    if (!id) {
      return undefined;
    }
    const own = {id};
    shown.push(own);
    noteNewest();
    return () => {
      shown.splice(shown.indexOf(own), 1);
      noteNewest();
    };
  }, [id]);
}

function noteNewest() {
  const newest = shown.at(-1);
  startDetached(
    newest ? storeLastViewedChannelIdAndServer(newest.id) : removeLastViewedChannelIdAndServer(),
    'Noting what is open',
  );
}
