import {aPost} from '@test/fixtures';
import {sidebarOf} from '@test/sidebar';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {isMuted, queryMyChannelSettingsByIds} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {querySavedPostsPreferences} from '@/database/queries/preference';
import {queryReactionsForPost} from '@/database/queries/reaction';
import {getThreadById} from '@/database/queries/thread';
import {getCurrentUser} from '@/database/queries/user';
import {metadataOf} from '@/utils/post';
import {delay} from '@/utils/promises';
import {getUserCustomStatus} from '@/utils/user';

import {createChangeable} from './changeable';
import type {ActionResult} from './frame';
import {acknowledgePost, unacknowledgePost} from './remote/acknowledgement';
import {toggleFavoriteChannel} from './remote/category';
import {changeCustomStatus} from './remote/custom_status';
import {toggleMuteChannel, updateChannelNotifyProps} from './remote/my_channel_settings';
import {fetchPostThread} from './remote/post';
import {togglePinPost} from './remote/post_change';
import {savePost} from './remote/preference';
import {addReaction, removeReaction, toggleReaction} from './remote/reaction';
import {setStatus} from './remote/status';
import {updateThreadFollowing} from './remote/thread';

type Case = {
  thing: string;
  change: (app: SignedInServer, isOn: boolean) => Promise<ActionResult>;
  onServer: (app: SignedInServer) => unknown;
  here: (app: SignedInServer) => Promise<unknown>;
};

const cases: Case[] = [
  {
    thing: 'a reaction',
    change: ({serverUrl}, isOn) => (isOn ? addReaction : removeReaction)(serverUrl, 'post', 'tada'),
    onServer: ({server}) => server.state.reactions.has('post', 'user tada'),
    here: async ({database}) => (await queryReactionsForPost(database, 'post').fetchCount()) > 0,
  },
  {
    thing: 'a reaction from the menu, which says nothing of the present one',
    change: ({serverUrl}) => toggleReaction(serverUrl, 'post', 'tada'),
    onServer: ({server}) => server.state.reactions.has('post', 'user tada'),
    here: async ({database}) => (await queryReactionsForPost(database, 'post').fetchCount()) > 0,
  },
  {
    thing: 'a pin',
    change: ({serverUrl}) => togglePinPost(serverUrl, 'post'),
    onServer: ({server}) => Boolean(server.state.posts.require('post').is_pinned),
    here: async ({database}) => (await getPostById(database, 'post'))?.isPinned,
  },
  {
    thing: 'an acknowledgement',
    change: ({serverUrl}, isOn) => (isOn ? acknowledgePost : unacknowledgePost)(serverUrl, 'post'),
    onServer: ({server}) => server.state.acknowledgements.has('post', 'user'),
    here: async ({database}) => metadataOf(await getPostById(database, 'post')).acknowledgements?.length,
  },
  {
    thing: 'a saved message',
    change: ({serverUrl}, isOn) => savePost(serverUrl, 'post', isOn),
    onServer: ({server}) => server.state.preferences.has('user', 'flagged_post post'),
    here: async ({database}) => (await querySavedPostsPreferences(database, 'post').fetchCount()) > 0,
  },
  {
    thing: 'a followed thread',
    change: ({serverUrl}, isOn) => updateThreadFollowing(serverUrl, 'team', 'post', isOn),
    onServer: ({server}) => server.state.threadMembers.get('post', 'user')?.isFollowing,
    here: async ({database}) => (await getThreadById(database, 'post'))?.isFollowing,
  },
  {
    thing: 'a muted channel',
    change: ({serverUrl}) => toggleMuteChannel(serverUrl, 'channel'),
    onServer: ({server}) => server.state.channelMembers.get('channel', 'user')?.notify_props.mark_unread === 'mention',
    here: async ({database}) =>
      isMuted((await queryMyChannelSettingsByIds(database, ['channel']).fetchFirst())?.notifyProps),
  },
  {
    thing: 'a favourite',
    change: ({serverUrl}) => toggleFavoriteChannel(serverUrl, 'channel'),
    onServer: ({server}) =>
      server.state.categories.get('user', 'team')?.find(({type}) => type === 'favorites')?.channel_ids.length === 1,
    here: async ({database}) => Boolean((await sidebarOf(database)).Favorites),
  },
  {
    thing: 'the presence',
    change: ({serverUrl}, isOn) => setStatus(serverUrl, {user_id: 'user', status: isOn ? 'dnd' : 'away', manual: true}),
    onServer: ({server}) => server.state.statuses.get('user')?.status === 'dnd',
    here: async ({database}) => (await getCurrentUser(database))?.status === 'dnd',
  },
  {
    thing: 'the custom status',
    async change({serverUrl, database}, isOn) {
      const user = (await getCurrentUser(database))!;
      return changeCustomStatus(serverUrl, user, isOn ? {emoji: 'hamburger'} : undefined);
    },
    onServer: ({server}) => Boolean(server.user('alice').props?.customStatus),
    here: async ({database}) => Boolean(getUserCustomStatus(await getCurrentUser(database))?.emoji),
  },
];

test.each(cases)(
  '$thing is as it was chosen last, here and on the server, however late the first answer',
  async ({change, onServer, here}) => {
    const app = await signedInServer({config: {CollapsedThreads: 'always_on'}, posts: [aPost()]});
    await fetchPostThread(app.serverUrl, 'post');
    for (const presses of [
      [true, false],
      [true, false, true],
    ]) {
      app.server.reset();
      const release = app.server.stall(undefined, {times: 1});
      const changes = [change(app, true)];
      await app.server.waitForRequest();
      changes.push(...presses.slice(1).map((isOn) => change(app, isOn)));
      // If the changes did not wait for one another, the later ones would have been answered by now.
      await delay(50);
      release();
      expect((await Promise.all(changes)).filter((result) => 'error' in result)).toEqual([]);
      expect([Boolean(onServer(app)), Boolean(await here(app))]).toEqual([presses.at(-1), presses.at(-1)]);
    }
  },
);

test('two favourites in a row are both kept', async () => {
  const {serverUrl, database, server} = await signedInServer();
  await Promise.all(['channel', 'town-square'].map((id) => toggleFavoriteChannel(serverUrl, id)));
  expect((await sidebarOf(database)).Favorites).toHaveLength(2);
  expect(server.state.categories.get('user', 'team')?.[0].channel_ids).toHaveLength(2);
});

test('muting keeps what is just being chosen in the preferences of the channel', async () => {
  const {serverUrl, server} = await signedInServer();
  await Promise.all([
    updateChannelNotifyProps(serverUrl, 'channel', {push: 'none'}),
    toggleMuteChannel(serverUrl, 'channel'),
  ]);
  expect(server.state.channelMembers.get('channel', 'user')?.notify_props).toMatchObject({
    push: 'none',
    mark_unread: 'mention',
  });
});

test('only the last change tells its failure, and then the stored value shows again', async () => {
  const thing = createChangeable<string>();
  const answers: Array<(result: object) => void> = [];
  const change = (value: string) =>
    thing.change('server', 'id', value, () => new Promise((resolve) => answers.push(resolve)));
  const changes = [change('first')];
  await delay(0);
  changes.push(change('second'), change('third'));
  expect(thing.latest('server', 'id', 'stored')).toBe('third');
  answers[0]({error: 'late'});
  await delay(0);
  answers[1]({error: 'refused'});
  expect(await Promise.all(changes)).toEqual([{}, {}, {error: 'refused'}]);
  expect([answers.length, thing.latest('server', 'id', 'stored')]).toEqual([2, 'stored']);
});
