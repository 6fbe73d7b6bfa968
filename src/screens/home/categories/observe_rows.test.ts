import {eventually} from '@test/eventually';
import {emptyServerDatabase, storeRows} from '@test/server_database';
import {emissionsOf} from '@test/streams';

import type {CategoryModel} from '@/database/models/category';
import type {Editable} from '@/database/records/model';
import {beginOpening, noteMessagesDrawn} from '@/managers/reading';
import type {ChannelType} from '@/types/channel';

import {observeFlattenedCategories} from './observe_rows';
import type {FlattenedItem} from './rows';

/**
 * Its id is its name, and for a direct conversation also the partner's id. Unless `lastViewedAt` is 0, it was viewed.
 */
type Channel = {
  id: string;
  type?: ChannelType;
  isUnread?: boolean;
  mentionsCount?: number;
  lastPostAt?: number;
  lastViewedAt?: number;
  createAt?: number;
  deleteAt?: number;
  isMuted?: boolean;
};
type Category = Partial<Editable<CategoryModel>> & {channels: Channel[]};
type Sidebar = {
  categories: Category[];
  preferences?: Array<[category: string, name: string, value: string]>;
  deactivated?: Record<string, number>;
  /** Only a tablet has a channel open beside the list. */
  open?: string;
  onlyUnreads?: boolean;
};

const UNREADS_ON_TOP: Sidebar['preferences'] = [['sidebar_settings', 'show_unread_section', 'true']];
const MIXED: Channel[] = [
  {id: 'a'},
  {id: 'b', isUnread: true, lastPostAt: 9},
  {id: 'c', isUnread: true, isMuted: true},
  {id: 'd', mentionsCount: 1, isMuted: true, lastPostAt: 8},
  {id: 'e', mentionsCount: 1, isUnread: true, lastPostAt: 1},
];

function conversations(...channels: Channel[]): Category[] {
  return [{type: 'direct_messages', channels: channels.map((channel) => ({type: 'D', ...channel}))}];
}

test.each<Sidebar & {name: string; rows: string}>([
  {name: 'is empty without categories', categories: [], rows: ''},
  {
    name: 'orders names with their numbers, and muted channels last',
    categories: [{channels: [{id: 'r10'}, {id: 'a', isMuted: true}, {id: 'R2'}]}],
    rows: '# R2 r10 a',
  },
  {
    name: 'keeps the order of the user, for categories too',
    categories: [
      {sortOrder: 2, sorting: 'manual', channels: [{id: 'c', isMuted: true}, {id: 'a'}]},
      {sortOrder: 1, channels: [{id: 'b'}]},
    ],
    rows: '# b # c a',
  },
  {
    name: 'ranks a channel without posts by its creation',
    categories: [
      {
        sorting: 'recent',
        channels: [
          {id: 'a', lastPostAt: 1},
          {id: 'b', createAt: 2},
          {id: 'c', lastPostAt: 3},
        ],
      },
    ],
    rows: '# c b a',
  },
  {
    name: 'keeps what is unread in a collapsed category',
    categories: [{collapsed: true, channels: MIXED}],
    rows: '# b e d',
  },
  {
    name: 'keeps the open channel in a collapsed category',
    categories: [{collapsed: true, channels: MIXED}],
    open: 'a',
    rows: '# a b e d',
  },
  {
    name: 'gathers what is unread on top',
    categories: [{channels: MIXED}],
    preferences: UNREADS_ON_TOP,
    rows: '! b e d # a c',
  },
  {
    name: 'has no group without unread channels',
    categories: [{channels: [{id: 'a'}]}],
    preferences: UNREADS_ON_TOP,
    rows: '# a',
  },
  {
    name: 'filters: mentions, unread, muted mentions',
    categories: [{channels: MIXED}],
    onlyUnreads: true,
    rows: 'e b d',
  },
  {
    name: 'filters, but keeps the open channel first',
    categories: [{channels: MIXED}],
    onlyUnreads: true,
    open: 'a',
    rows: 'a e b d',
  },
  {
    name: 'lists no archived channel but the open one',
    categories: [
      {
        channels: [
          {id: 'a', deleteAt: 1},
          {id: 'b', deleteAt: 1},
        ],
      },
    ],
    open: 'b',
    rows: '# b',
  },
  {
    name: 'lists a managed channel once',
    categories: [
      {id: 'qx_managed:1', channels: [{id: 'a'}, {id: 'b', isUnread: true}]},
      {channels: [{id: 'a'}, {id: 'b'}, {id: 'c'}]},
    ],
    preferences: UNREADS_ON_TOP,
    rows: '! b # a # c',
  },
  {
    name: 'hides a closed conversation in any category, until it is unread',
    categories: [
      {
        channels: [
          {id: 'a', type: 'D'},
          {id: 'b', type: 'D', isUnread: true},
          {id: 'c', type: 'G'},
          {id: 'd', type: 'G'},
        ],
      },
    ],
    preferences: [
      ['direct_channel_show', 'a', 'false'],
      ['direct_channel_show', 'b', 'false'],
      ['group_channel_show', 'c', 'false'],
      ['group_channel_show', 'd', 'true'],
    ],
    rows: '# b d',
  },
  {
    name: 'hides a conversation that no device has shown',
    categories: conversations(
      {id: 'a', lastViewedAt: 0},
      {id: 'b', lastViewedAt: 0},
      {id: 'c', lastViewedAt: 0, isUnread: true},
    ),
    preferences: [['channel_open_time', 'b', '5']],
    rows: '# b c',
  },
  {
    name: 'hides a partner who was deactivated after the last view',
    categories: conversations({id: 'a', lastViewedAt: 4}, {id: 'b', lastViewedAt: 6}),
    deactivated: {a: 5, b: 5},
    rows: '# b',
  },
  {
    name: 'fills the limit with the open, the unread and the last viewed conversations',
    categories: conversations(
      {id: 'a'},
      {id: 'b', lastViewedAt: 2},
      {id: 'c', lastViewedAt: 3},
      {id: 'd', isUnread: true},
    ),
    preferences: [['sidebar_settings', 'limit_visible_dms_gms', '3']],
    open: 'a',
    rows: '# a c d',
  },
  {
    name: 'goes beyond the limit for unread conversations',
    categories: conversations({id: 'a', lastViewedAt: 9}, {id: 'b', isUnread: true}, {id: 'c', isUnread: true}),
    preferences: [['sidebar_settings', 'limit_visible_dms_gms', '1']],
    rows: '# b c',
  },
])('the list $name', async ({rows, ...sidebar}) => {
  const {told} = await listOf(sidebar);
  expect(told.map(outline)).toEqual([rows]);
});

