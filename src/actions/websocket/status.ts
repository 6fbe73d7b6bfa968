import {setCurrentUserStatus} from '@/actions/local/status';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import type {WebSocketMessage} from '@/types/websocket';

export async function handleStatusChangedEvent(
  serverUrl: string,
  {data}: WebSocketMessage<{user_id?: string; status: string}>,
) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  if (!data.user_id || data.user_id === (await getCurrentUserId(database))) {
    await setCurrentUserStatus(serverUrl, data.status);
  }
}
