/*
 * Feeds the handlers malformed, numerous and oddly written records and checks what ends up in the
 * tables and in the log. `KINDS` pairs a table with a function that makes a record and one that
 * stores a list, so that the same two tests run over many handlers. The tests after them look at
 * posts alone: their metadata, times, pending ids and unusual texts. Each test run starts from its
 * own empty operator.
 */
import * as fixtures from '@test/fixtures';

import type {TableName} from './pipeline';
import type {ServerDataOperator} from './server';
import {emptyOperator, WRITE} from './testing';

const {aFile, aPost, aReaction, aUser} = fixtures;

const SECRET = 'a private text';
/**
 * The private text stands here bare, in a list and in an object, so a log message that prints
 * nested values is caught too.
 */
const WRONG_VALUES = [undefined, null, 7, SECRET, true, [SECRET], [null], {text: SECRET}];

/** `never`, because these tests hand over what the types forbid. */
type Store = (operator: ServerDataOperator, list: never[]) => Promise<unknown>;
/**
 * `make` puts the given id where it can be recognised in the stored row, which is how the tests
 * tell records apart.
 */
type Kind = [table: TableName, make: (id: string) => object, store: Store];

/**
 * `order` names the three ids of the first test, including the broken one, so a post that is
 * dropped leaves an id in the order without a post.
 */
const storePosts: Store = (operator, posts) =>
  operator.handlePosts({actionType: 'RECEIVED_IN_CHANNEL', posts, order: ['before', 'broken', 'after'], ...WRITE});

/**
 * Optional fields are filled in on purpose: the first test breaks just those fields that the made
 * record has.
 */
const aFullPost = (id: string) =>
  aPost({id, root_id: 'root', pending_post_id: '', file_ids: [id], metadata: {files: [aFile({id, post_id: id})]}});
/**
 * A membership is told apart by its channel, so the id goes into `channel_id`.
 */
const aMember = (channel_id: string) => fixtures.aChannelMembership({channel_id});

// prettier-ignore
const KINDS: Kind[] = [
  ['Category', (id) => fixtures.aCategory({id}), (operator, categories) => operator.handleCategories({categories, ...WRITE})],
  ['Channel', (id) => fixtures.aChannel({id, type: 'D'}), (operator, channels) => operator.handleChannel({channels, ...WRITE})],
  ['ChannelBookmark', (id) => fixtures.aBookmark({id, file: aFile({id})}), (operator, bookmarks) => operator.handleChannelBookmark({bookmarks, ...WRITE})],
  ['ChannelMembership', aMember, (operator, channelMemberships) => operator.handleChannelMembership({channelMemberships, ...WRITE})],
  ['CustomEmoji', (id) => fixtures.aCustomEmoji({id}), (operator, emojis) => operator.handleCustomEmojis({emojis, ...WRITE})],
  ['File', (id) => aFile({id}), (operator, files) => operator.handleFiles({files, ...WRITE})],
  ['Group', (id) => fixtures.aGroup({id}), (operator, groups) => operator.handleGroups({groups, ...WRITE})],
  ['MyChannel', aMember, (operator, myChannels) => operator.handleMyChannel({myChannels, channels: [fixtures.aChannel({id: 'broken'})], ...WRITE})],
  ['MyChannelSettings', aMember, (operator, settings) => operator.handleMyChannelSettings({settings, ...WRITE})],
  ['Post', aFullPost, storePosts],
  ['Preference', (name) => fixtures.aPreference({name}), (operator, preferences) => operator.handlePreferences({preferences, ...WRITE})],
  ['Reaction', (user_id) => aReaction({user_id}), (operator, reactions) => operator.handleReactions({postsReactions: [{post_id: 'post', reactions}], ...WRITE})],
  ['Role', (name) => fixtures.aRole({name}), (operator, roles) => operator.handleRole({roles, ...WRITE})],
  ['ScheduledPost', (id) => fixtures.aScheduledPost({id, metadata: {}}), (operator, scheduledPosts) => operator.handleScheduledPosts({actionType: 'RECEIVED_ALL_SCHEDULED_POSTS', scheduledPosts, ...WRITE})],
  ['TactoraRun', (id) => ({id, end_at: 0, checklists: [], property_values: []}), (operator, runs) => operator.handleTactoraRun({runs, processChildren: true, ...WRITE})],
  ['Team', (id) => fixtures.aTeam({id}), (operator, teams) => operator.handleTeam({teams, ...WRITE})],
  ['Thread', (id) => fixtures.aThread({id}), (operator, threads) => operator.handleThreads({threads, teamId: 'team', ...WRITE})],
  ['User', (id) => aUser({id, props: {}}), (operator, users) => operator.handleUsers({users, ...WRITE})],
];