test('the list tells only of rows that come, go or move', async () => {
  const {database, told} = await listOf({categories: [{id: 'own', channels: [{id: 'a'}, {id: 'b'}]}]});

  await (
    await database.table('MyChannel').find('b')
  ).update((row) => Object.assign(row, {isUnread: true, lastPostAt: 5}));
  await (await database.table('Channel').find('a')).update((row) => (row.displayName = 'z'));
  await (await database.table('Category').find('own')).update((row) => (row.collapsed = true));
  await (await database.table('MyChannel').find('b')).destroyPermanently();

  expect(told.map(outline)).toEqual(['# a b', '# b a', '# b', '#']);
});

test('on a phone the list waits for the messages of the channel that opens above it', async () => {
  const {database, told} = await listOf({categories: [{sorting: 'recent', channels: [{id: 'a'}, {id: 'b'}]}]});
  const opened = await database.table('MyChannel').find('b');
  beginOpening();

  await opened.update((row) => (row.lastPostAt = 5));
  expect(told.map(outline)).toEqual(['# a b']);
  noteMessagesDrawn();
  await eventually(() => expect(told.map(outline)).toEqual(['# a b', '# b a']));
});

async function listOf({categories, preferences = [], deactivated = {}, open, onlyUnreads = false}: Sidebar) {
  const database = await emptyServerDatabase();
  for (const {channels, ...columns} of categories) {
    const [category] = await storeRows(database.table('Category'), {teamId: 'team', type: 'custom', ...columns});
    for (const [sortOrder, {id, type = 'O', isMuted, createAt = 0, deleteAt = 0, ...own}] of channels.entries()) {
      const teamId = type === 'O' ? 'team' : '';
      await storeRows(database.table('Channel'), {
        id,
        type,
        teamId,
        name: `me__${id}`,
        displayName: id,
        createAt,
        deleteAt,
      });
      await storeRows(database.table('MyChannel'), {id, lastViewedAt: 1, ...own});
      await storeRows(database.table('MyChannelSettings'), {
        id,
        notifyProps: {mark_unread: isMuted ? 'mention' : 'all'},
      });
      await storeRows(database.table('CategoryChannel'), {categoryId: category.id, channelId: id, sortOrder});
    }
  }
  await storeRows(
    database.table('Preference'),
    ...preferences.map(([category, name, value]) => ({category, name, value})),
  );
  await storeRows(database.table('User'), ...Object.entries(deactivated).map(([id, deleteAt]) => ({id, deleteAt})));
  await storeRows(
    database.table('System'),
    {id: 'CURRENT_USER_ID', value: 'me'},
    {id: 'CURRENT_CHANNEL_ID', value: open ?? ''},
  );

  const scope = {teamId: 'team', locale: 'en', isTablet: open !== undefined, onlyUnreads};
  return {database, told: await emissionsOf(observeFlattenedCategories(database, scope))};
}

/** "#" is the header of a category, "!" that of the unread group. */
function outline(rows: FlattenedItem[]) {
  return rows.map((row) => (row.type === 'channel' ? row.channel.id : row.type === 'header' ? '#' : '!')).join(' ');
}
