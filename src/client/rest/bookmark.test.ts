import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getChannelBookmarksForChannel('c1', 0), 'GET /api/v4/channels/c1/bookmarks?bookmarks_since=0'],
  [
    (c) => c.createChannelBookmark('c1', {type: 'link'}),
    'POST /api/v4/channels/c1/bookmarks',
    {type: 'link'},
    {'connection-id': ''},
  ],
  [
    (c) => c.updateChannelBookmark('c1', {id: 'b1'}, 'line'),
    'PATCH /api/v4/channels/c1/bookmarks/b1',
    {id: 'b1'},
    {'connection-id': 'line'},
  ],
  [
    (c) => c.updateChannelBookmarkSortOrder('c1', 'b1', 0, 'line'),
    'POST /api/v4/channels/c1/bookmarks/b1/sort_order',
    0,
    {'connection-id': 'line'},
  ],
  [
    (c) => c.deleteChannelBookmark('c1', 'b1', 'line'),
    'DELETE /api/v4/channels/c1/bookmarks/b1',
    undefined,
    {'connection-id': 'line'},
  ],
]);
