import {MESSAGE_TYPE, SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {isActiveServer} from '@/database/queries/servers';
import {showSnackBar} from '@/managers/snack_bar';
import type {WebSocketMessage} from '@/types/websocket';
import {ensureString} from '@/utils/type_tests';

/** Shows a plugin's message. The bar does not name the server, so only the active one may show messages. */
export async function handleShowToast(serverUrl: string, {data}: WebSocketMessage): Promise<void> {
  const customMessage = ensureString(data.message);
  if (customMessage && (await isActiveServer(serverUrl))) {
    showSnackBar({barType: SNACK_BAR_TYPE.PLUGIN_TOAST, type: MESSAGE_TYPE.DEFAULT, customMessage});
  }
}
