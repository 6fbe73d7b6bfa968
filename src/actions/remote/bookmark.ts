import {remoteAction} from '@/actions/frame';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {connectionIdOf} from '@/client/websocket/registry';
import type {ServerDataOperator} from '@/database/operator/server';
import {getBookmarksSince, getChannelBookmarkById} from '@/database/queries/bookmark';
import {getChannelBookmarksEnabled} from '@/database/queries/features';
import type {RawChannelBookmark} from '@/types/bookmark';
import {unlessGone} from '@/utils/errors';
import {logError} from '@/utils/log';

/** Fetches the bookmarks that have changed since the newest stored one. */
export function fetchChannelBookmarks(serverUrl: string, channelId: string, groupLabel?: RequestGroupLabel) {
  return remoteAction(
    'fetchChannelBookmarks',
    serverUrl,
    async ({client, database, operator}) => {
      if (!(await getChannelBookmarksEnabled(database))) {
        return {bookmarks: []};
      }
      const since = await getBookmarksSince(database, channelId);
      const bookmarks = await client.getChannelBookmarksForChannel(channelId, since, groupLabel);
      if (bookmarks.length > 0) {
        await store(operator, bookmarks);
      }
      return {bookmarks};
    },
    {log: logError},
  );
}

export function createChannelBookmark(serverUrl: string, channelId: string, draft: Partial<RawChannelBookmark>) {
  return changeBookmarks('createChannelBookmark', serverUrl, async ({client, operator}) => {
    const bookmark = await client.createChannelBookmark(channelId, draft, connectionIdOf(serverUrl));
    await store(operator, [bookmark]);
    return {bookmark};
  });
}

/** What is left out stays as it is on the server. */
export function editChannelBookmark(
  serverUrl: string,
  channelId: string,
  edits: Partial<RawChannelBookmark> & {id: string},
) {
  return changeBookmarks('editChannelBookmark', serverUrl, async ({client, operator}) => {
    const bookmarks = await client.updateChannelBookmark(channelId, edits, connectionIdOf(serverUrl));
    await store(operator, [bookmarks.updated, bookmarks.deleted ?? []].flat());
    return {bookmarks};
  });
}

export function deleteChannelBookmark(serverUrl: string, channelId: string, bookmarkId: string) {
  return changeBookmarks('deleteChannelBookmark', serverUrl, async ({client, database, operator}) => {
    const bookmarks = await client
      .deleteChannelBookmark(channelId, bookmarkId, connectionIdOf(serverUrl))
      .catch(unlessGone);
    const stored = await getChannelBookmarkById(database, bookmarkId);
    if (stored) {
      await store(operator, [{...stored.toApi(), delete_at: Date.now()}]);
    }
    return {bookmarks};
  });
}

const changeBookmarks: typeof remoteAction = (name, serverUrl, work) =>
  remoteAction(name, serverUrl, work, {log: logError, hasNoEcho: true});

function store(operator: ServerDataOperator, bookmarks: RawChannelBookmark[]) {
  return operator.handleChannelBookmark({bookmarks, prepareRecordsOnly: false});
}
