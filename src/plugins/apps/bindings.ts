// What a server's apps offer: entries in menus, and slash commands.
import {combineLatest, distinctUntilChanged, map, type Observable, of} from 'rxjs';

import {remoteAction} from '@/actions/frame';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {MAX_DRAWN_PARTS} from '@/constants/view';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getMyChannel, getTeamIdOfChannel} from '@/database/queries/channel';
import {getConfigBooleanValue, observeConfigBooleanValue} from '@/database/queries/config';
import {getCurrentChannelId, getCurrentUserId} from '@/database/queries/system';
import type {AppBinding, AppForm} from '@/types/app';
import {isPassingFailure} from '@/utils/errors';
import {newestRun} from '@/utils/newest_run';
import {perServer} from '@/utils/per_server';
import {createServerStore} from '@/utils/store';

import {runnableEntries, validateBindings} from './cleaning';

/** Bindings are kept for the channel on screen, and for that of the thread opened last. These can be two channels. */
type Conversation = 'channel' | 'thread';

/** What apps offer in a channel. `forms` are those fetched for its commands. They are dropped with the bindings. */
type Offer = {channelId: string; bindings: AppBinding[]; forms: ReadonlyMap<string, AppForm>};

type FetchOptions = {conversation?: Conversation; groupLabel?: RequestGroupLabel};

const NOTHING: Offer = {channelId: '', bindings: [], forms: new Map()};

const offers = createServerStore(NOTHING);

/** False once a server has refused to list its bindings. Each synchronisation asks again. */
const answers = createServerStore(true);

const fetches = perServer(
  () => ({channel: newestRun(), thread: newestRun()}),
  ({channel, thread}) => [channel, thread].forEach((run) => run.cancel()),
);

export async function isAppsEnabled(serverUrl: string): Promise<boolean> {
  return answers.of(serverUrl).get() && (await areAppsAllowed(serverUrl));
}

function observeIsAppsEnabled(serverUrl: string): Observable<boolean> {
  const database = findServerDatabase(serverUrl);
  if (!database) {
    return of(false);
  }
  const isAllowed = observeConfigBooleanValue(database, 'FeatureFlagAppsEnabled');
  return combineLatest([isAllowed, answers.of(serverUrl).observe()]).pipe(
    map((facts) => facts.every(Boolean)),
    distinctUntilChanged(),
  );
}

/** Called after a switch to the channel. */
export async function fetchChannelBindings(
  serverUrl: string,
  channelId: string,
  groupLabel?: RequestGroupLabel,
): Promise<void> {
  if (await isAppsEnabled(serverUrl)) {
    await fetchBindings(serverUrl, channelId, {groupLabel});
  }
}

/** Called after a thread of the channel was opened. */
export async function fetchThreadBindings(
  serverUrl: string,
  channelId: string,
  groupLabel?: RequestGroupLabel,
): Promise<void> {
  if (!(await isAppsEnabled(serverUrl))) {
    return;
  }
  const {channelId: shownId, bindings} = offers.of(serverUrl, 'channel').get();
  if (shownId === channelId) {
    fetches.get(serverUrl).thread.cancel();
    offers.of(serverUrl, 'thread').set({channelId, bindings, forms: new Map()});
  } else {
    await fetchBindings(serverUrl, channelId, {conversation: 'thread', groupLabel});
  }
}

/** For a command that is sent before the bindings of its channel have come. */
export async function ensureBindings(serverUrl: string, channelId: string, conversation: Conversation): Promise<void> {
  if (offers.of(serverUrl, conversation).get().channelId !== channelId) {
    await (conversation === 'thread' ? fetchThreadBindings : fetchChannelBindings)(serverUrl, channelId);
  }
}

