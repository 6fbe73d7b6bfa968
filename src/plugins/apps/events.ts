import {parseField} from '@/actions/websocket/parse_field';
import {Screens} from '@/constants/screens';
import {isActiveServer} from '@/database/queries/servers';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {InteractiveDialogConfig} from '@/types/integration';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {whenTypingPauses} from '@/utils/hands';
import {perServer} from '@/utils/per_server';

import {readDialog} from './dialog_records';

// The answer to a command or button brings a trigger id, and its dialog comes as an event. Either can be first.
const newest = perServer((): {triggerId: string; channelId: string; dialog?: InteractiveDialogConfig} => ({
  triggerId: '',
  channelId: '',
}));

export async function handleOpenDialogEvent(serverUrl: string, event: WebSocketMessage): Promise<void> {
  const config = parseField<InteractiveDialogConfig>(event, 'dialog');
  const dialog = readDialog(config?.dialog);
  if (config && dialog) {
    newest.get(serverUrl).dialog = {...config, dialog};
    await openAnnouncedDialog(serverUrl);
  }
}

export function setTriggerId(serverUrl: string, triggerId: string, channelId: string): void {
  Object.assign(newest.get(serverUrl), {triggerId, channelId});
  startDetached(openAnnouncedDialog(serverUrl), 'Opening a dialog');
}

async function openAnnouncedDialog(serverUrl: string): Promise<void> {
  await whenTypingPauses();
  // When another server is on screen by now, a dialog opened over it would send its values to that server.
  if (!(await isActiveServer(serverUrl))) {
    return;
  }
  const known = newest.get(serverUrl);
  const {triggerId, channelId, dialog} = known;
  if (triggerId && dialog?.trigger_id === triggerId) {
    // The event may be sent again after a reconnection, but must not open the dialog twice.
    known.triggerId = '';
    navigateToScreen(Screens.DIALOG_ROUTER, {config: dialog, channelId});
  }
}
