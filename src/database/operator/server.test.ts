/*
 * Runs the server handlers against a simulated database and checks the rows that are left. Each
 * test starts from its own `emptyOperator`, stores a first state, sends a second one that differs
 * in a few fields, and then compares ids or rows. `WRITE` is spread into calls whose changes are
 * to be stored at once, while `prepareRecordsOnly: true` leaves them to the caller. The recurring
 * questions are which fields a later record may overwrite, and whether a list counts as complete,
 * so that what it lacks is deleted.
 */
import {
  aChannel,
  aCustomEmoji,
  aFile,
  aPreference,
  aReaction,
  aScheduledPost,
  aTeam,
  aTeamMembership,
  aThread,
  aUser,
} from '@test/fixtures';

import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {control} from '@/platform/sqlite/driver.sim';

import {emptyOperator, WRITE} from './testing';

test('a batch that cannot be written is logged and throws', async () => {
  const {operator, ids, logged} = await emptyOperator();
  // Preparing alone writes nothing, so the failure that is set up next hits the write in
  // `batchRecords`.
  const changes = await operator.handleUsers({users: [aUser()], prepareRecordsOnly: true});
  control.failNextWrite(13);
  await expect(operator.batchRecords(changes, 'firstSync')).rejects.toMatchObject({code: 13});
  // The error keeps its code for the caller, no user is left behind, and the log entry names the
  // operation that was passed in.
  expect([await ids('User'), logged]).toEqual([[], [expect.stringContaining('firstSync')]]);
});

test('settings are stored and deleted in one call', async () => {
  const {operator, rows} = await emptyOperator();
  await operator.handleConfigs({
    configs: [
      {id: 'A', value: '1'},
      {id: 'B', value: '1'},
    ],
    ...WRITE,
  });
  // One call updates A and deletes B. C was never stored, and asking for its deletion is no error.
  await operator.handleConfigs({configs: [{id: 'A', value: '2'}], configsToDelete: [{id: 'B'}, {id: 'C'}], ...WRITE});
  expect(await rows('Config')).toMatchObject([{id: 'A', value: '2'}]);
});

test('an emoji that was made again under its name replaces the old one', async () => {
  const {operator, ids} = await emptyOperator();
  await operator.handleCustomEmojis({emojis: [aCustomEmoji({id: 'old', name: 'party'}), aCustomEmoji()], ...WRITE});
  // The name decides here, not the id: 'new' has the name of 'old', so 'old' goes. The fixture's
  // own emoji has another name and stays.
  await operator.handleCustomEmojis({emojis: [aCustomEmoji({id: 'new', name: 'party'})], ...WRITE});
  expect(await ids('CustomEmoji')).toEqual(['emoji', 'new']);
});

test('a file keeps what a later record does not know', async () => {
  const {operator, rows} = await emptyOperator();
  const [file] = await operator.handleFiles({
    files: [aFile({width: 40, mini_preview: 'tiny', localPath: '/copy'})],
    ...WRITE,
  });
  // This is set on the stored row directly, to show that later records leave it alone.
  await file.update((row) => Object.assign(row, {isBlocked: true}));
  // Missing width, preview and local path do not count as a change, so nothing comes back. The new
  // name in the next call does cause an update, and that update must still keep the missing
  // fields.
  expect(await operator.handleFiles({files: [aFile()], ...WRITE})).toEqual([]);
  await operator.handleFiles({files: [aFile({name: 'new'})], ...WRITE});
  expect(await rows('File')).toMatchObject([
    {name: 'new', width: 40, imageThumbnail: 'tiny', localPath: '/copy', isBlocked: true},
  ]);
});

