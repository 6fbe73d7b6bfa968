import {useRef} from 'react';

import type {DraftPlace} from '@/actions/local/draft_change';
import {userTyping} from '@/actions/websocket/typing';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue, observeConfigIntValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';

/**
 * Returns a function to call at each edit. It tells the others as often as the server allows, but not in large
 * channels.
 */
export function useTypingNotice({serverUrl, channelId, rootId}: DraftPlace, membersCount: number) {
  const {database} = useServer();
  const lastToldAt = useRef(0);
  const config = useObservedAll(
    () => ({
      isEnabled: observeConfigBooleanValue(database, 'EnableUserTypingMessages'),
      period: observeConfigIntValue(database, 'TimeBetweenUserTypingUpdatesMilliseconds'),
      memberLimit: observeConfigIntValue(database, 'MaxNotificationsPerChannel'),
    }),
    [database],
  );

  return (text: string) => {
    const now = Date.now();
    if (text && config?.isEnabled && membersCount < config.memberLimit && lastToldAt.current + config.period < now) {
      lastToldAt.current = now;
      userTyping(serverUrl, channelId, rootId);
    }
  };
}
