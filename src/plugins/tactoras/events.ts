import type {EventRow} from '@/actions/websocket/handler';
import {parseField} from '@/actions/websocket/parse_field';
import {WebsocketEvents as Event} from '@/constants/websocket';
import type {RawTactoraRun} from '@/types/tactora';
import type {WebSocketMessage} from '@/types/websocket';
import {isRecord} from '@/utils/type_tests';

import {isFollowed} from './followed';
import {storeRunChange, type RunChange} from './run_change';
import {inTurn, storeRuns} from './storing';

/** The checklist plugin's rows of the event table. */
export const TACTORA_EVENT_ROWS: readonly EventRow[] = [
  [Event.TACTORA_RUN_CREATED, [handleRunCreated]],
  [Event.TACTORA_RUN_UPDATED, [handleRunUpdated]],
  [Event.TACTORA_RUN_UPDATED_INCREMENTAL, [handleRunChanged]],
];

function handleRunCreated(serverUrl: string, event: WebSocketMessage) {
  return storeRun(serverUrl, parseField<{tactora_run?: RawTactoraRun}>(event, 'payload')?.tactora_run);
}

function handleRunUpdated(serverUrl: string, event: WebSocketMessage) {
  return storeRun(serverUrl, parseField<RawTactoraRun>(event, 'payload'));
}

async function handleRunChanged(serverUrl: string, event: WebSocketMessage) {
  const change = parseField<RunChange>(event, 'payload');
  if (isRecord(change?.changed_fields)) {
    await inTurn(serverUrl, () => storeRunChange(serverUrl, change));
  }
}

/** Stores runs of followed channels only. The others fetch theirs when they are shown. */
async function storeRun(serverUrl: string, run?: RawTactoraRun) {
  if (isRecord(run)) {
    await inTurn(serverUrl, async () => {
      if (isFollowed(serverUrl, run.channel_id)) {
        await storeRuns(serverUrl, [run]);
      }
    });
  }
}