test.each([
  {skipSync: true, left: ['post-a-smile', 'post-b-smile']},
  {skipSync: false, left: ['post-b-smile']},
])(
  'reactions and participants that a later list lacks stay only with skipSync: $skipSync',
  async ({skipSync, left}) => {
    const {operator, ids} = await emptyOperator();
    // The second round names only 'b'. As an addition it leaves 'a' in place; as a complete list
    // it removes 'a'.
    for (const id of ['a', 'b']) {
      await operator.handleReactions({
        postsReactions: [{post_id: 'post', reactions: [aReaction({user_id: id})]}],
        skipSync,
        ...WRITE,
      });
      await operator.handleThreadParticipants({
        threadsParticipants: [{thread_id: 'post', participants: [{id}]}],
        skipSync,
        ...WRITE,
      });
    }
    expect(await ids('Reaction')).toEqual(left);
    // A participant's row id is the reaction's without the emoji: 'post-a-smile' becomes 'post-a'.
    expect(await ids('ThreadParticipant')).toEqual(left.map((id) => id.replace('-smile', '')));
  },
);

test('a reaction that was taken back can be made again, also if the server gives it its first time', async () => {
  const {operator, ids} = await emptyOperator();
  // Both calls send the same reaction with the same time, so the second matches exactly what
  // `removeReactions` has noted as taken back.
  const postsReactions = [{post_id: 'post', reactions: [aReaction()]}];
  // With `skipSync`, `prepareReactions` returns before it asks for reactions that were taken back.
  // Without it, the second call would find the noted id and time and create nothing.
  const react = () => operator.handleReactions({postsReactions, skipSync: true, ...WRITE});
  await operator.removeReactions(await react());
  await react();
  expect(await ids('Reaction')).toEqual(['post-user-smile']);
});

// The second copy carries the nickname 'new' in each case, so a nickname that ends empty shows
// that the general fields were not taken. Status and terms follow rules of their own: 'online' is
// stored even then, an empty status does not replace 'away', and terms created at 2 replace those
// of 1. A bot description ends up inside `props`.
test.each([
  [{update_at: 2000}, {nickname: 'new', status: 'away', termsOfServiceId: 'terms'}],
  [
    {update_at: 1000, status: ''},
    {nickname: '', status: 'away'},
  ],
  [{status: 'online'}, {nickname: '', status: 'online'}],
  [
    {terms_of_service_id: 'newer', terms_of_service_create_at: 2},
    {nickname: '', termsOfServiceId: 'newer'},
  ],
  [{update_at: 2000, roles: 'system_guest'}, {isGuest: true}],
  [{update_at: 2000, props: {a: 1}, bot_description: 'helps'}, {props: {a: 1, bot_description: 'helps'}}],
])('a stored user who comes again with %j ends as %j', async (fields, row) => {
  const {operator, rows} = await emptyOperator();
  await operator.handleUsers({
    users: [aUser({status: 'away', terms_of_service_id: 'terms', terms_of_service_create_at: 1})],
    ...WRITE,
  });
  await operator.handleUsers({users: [aUser({nickname: 'new', ...fields})], ...WRITE});
  expect(await rows('User')).toMatchObject([row]);
});

// With `sync` the list is complete: b and c remove a. An empty list removes nothing even then, so
// an answer without content cannot wipe the stored preferences. A category that is not known is
// not stored at all.
test.each([
  {name: 'a changed value', given: [{name: 'a', value: 'new'}], sync: false, left: 'a=new b=true'},
  {name: 'the complete list', given: [{name: 'b'}, {name: 'c'}], sync: true, left: 'b=true c=true'},
  {name: 'an empty complete list', given: [], sync: true, left: 'a=true b=true'},
  {name: 'an unknown category', given: [{category: 'favorite_channel'}], sync: false, left: 'a=true b=true'},
])('after $name the preferences are $left', async ({given, sync, left}) => {
  const {operator, rows} = await emptyOperator();
  await operator.handlePreferences({preferences: [aPreference({name: 'a'}), aPreference({name: 'b'})], ...WRITE});
  await operator.handlePreferences({preferences: given.map((fields) => aPreference(fields)), sync, ...WRITE});
  expect((await rows('Preference')).map(({name, value}) => `${name}=${value}`).join(' ')).toBe(left);
});

