import {MESSAGE_TYPE, SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {isActiveServer} from '@/database/queries/servers';
import {showSnackBar} from '@/managers/snack_bar';
import type {WebSocketMessage} from '@/types/websocket';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logDebug} from '@/utils/log';
import {ensureString} from '@/utils/type_tests';

/** A plugin has refused a file. The user is told, unless it was a thumbnail or they look at another server by now. */
export async function handleFileDownloadRejected(serverUrl: string, {data}: WebSocketMessage): Promise<void> {
  const fileId = ensureString(data.file_id);
  const reason = ensureString(data.rejection_reason);
  if (!fileId) {
    logDebug('[handleFileDownloadRejected] No file_id in event, skipping');
    return;
  }
  EphemeralStore.addRejectedFile(serverUrl, fileId, reason);
  if (data.download_type !== 'thumbnail' && (await isActiveServer(serverUrl))) {
    const barType = SNACK_BAR_TYPE.FILE_DOWNLOAD_REJECTED;
    showSnackBar({barType, type: MESSAGE_TYPE.ERROR, customMessage: reason || undefined});
  }
}
