import {emptyFunction} from '@/utils/functions';

import {openShare, share} from './common';
import type {ShareEntryDriver} from './index';

// No app shares with a page. The page's address stands in for a share: "/share?text=Have%20a%20look" shares that text.
if (location.pathname === '/share') {
  const text = new URLSearchParams(location.search).get('text');
  if (text || !openShare.isOpen()) {
    share(text ? [{isString: true, value: text}] : []);
  }
}

export const driver: ShareEntryDriver = {...openShare, stepBack: emptyFunction};