test('teams and memberships that have ended are not created', async () => {
  const {operator, ids} = await emptyOperator();
  await operator.handleTeam({teams: [aTeam(), aTeam({id: 'gone', delete_at: 5})], ...WRITE});
  // The ended membership is in another team, so a wrongly created row would show up as a second
  // id.
  const teamMemberships = [aTeamMembership(), aTeamMembership({team_id: 'left', delete_at: 5})];
  await operator.handleTeamMemberships({teamMemberships, ...WRITE});
  expect([await ids('Team'), await ids('TeamMembership')]).toEqual([['team'], ['team-user']]);
});

test('a term that is searched again gets the new time, in its own team only', async () => {
  const {operator, rows} = await emptyOperator();
  // Team a searches the same term at 1 and 3, which must leave one row with the time 3. The search
  // of team b in between keeps its own row and time.
  for (const [team_id, created_at] of [
    ['a', 1],
    ['b', 2],
    ['a', 3],
  ] as const) {
    await operator.handleTeamSearchHistory({
      teamSearchHistories: [{team_id, created_at, term: 'x', display_term: 'x'}],
      ...WRITE,
    });
  }
  expect(await rows('TeamSearchHistory')).toMatchObject([
    {teamId: 'a', createdAt: 3},
    {teamId: 'b', createdAt: 2},
  ]);
});

test('a thread keeps what a later record does not know, and goes at once when it is deleted', async () => {
  const {operator, rows, ids} = await emptyOperator();
  const thread = {...aThread({unread_replies: 2, participants: [aUser()]}), lastFetchedAt: 9};
  // The thread is in the list twice, and must still give one row with one participant and one team
  // link.
  await operator.handleThreads({threads: [thread, thread], teamId: 'team', ...WRITE});
  // This copy has no team, participants or unread count, and those stay. The reply count is taken,
  // but a last reply of 0 does not replace 2000, and the fetch time does not go back from 9 to 3.
  await operator.handleThreads({threads: [{id: 'post', reply_count: 5, last_reply_at: 0, lastFetchedAt: 3}], ...WRITE});
  expect(await rows('Thread')).toMatchObject([
    {replyCount: 5, lastReplyAt: 2000, isFollowing: true, unreadReplies: 2, lastFetchedAt: 9},
  ]);
  expect([await ids('ThreadParticipant'), await ids('ThreadInTeam')]).toEqual([['post-user'], ['post-team']]);

  // The changes are only prepared here, yet the thread, its participant and its team link are gone
  // afterwards: this deletion does not wait for the caller to write.
  await operator.handleThreads({threads: [{...thread, delete_at: 5}], teamId: 'team', prepareRecordsOnly: true});
  expect([await ids('Thread'), await ids('ThreadParticipant'), await ids('ThreadInTeam')]).toEqual([[], [], []]);
});

test('a bound of the thread list that is not given stays', async () => {
  const {operator, rows} = await emptyOperator();
  await operator.handleTeamThreadsSync({data: [{id: 'team', earliest: 100, latest: 400}], ...WRITE});
  // An `earliest` of 0 counts as not given, so 100 stays, while `latest` moves from 400 to 500.
  await operator.handleTeamThreadsSync({data: [{id: 'team', earliest: 0, latest: 500}], ...WRITE});
  expect(await rows('TeamThreadsSync')).toMatchObject([{earliest: 100, latest: 500}]);
});

test("a list of groups replaces that owner's links and no others", async () => {
  const {operator, rows} = await emptyOperator();
  const link = (channelId: string, ...groupIds: string[]) =>
    operator.handleGroupChannelsForChannel({channelId, groups: groupIds.map((id) => ({id})), ...WRITE});
  await link('one', 'a', 'b');
  await link('two', 'a');
  await link('three', 'a');
  // Channel 'one' had a and b. The new list drops a, keeps b and adds c once, although c is named
  // twice. The link of 'two' to the same group a must survive.
  await link('one', 'b', 'c', 'c');
  // Unlike with preferences, an empty list does count here and removes the channel's last link.
  await link('three');
  expect((await rows('GroupChannel')).map((row) => `${row.channelId}/${row.groupId}`)).toEqual([
    'one/b',
    'two/a',
    'one/c',
  ]);
});

