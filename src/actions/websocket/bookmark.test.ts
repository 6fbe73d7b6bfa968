import {hearEvents} from '@test/events';
import {aBookmark} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

test('bookmarks follow a burst of events, but only in a channel of the user', async () => {
  const {database, server} = await signedInServer();
  const [a, b, c] = ['a', 'b', 'c'].map((id, sort_order) => aBookmark({id, sort_order}));
  await hearEvents(server, () => {
    for (const bookmark of [a, b, c, aBookmark({channel_id: 'elsewhere'})]) {
      server.emit('channel_bookmark_created', {bookmark: JSON.stringify(bookmark)});
    }
    const edit = {updated: {...b, id: 'b2'}, deleted: {...b, delete_at: 5}};
    server.emit('channel_bookmark_updated', {bookmarks: JSON.stringify(edit)});
    server.emit('channel_bookmark_sorted', {bookmarks: JSON.stringify([{...a, sort_order: 9}])});
    server.emit('channel_bookmark_deleted', {bookmark: JSON.stringify({...c, delete_at: 5})});
  });
  expect(await database.table('ChannelBookmark').sortBy('sortOrder').fetchIds()).toEqual(['b2', 'a']);
});
