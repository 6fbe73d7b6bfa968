import {MESSAGE_TYPE, SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {showSnackBar} from '@/managers/snack_bar';
import type {WebSocketMessage} from '@/types/websocket';
import {ensureString} from '@/utils/type_tests';

/** A plugin's word to the user, from whichever server. */
export function handleShowToast(_serverUrl: string, {data}: WebSocketMessage) {
  const customMessage = ensureString(data.message);
  if (customMessage) {
    showSnackBar({barType: SNACK_BAR_TYPE.PLUGIN_TOAST, type: MESSAGE_TYPE.DEFAULT, customMessage});
  }
}
