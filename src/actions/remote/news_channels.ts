import {combineLatest, distinctUntilChanged, map, type Observable, of} from 'rxjs';

import {requestAction} from '@/actions/frame';
import {MINUTE} from '@/constants/durations';
import {startDetached} from '@/utils/detached';
import {safeParseJSONStringArray} from '@/utils/json';
import {perServer} from '@/utils/per_server';
import {createStore} from '@/utils/store';

const LIST_LIFETIME = 5 * MINUTE;

const servers = perServer(() => ({
  /** In lower case. Empty for users who may post in news channels. */
  readOnlyNames: createStore<ReadonlySet<string>>(new Set()),
  fetchedAt: 0,
  isFetching: false,
}));

/** Whether this is a news channel in which the user may only read. Fetches the list again if it is old. */
export function observeIsNewsReadOnly(
  serverUrl: string,
  channelName: Observable<string | undefined>,
): Observable<boolean> {
  if (!serverUrl) {
    return of(false);
  }
  const {readOnlyNames, fetchedAt} = servers.get(serverUrl);
  if (Date.now() - fetchedAt > LIST_LIFETIME) {
    startDetached(fetchNewsReadOnlyChannels(serverUrl), 'Fetching the news channels');
  }
  return combineLatest([readOnlyNames.observe(), channelName]).pipe(
    map(([names, name]) => (name ? names.has(name.toLowerCase()) : false)),
    distinctUntilChanged(),
  );
}

/**
 * Fetches the list of these channels. Logs no failure, because the request fails on every server without the plugin.
 */
export async function fetchNewsReadOnlyChannels(serverUrl: string): Promise<void> {
  const news = servers.get(serverUrl);
  if (news.isFetching) {
    return;
  }
  news.isFetching = true;
  await requestAction(
    'fetchNewsReadOnlyChannels',
    serverUrl,
    async (client) => {
      const {channel_names, can_post} = await client.getReadOnlyChannels();
      const names = can_post ? [] : safeParseJSONStringArray(channel_names);
      news.readOnlyNames.set(new Set(names.map((name) => name.toLowerCase())));
      news.fetchedAt = Date.now();
      return {};
    },
    {log: false, logoutCheck: 'off'},
  );
  news.isFetching = false;
}
