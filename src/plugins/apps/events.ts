import {parseField} from '@/actions/websocket/parse_field';
import {Screens} from '@/constants/screens';
import {getActiveServerUrl} from '@/database/queries/servers';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {InteractiveDialogConfig} from '@/types/integration';
import type {WebSocketMessage} from '@/types/websocket';
import {perServer} from '@/utils/per_server';

import {readDialog} from './dialog_records';

// A command or button is answered with an id, and its dialog comes as an event of its own: either can be first.
const newest = perServer((): {triggerId: string; dialog?: InteractiveDialogConfig} => ({triggerId: ''}));

/** A dialog for whoever looks at another server would cover that one. */
export async function handleOpenDialogEvent(serverUrl: string, event: WebSocketMessage): Promise<void> {
  const config = parseField<InteractiveDialogConfig>(event, 'dialog');
  const dialog = readDialog(config?.dialog);
  if (config && dialog && serverUrl === (await getActiveServerUrl())) {
    newest.get(serverUrl).dialog = {...config, dialog};
    openAnnouncedDialog(serverUrl);
  }
}

export function setTriggerId(serverUrl: string, triggerId: string): void {
  newest.get(serverUrl).triggerId = triggerId;
  openAnnouncedDialog(serverUrl);
}

function openAnnouncedDialog(serverUrl: string): void {
  const known = newest.get(serverUrl);
  const {triggerId, dialog} = known;
  if (triggerId && dialog?.trigger_id === triggerId) {
    // The event can come again, as after a reconnection.
    known.triggerId = '';
    navigateToScreen(Screens.DIALOG_ROUTER, {config: dialog});
  }
}
