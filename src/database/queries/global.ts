import {type Observable, of} from 'rxjs';

import {GLOBAL_IDENTIFIERS, QX_TABLES} from '@/constants/database';
import {getAppDatabaseAndOperator, openDatabases} from '@/database/manager/open_databases';
import type {GlobalModel} from '@/database/models/app/global';
import {like} from '@/database/records/conditions';
import type {Query} from '@/database/records/query';
import {select} from '@/utils/select';
import {ensureNumber, ensureString, isRecord} from '@/utils/type_tests';

type LastViewedTeam = {server_url: string; team_id: string};
/** For the lists of drafts and of threads, `channel_id` holds the name of their screen. */
type LastViewedChannel = {server_url: string; channel_id: string};
type LastViewedThread = {server_url: string; thread_id: string};

/** No query before start-up has opened the app database. */
export function queryGlobalValue(key: string): Query<GlobalModel> | undefined {
  return openDatabases.appDatabase?.database.table(QX_TABLES.APP.GLOBAL).where({id: key}).take(1);
}

export async function getDeviceToken(): Promise<string> {
  return ensureString(await getValueOrNothing(GLOBAL_IDENTIFIERS.DEVICE_TOKEN));
}

export async function getVoIPDeviceToken(): Promise<string> {
  return ensureString(await getValueOrNothing(GLOBAL_IDENTIFIERS.VOIP_DEVICE_TOKEN));
}

export async function getOnboardingViewed(): Promise<boolean> {
  return Boolean(await getValueOrNothing(GLOBAL_IDENTIFIERS.ONBOARDING));
}

export async function getFirstLaunch(): Promise<number> {
  return ensureNumber(await getValue(GLOBAL_IDENTIFIERS.FIRST_LAUNCH));
}

export async function getLastAskedForReview(): Promise<number> {
  return ensureNumber(await getValue(GLOBAL_IDENTIFIERS.LAST_ASK_FOR_REVIEW));
}

export async function getDontAskForReview(): Promise<boolean> {
  return Boolean(await getValue(GLOBAL_IDENTIFIERS.DONT_ASK_FOR_REVIEW));
}

export async function getLastViewedTeamIdAndServer(): Promise<LastViewedTeam | undefined> {
  const value = await getValue(GLOBAL_IDENTIFIERS.LAST_VIEWED_TEAM);
  return isRecord(value)
    ? {server_url: ensureString(value.server_url), team_id: ensureString(value.team_id)}
    : undefined;
}

export async function getLastViewedChannelIdAndServer(): Promise<LastViewedChannel | undefined> {
  const value = await getValue(GLOBAL_IDENTIFIERS.LAST_VIEWED_CHANNEL);
  return isRecord(value)
    ? {server_url: ensureString(value.server_url), channel_id: ensureString(value.channel_id)}
    : undefined;
}

export async function getLastViewedThreadIdAndServer(): Promise<LastViewedThread | undefined> {
  const value = await getValue(GLOBAL_IDENTIFIERS.LAST_VIEWED_THREAD);
  return isRecord(value)
    ? {server_url: ensureString(value.server_url), thread_id: ensureString(value.thread_id)}
    : undefined;
}

/** The draft whose picker was open when the app ended. */
export async function getPickPlace() {
  const value = await getValue(GLOBAL_IDENTIFIERS.PICK_PLACE);
  return isRecord(value)
    ? {
        serverUrl: ensureString(value.serverUrl),
        channelId: ensureString(value.channelId),
        rootId: ensureString(value.rootId),
      }
    : undefined;
}

/** The sessions that were ending when the app was closed. */
export async function getEndingSessions(): Promise<Array<{serverUrl: string; removeServer: boolean}>> {
  const {ENDING_SESSION} = GLOBAL_IDENTIFIERS;
  const {database} = getAppDatabaseAndOperator();
  const rows = await database
    .table(QX_TABLES.APP.GLOBAL)
    .where({id: like(`${ENDING_SESSION}%`)})
    .fetch();
  return rows.map(({id, value}) => ({serverUrl: id.slice(ENDING_SESSION.length), removeServer: value === true}));
}

/** `serverKey` is `urlSafeBase64Encode` of the server's URL. */
export async function getPushDisabledInServerAcknowledged(serverKey: string): Promise<boolean> {
  return Boolean(await getValue(GLOBAL_IDENTIFIERS.PUSH_DISABLED_ACK + serverKey));
}

export function observeTutorialWatched(tutorial: string): Observable<boolean> {
  return observeIsSet(tutorial);
}

async function getValue(key: string): Promise<unknown> {
  return (await queryGlobalValue(key)?.fetchFirst())?.value;
}

function getValueOrNothing(key: string): Promise<unknown> {
  return getValue(key).catch(() => undefined);
}

function observeIsSet(key: string): Observable<boolean> {
  return select(queryGlobalValue(key)?.observeFirst() ?? of(undefined), (row) => Boolean(row?.value));
}
