import {type ActionResult, localAction} from '@/actions/frame';
import {QX_TABLES, SYSTEM_IDENTIFIERS, type SystemIdentifier} from '@/constants/database';
import type {ServerDataOperator} from '@/database/operator/server';
import {getLastFullSync} from '@/database/queries/system';
import {getSystemValue, type SystemValues} from '@/database/queries/system_value';
import {oneOf} from '@/database/records/conditions';
import type {Model} from '@/database/records/model';
import {inOrder} from '@/utils/in_order';

type ValueOf<Key extends SystemIdentifier> = Key extends keyof SystemValues ? SystemValues[Key] : string;

const KEY = SYSTEM_IDENTIFIERS;

type ListOfIds =
  | 'CLAIMED_SCHEDULED_POSTS'
  | 'DRAFTS_IN_DOUBT'
  | 'GIVEN_UP_POSTS'
  | 'RUNNING_COMMANDS'
  | 'UNREPORTED_READS';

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
    async ({operator}) => {
      await operator.handleSystem({systems: [{id: key, value}], prepareRecordsOnly: false});
      return {};
    },
    {logText},
  );
}

const inTurn = inOrder();

/** For a list that is stored as one value: replaces the entries of these ids by others, or takes them out. */
export function replaceInSystemList<Key extends ListOfIds>(
  serverUrl: string,
  key: Key,
  ids: readonly string[],
  ...added: SystemValues[Key]
): Promise<ActionResult> {
  return inTurn([serverUrl, key], () =>
    localAction('replaceInSystemList', serverUrl, async ({database}) => {
      const stored = (await getSystemValue(database, key)) ?? [];
      const others = stored.filter(({id}) => !ids.includes(id));
      const isChanged = others.length < stored.length || added.length > 0;
      return isChanged ? setSystemValue(serverUrl, key, [...others, ...added] as ValueOf<Key>) : {};
    }),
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

/** Notes when the server's version was last checked or, with `reset`, that it is due to be. Nothing reads this yet. */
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

// The functions below throw, so call them only within other actions.

export type CommonSystemValues = {
  lastUnreadChannelId?: string;
  currentUserId?: string;
  currentTeamId?: string;
  currentChannelId?: string;
  currentPushVerificationStatus?: string;
};

/** Prepares those of the values that are not undefined. An empty string clears the stored value. */
export function prepareCommonSystemValues(operator: ServerDataOperator, values: CommonSystemValues): Promise<Model[]> {
  const systems = [
    {id: KEY.LAST_UNREAD_CHANNEL_ID, value: values.lastUnreadChannelId},
    {id: KEY.CURRENT_USER_ID, value: values.currentUserId},
    {id: KEY.CURRENT_TEAM_ID, value: values.currentTeamId},
    {id: KEY.CURRENT_CHANNEL_ID, value: values.currentChannelId},
    {id: KEY.PUSH_VERIFICATION_STATUS, value: values.currentPushVerificationStatus},
  ].filter(({value}) => value !== undefined);
  return operator.handleSystem({systems, prepareRecordsOnly: true});
}

export function setCurrentUserId(operator: ServerDataOperator, currentUserId: string) {
  return setCommonSystemValues('setCurrentUserId', operator, {currentUserId});
}

export function setCurrentTeamId(operator: ServerDataOperator, currentTeamId: string) {
  return setCommonSystemValues('setCurrentTeamId', operator, {currentTeamId});
}

export function setCurrentChannelId(operator: ServerDataOperator, currentChannelId: string) {
  return setCommonSystemValues('setCurrentChannelId', operator, {currentChannelId});
}

export function setCurrentTeamAndChannelId(
  operator: ServerDataOperator,
  currentTeamId: string,
  currentChannelId: string,
) {
  return setCommonSystemValues('setCurrentTeamAndChannelId', operator, {currentTeamId, currentChannelId});
}

async function setCommonSystemValues<Values extends CommonSystemValues>(
  label: string,
  operator: ServerDataOperator,
  values: Values,
): Promise<Values> {
  await operator.batchRecords(await prepareCommonSystemValues(operator, values), label);
  return values;
}

export function setLastFullSync(operator: ServerDataOperator, time: number) {
  return operator.handleSystem({systems: [{id: KEY.WEBSOCKET, value: time}], prepareRecordsOnly: false});
}

/** Makes the next synchronisation fetch everything. */
export async function resetLastFullSync(operator: ServerDataOperator): Promise<Model[]> {
  return (await getLastFullSync(operator.database)) ? setLastFullSync(operator, 0) : [];
}
