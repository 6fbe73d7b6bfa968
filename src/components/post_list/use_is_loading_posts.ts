import {useSyncExternalStore} from 'react';

import {Events} from '@/constants/events';
import {useServerUrl} from '@/database/server_context';
import {events} from '@/platform/events';
import {EphemeralStore} from '@/utils/ephemeral_store';

export function useIsLoadingPosts(channelId: string): boolean {
  const serverUrl = useServerUrl();
  return useSyncExternalStore(subscribe, () => EphemeralStore.isLoadingMessagesForChannel(serverUrl, channelId));
}

function subscribe(onChange: () => void) {
  const subscription = events.on(Events.LOADING_CHANNEL_POSTS, onChange);
  return () => subscription.remove();
}
