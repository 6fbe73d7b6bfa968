import {type ActionResult, remoteAction} from '@/actions/frame';
import {untilGone} from '@/actions/until_copied';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {connectionIdOf} from '@/client/websocket/registry';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelBookmarkById, queryBookmarks} from '@/database/queries/bookmark';
import {getChannelBookmarksEnabled} from '@/database/queries/features';
import type {RawChannelBookmark} from '@/types/bookmark';
import {logError} from '@/utils/log';

/** Fetches all, also when some are stored: an event may have brought a new bookmark without those before it. */
export function fetchChannelBookmarks(
  serverUrl: string,
  channelId: string,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<{bookmarks: RawChannelBookmark[]}>> {
  return remoteAction(
    'fetchChannelBookmarks',
    serverUrl,
    async ({client, database, operator}) => {
      if (!(await getChannelBookmarksEnabled(database))) {
        return {bookmarks: []};
      }
      const findStored = async () => (await queryBookmarks(database, channelId).fetch()).map((row) => row.toApi());
      const storedBefore = await findStored();
      const bookmarks = await client.getChannelBookmarksForChannel(channelId, 0, groupLabel);
      const stored = await findStored();
      if (JSON.stringify(stored) !== JSON.stringify(storedBefore)) {
        // What an event has changed meanwhile may be newer than the answer.
        return fetchChannelBookmarks(serverUrl, channelId, groupLabel);
      }
      const gone = stored.filter(({id}) => !bookmarks.some((bookmark) => bookmark.id === id));
      const listed = [...bookmarks, ...gone.map(asDeleted)];
      if (listed.length > 0) {
        await store(operator, listed);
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
    const bookmarks = await untilGone(() =>
      client.deleteChannelBookmark(channelId, bookmarkId, connectionIdOf(serverUrl)),
    );
    const stored = await getChannelBookmarkById(database, bookmarkId);
    if (stored) {
      await store(operator, [asDeleted(stored.toApi())]);
    }
    return {bookmarks};
  });
}

const changeBookmarks: typeof remoteAction = (name, serverUrl, work) =>
  remoteAction(name, serverUrl, work, {log: logError, hasNoEcho: true});

function asDeleted(bookmark: RawChannelBookmark): RawChannelBookmark {
  return {...bookmark, delete_at: Date.now()};
}

function store(operator: ServerDataOperator, bookmarks: RawChannelBookmark[]) {
  return operator.handleChannelBookmark({bookmarks, prepareRecordsOnly: false});
}
