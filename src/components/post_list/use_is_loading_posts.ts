import {Events} from '@/constants/events';
import {useServerUrl} from '@/database/server_context';
import {events} from '@/platform/events';
import {useSignal} from '@/platform/signal';
import {EphemeralStore} from '@/utils/ephemeral_store';

export function useIsLoadingPosts(channelId: string): boolean {
  const serverUrl = useServerUrl();
  return useSignal(listen, () => EphemeralStore.isLoadingMessagesForChannel(serverUrl, channelId));
}

function listen(listener: () => void) {
  return events.on(Events.LOADING_CHANNEL_POSTS, listener);
}