test("a group's complete fields delete the others with their values", async () => {
  const {operator, ids} = await emptyOperator();
  const field = (id: string, group_id = 'group', delete_at = 0) => ({id, group_id, delete_at});
  const fields = [field('a'), field('b'), field('c'), field('d', 'other')];
  await operator.handlePropertyFields({fields, ...WRITE});
  // Each value has the id of its field, so the two expected lists can be compared directly.
  const values = fields.map(({id}) => ({id, field_id: id, target_id: id, delete_at: 0}));
  await operator.handlePropertyValues({values, ...WRITE});

  // `groupId` makes the list complete for that group. Field b is marked as deleted and c is
  // missing, so both go with their values; d belongs to another group and stays.
  await operator.handlePropertyFields({fields: [field('a'), field('b', 'group', 5)], groupId: 'group', ...WRITE});
  expect([await ids('PropertyField'), await ids('PropertyValue')]).toEqual([
    ['a', 'd'],
    ['a', 'd'],
  ]);
  // In the same way `targetId` makes this empty list complete for target a, whose only value goes.
  await operator.handlePropertyValues({values: [], targetId: 'a', ...WRITE});
  expect(await ids('PropertyValue')).toEqual(['d']);
});

describe('scheduled posts', () => {
  test.each([
    {includeDirectChannelPosts: false, left: ['direct', 'new', 'theirs']},
    {includeDirectChannelPosts: true, left: ['new', 'theirs']},
  ])(
    "a complete list replaces the current team's; direct ones: $includeDirectChannelPosts",
    async ({left, ...scope}) => {
      const {operator, ids} = await emptyOperator();
      const channels = [
        aChannel({id: 'ours'}),
        aChannel({id: 'theirs', team_id: 'x'}),
        aChannel({id: 'direct', team_id: ''}),
      ];
      await operator.handleChannel({channels, ...WRITE});
      // The handler gets no `teamId` below, so it reads the current team from this row, which has
      // to be stored first.
      await operator.handleSystem({systems: [{id: SYSTEM_IDENTIFIERS.CURRENT_TEAM_ID, value: 'team'}], ...WRITE});
      // Each post takes the id of its channel, so the ids that are left tell which channels the
      // complete list covered.
      await operator.handleScheduledPosts({
        actionType: 'CREATE_OR_UPDATED_SCHEDULED_POST',
        scheduledPosts: channels.map(({id}) => aScheduledPost({id, channel_id: id})),
        ...WRITE,
      });
      // The post without message or files makes the transformer throw. It is missing from the
      // result, while 'new' from the same list is stored.
      const scheduledPosts = [aScheduledPost({id: 'new'}), aScheduledPost({id: 'empty', message: ''})];
      await operator.handleScheduledPosts({
        actionType: 'RECEIVED_ALL_SCHEDULED_POSTS',
        scheduledPosts,
        ...scope,
        ...WRITE,
      });
      expect(await ids('ScheduledPost')).toEqual(left);
    },
  );

  test('an error code outlives a newer copy without one, until the post is deleted', async () => {
    const {operator, rows} = await emptyOperator();
    const actionType = 'CREATE_OR_UPDATED_SCHEDULED_POST';
    await operator.handleScheduledPosts({actionType, scheduledPosts: [aScheduledPost()], ...WRITE});
    // This leaves the row's `updateAt` alone, so the copy of time 2000 below is still newer and
    // gets stored.
    await operator.handleUpdateScheduledPostErrorCode({scheduledPostId: 'scheduled', errorCode: 'failed', ...WRITE});
    const priority = {priority: 'urgent' as const};
    // The empty error code must not clear 'failed'. The priority comes beside the metadata and is
    // expected inside it.
    const scheduledPosts = [aScheduledPost({update_at: 2000, error_code: '', priority, metadata: {files: [aFile()]}})];
    await operator.handleScheduledPosts({actionType, scheduledPosts, ...WRITE});
    expect(await rows('ScheduledPost')).toMatchObject([{errorCode: 'failed', files: [aFile()], metadata: {priority}}]);
    await operator.handleScheduledPosts({actionType: 'DELETE_SCHEDULED_POST', scheduledPosts, ...WRITE});
    expect(await rows('ScheduledPost')).toEqual([]);
  });
});