/** Fetches the bindings anew. Also finds out whether apps have been switched on or off, or work again. */
export async function refreshAppBindings(serverUrl: string, groupLabel?: RequestGroupLabel): Promise<void> {
  const database = findServerDatabase(serverUrl);
  if (!database || !(await areAppsAllowed(serverUrl))) {
    forgetApps(serverUrl);
    return;
  }
  const offeredIn = async (conversation: Conversation) => {
    const {channelId} = offers.of(serverUrl, conversation).get();
    return (await getMyChannel(database, channelId))?.id;
  };
  // With threads, drafts or checklists on screen no channel is open. Then the last one's bindings are refreshed.
  const channelId = (await getCurrentChannelId(database)) || (await offeredIn('channel'));
  if (channelId) {
    await fetchBindings(serverUrl, channelId, {groupLabel});
  } else {
    // After a sign-in no channel has been open yet. The first one will ask.
    answers.removeServer(serverUrl);
  }
  const threadChannelId = await offeredIn('thread');
  if (threadChannelId) {
    await fetchThreadBindings(serverUrl, threadChannelId, groupLabel);
  }
}

/** The entries of all apps for the menu at one of `AppBindingLocations`. */
export function observeBindings(serverUrl: string, location: string): Observable<AppBinding[]> {
  const offer = offers.of(serverUrl, 'channel').observe();
  return combineLatest([observeIsAppsEnabled(serverUrl), offer]).pipe(
    map(([isEnabled, {bindings}]) => (isEnabled ? runnableEntries(entriesAt(bindings, location)) : [])),
    map((entries) => entries.slice(0, MAX_DRAWN_PARTS)),
  );
}

/** The same entries as a tree, as commands need them. */
export function getBindings(serverUrl: string, location: string, conversation: Conversation = 'channel'): AppBinding[] {
  return entriesAt(offers.of(serverUrl, conversation).get().bindings, location);
}

/** Emits whenever the server has sent the bindings anew. Emits undefined where it has no apps. */
export function observeAllBindings(
  serverUrl: string,
  conversation: Conversation,
): Observable<AppBinding[] | undefined> {
  return combineLatest([observeIsAppsEnabled(serverUrl), offers.of(serverUrl, conversation).observe()]).pipe(
    map(([isEnabled, {bindings}]) => (isEnabled ? bindings : undefined)),
    distinctUntilChanged(),
  );
}

export function getCommandForm(serverUrl: string, key: string, conversation: Conversation): AppForm | undefined {
  return offers.of(serverUrl, conversation).get().forms.get(key);
}

export function setCommandForm(serverUrl: string, key: string, form: AppForm, conversation: Conversation): void {
  const offer = offers.of(serverUrl, conversation);
  offer.set({...offer.get(), forms: new Map(offer.get().forms).set(key, form)});
}

function forgetApps(serverUrl: string): void {
  fetches.remove(serverUrl);
  offers.removeServer(serverUrl);
  answers.removeServer(serverUrl);
}

async function fetchBindings(
  serverUrl: string,
  channelId: string,
  {conversation = 'channel', groupLabel}: FetchOptions,
): Promise<void> {
  const isNewest = fetches.get(serverUrl)[conversation].begin();
  const result = await remoteAction(
    'fetchBindings',
    serverUrl,
    async ({client, database}) => {
      const teamId = await getTeamIdOfChannel(database, channelId);
      const userId = await getCurrentUserId(database);
      return {bindings: validateBindings(await client.getAppsBindings(userId, channelId, teamId, groupLabel))};
    },
    {logoutCheck: 'off'},
  );
  // A server that is out of reach says nothing about its apps, so their earlier bindings stay.
  if (!isNewest() || ('error' in result && isPassingFailure(result.error))) {
    return;
  }
  const bindings = 'error' in result ? [] : result.bindings;
  offers.of(serverUrl, conversation).set({channelId, bindings, forms: new Map()});
  answers.of(serverUrl).set(!('error' in result));
}

async function areAppsAllowed(serverUrl: string): Promise<boolean> {
  const database = findServerDatabase(serverUrl);
  return Boolean(database && (await getConfigBooleanValue(database, 'FeatureFlagAppsEnabled')));
}

function entriesAt(bindings: AppBinding[], menu: string): AppBinding[] {
  return bindings.filter(({location}) => location === menu).flatMap((entry) => entry.bindings ?? []);
}
