import {fetchUsersByIds} from '@/actions/remote/user';
import {socketClients} from '@/client/websocket/registry';
import {Events} from '@/constants/events';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfigValue} from '@/database/queries/config';
import {isActiveServer} from '@/database/queries/servers';
import {getCurrentUser, getUserById} from '@/database/queries/user';
import {events} from '@/platform/events';
import type {WebSocketMessage} from '@/types/websocket';
import {displayUsername} from '@/utils/user';

/** Tells the others that the user is typing. The composer decides how often. */
export function userTyping(serverUrl: string, channelId: string, rootId?: string): void {
  socketClients.get(serverUrl)?.sendUserTypingEvent(channelId, rootId);
}

/** Tells that somebody is typing, and that they have stopped when their next notice would be due. */
export async function handleUserTypingEvent(
  serverUrl: string,
  {data, broadcast}: WebSocketMessage<{user_id: string; parent_id?: string}>,
) {
  if (!(await isActiveServer(serverUrl))) {
    return;
  }
  const {database} = getServerDatabaseAndOperator(serverUrl);
  await fetchUsersByIds(serverUrl, [data.user_id]);
  const [user, me, period] = await Promise.all([
    getUserById(database, data.user_id),
    getCurrentUser(database),
    getConfigValue(database, 'TimeBetweenUserTypingUpdatesMilliseconds'),
  ]);
  const typing = {
    serverUrl,
    channelId: broadcast.channel_id,
    rootId: data.parent_id ?? '',
    userId: data.user_id,
    username: displayUsername(user, me?.locale),
    now: Date.now(),
  };
  events.emit(Events.USER_TYPING, typing);
  setTimeout(() => events.emit(Events.USER_STOP_TYPING, typing), parseInt(period ?? '', 10) || 0);
}