test.each(KINDS)(
  '%s: no wrong value in any field costs the other records or reaches the log',
  async (table, make, store) => {
    const {database, operator, logged} = await emptyOperator();
    // Pairs every field with every wrong value: a record of 4 fields gives 4 × 8 = 32 broken ones.
    const broken = Object.keys(make('broken')).flatMap((field) =>
      WRONG_VALUES.map((value) => ({...make('broken'), [field]: value})),
    );
    // The bare wrong values come first, standing in for a whole record; then come records with a
    // single broken field.
    for (const record of [...WRONG_VALUES, ...broken]) {
      // Without this, the good rows of the previous round would satisfy the check of this one.
      await database.emptyTables([table]);
      // With the broken record in the middle, the check fails both when a handler stops at it and
      // when it gives up the whole list.
      await store(operator, [make('before'), record, make('after')] as never[]);
      const rows = await database.table(table).fetch();
      // Rows with a `category` field are preferences, whose maker puts the given id into `name`.
      const names = rows.map((row) => ('category' in row ? row.name : row.id)).join();
      // The record stands on both sides so that a failure shows which value caused it. The pattern
      // leaves open whether the broken record itself was stored.
      expect([record, names]).toEqual([record, expect.stringMatching(/before.*after/)]);
    }
    expect(logged.join()).toContain('cannot be stored');
    // `batchRecords` in the log would mean that a write failed, so bad records have to be sorted
    // out before the write.
    expect(logged.join()).not.toMatch(new RegExp(`${SECRET}|batchRecords`));
  },
);

test.each(KINDS)('%s: a thousand records are found again', async (table, make, store) => {
  const {database, operator} = await emptyOperator();
  const records = Array.from({length: 1100}, (_, count) => make(`id${count}`)) as never[];
  await store(operator, records);
  // The second round has to find all 1100 rows again. Rows that it missed and created anew would
  // raise the count or make the write fail.
  await store(operator, records);
  expect(await database.table(table).fetchCount()).toBe(records.length);
});

test.each(['reactions', 'files', 'emojis'])('a post is stored whatever stands for its %s', async (member) => {
  const {operator, ids} = await emptyOperator();
  const values = [...WRONG_VALUES, [{}], [{id: 7}]];
  // The ten posts go in as one list, so a single bad value that broke the call would cost the
  // others as well.
  const posts = values.map((value, count) => aPost({id: `post${count}`, metadata: {[member]: value}}));
  await operator.handlePosts({actionType: '', posts, ...WRITE});
  expect(await ids('Post')).toHaveLength(posts.length);
  // Not even `[{id: 7}]` may leave a row: its id is a number.
  expect([await ids('Reaction'), await ids('File'), await ids('CustomEmoji')]).toEqual([[], [], []]);
});

test("a post without a time does not stretch its channel's chunk", async () => {
  const {operator, rows} = await emptyOperator();
  // The good post has the time 1000. If null were counted as 0, the chunk would begin at 0.
  await storePosts(operator, [aPost({id: 'before'}), {...aPost({id: 'broken'}), create_at: null}] as never[]);
  expect(await rows('PostsInChannel')).toMatchObject([{earliest: 1000, latest: 1000}]);
});

// The last case changes nothing in the fixture, so both posts have the same sender. Even then the
// named post has to stay.
test.each([
  {name: "somebody else's post", named: {user_id: 'victim'}},
  {name: "somebody else's unsent post", named: {user_id: 'victim', pending_post_id: 'named'}},
  {name: "the sender's own earlier post", named: {}},
])('a pending id that names $name deletes nothing', async ({named}) => {
  const {operator, ids} = await emptyOperator();
  await operator.handlePosts({actionType: '', posts: [aPost({id: 'named', ...named})], ...WRITE});
  // This post has the fixture's id `post` and points at the stored one with its pending id. A
  // deletion would leave `post` alone.
  await operator.handlePosts({actionType: '', posts: [aPost({pending_post_id: 'named'})], ...WRITE});
  expect(await ids('Post')).toEqual(['named', 'post']);
});

// Several texts would hit `plain` if they were misread: `%` and `pla_n` match it as LIKE patterns,
// and the text with a NUL equals it when cut off there.
test.each([
  `'); DELETE FROM "Post"; --`,
  'plain" OR "1"="1',
  '%',
  'pla_n',
  '../plain',
  'plain\0tail',
  '__proto__',
  'back\\slash \u{1F600} \n',
])('%j is stored, found and deleted as it stands', async (text) => {
  const {database, operator, ids} = await emptyOperator();
  // The text serves as id, root, message and property name at once. The computed key makes
  // `__proto__` an ordinary property instead of setting the prototype.
  const odd = aPost({id: text, root_id: text, message: text, props: {[text]: text}});
  await operator.handlePosts({actionType: 'RECEIVED_NEW', posts: [aPost({id: 'plain'}), odd], ...WRITE});
  const stored = await database.table('Post').where({message: text, rootId: text}).fetch();
  expect(stored.map((post) => [post.id, post.message, post.props])).toEqual([[text, text, {[text]: text}]]);

  // `plain` is the control: a delete that took `%` for a pattern would remove it too.
  await operator.handlePosts({actionType: '', posts: [{...odd, delete_at: 5}], ...WRITE});
  expect(await ids('Post')).toEqual(['plain']);
});
