import {type ActionResult, localAction} from '@/actions/frame';
import {QX_TABLES, SYSTEM_IDENTIFIERS, type SystemIdentifier} from '@/constants/database';
import type {SystemValues} from '@/database/queries/system_value';
import {oneOf} from '@/database/records/conditions';

type ValueOf<Key extends SystemIdentifier> = Key extends keyof SystemValues ? SystemValues[Key] : string;

const KEY = SYSTEM_IDENTIFIERS;

/** Writes one row of the System table at once. `logText` names the caller when that fails. */
export function setSystemValue<Key extends SystemIdentifier>(
  serverUrl: string,
  key: Key,
  value: ValueOf<Key>,
  logText?: string,
): Promise<ActionResult> {
  return localAction(
    'setSystemValue',
    serverUrl,
    async ({database, operator}) => {
      await database.write(await operator.handleSystem({systems: [{id: key, value}], prepareRecordsOnly: true}));
      return {};
    },
    {logText},
  );
}

/** Null deletes the value. */
export function setDisconnectedSince(serverUrl: string, time: number | null): Promise<ActionResult> {
  return time === null
    ? deleteSystemValues('setDisconnectedSince', serverUrl, [KEY.DISCONNECTED_SINCE])
    : setSystemValue(serverUrl, KEY.DISCONNECTED_SINCE, time, 'setDisconnectedSince');
}

export function setOfflineSince(serverUrl: string, time: number): Promise<ActionResult> {
  return setSystemValue(serverUrl, KEY.OFFLINE_SINCE, time, 'setOfflineSince');
}

export function setLastSeenTime(serverUrl: string, time: number): Promise<ActionResult> {
  return setSystemValue(serverUrl, KEY.LAST_SEEN_TIME, time, 'setLastSeenTime');
}

export function clearEphemeralModeState(serverUrl: string): Promise<ActionResult> {
  return deleteSystemValues('clearEphemeralModeState', serverUrl, [KEY.OFFLINE_SINCE, KEY.LAST_SEEN_TIME]);
}

/** A reset asks for a new check. */
export function setLastServerVersionCheck(serverUrl: string, {reset = false} = {}): Promise<ActionResult> {
  return setSystemValue(serverUrl, KEY.LAST_SERVER_VERSION_CHECK, reset ? 0 : Date.now(), 'setLastServerVersionCheck');
}

export function setGlobalThreadsTab(serverUrl: string, tab: SystemValues['GLOBAL_THREADS_TAB']): Promise<ActionResult> {
  return setSystemValue(serverUrl, KEY.GLOBAL_THREADS_TAB, tab, 'setGlobalThreadsTab');
}

export function dismissAnnouncement(serverUrl: string, bannerText: string): Promise<ActionResult> {
  const logText = 'An error occurred while dismissing an announcement';
  return setSystemValue(serverUrl, KEY.LAST_DISMISSED_BANNER, bannerText, logText);
}

function deleteSystemValues(name: string, serverUrl: string, keys: SystemIdentifier[]) {
  return localAction(
    name,
    serverUrl,
    async ({database}) => {
      await database
        .table(QX_TABLES.SERVER.SYSTEM)
        .where({id: oneOf(keys)})
        .destroyAllPermanently();
      return {};
    },
    {logText: name},
  );
}
