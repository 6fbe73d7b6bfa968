import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {toggleReaction} from '@/actions/remote/reaction';
import {Screens} from '@/constants/screens';
import {getChannelById} from '@/database/queries/channel';
import {delay} from '@/utils/promises';

import {Reactions} from '.';

type Given = [userId: string, emojiName: string][];

const chips = () => screen.queryAllByRole('button').map((chip) => chip.props.accessibilityLabel);

async function show(given: Given) {
  const app = await signedInServer({posts: [aPost()]});
  const store = async (all: Given) => {
    const reactions = all.map(([user_id, emoji_name], create_at) => ({
      post_id: 'post',
      user_id,
      emoji_name,
      create_at,
    }));
    await app.operator.handleReactions({postsReactions: [{post_id: 'post', reactions}], prepareRecordsOnly: false});
  };
  await store(given);
  renderInApp(<Reactions post={{id: 'post', channelId: 'channel'}} location={Screens.CHANNEL} />, app);
  await screen.findAllByRole('button');
  return {...app, store};
}

test('counts a user once for two names of an emoji, and takes both back', async () => {
  const {server} = await show([
    ['user', '+1'],
    ['user', 'thumbsup'],
    ['other', 'thumbsup'],
  ]);
  fireEvent.press(screen.getByLabelText('+1, 2 reactions'));
  await screen.findByLabelText('+1, 1 reaction');
  expect(server.requests.map((request) => decodeURIComponent(request).replace(/.*\//, '')).sort()).toEqual([
    '+1',
    'thumbsup',
  ]);
});

test.each([
  {answer: 'agrees', after: ['wave, 1 reaction', 'eyes, 1 reaction', 'tada, 1 reaction']},
  {answer: 'refuses', after: ['wave, 1 reaction', 'tada, 1 reaction']},
  {answer: 'agrees after a second press', after: ['wave, 1 reaction', 'tada, 1 reaction']},
])('a new emoji shows at once, and the server $answer', async ({answer, after}) => {
  const {serverUrl, server, store} = await show([['other', 'wave']]);
  const release = server.stall('POST');
  const reacting = toggleReaction(serverUrl, 'post', 'eyes');
  const chip = await screen.findByLabelText('eyes, 1 reaction');
  await act(() =>
    store([
      ['other', 'wave'],
      ['other', 'tada'],
    ]),
  );
  const names = ['wave, 1 reaction', 'eyes, 1 reaction', 'tada, 1 reaction', 'Add reaction'];
  await waitFor(() => expect(chips()).toEqual(names));
  if (answer === 'refuses') {
    server.state.posts.require('post').delete_at = 1;
  } else if (answer !== 'agrees') {
    fireEvent.press(chip);
  }
  release();
  await act(() => reacting);
  await waitFor(() => expect(chips()).toEqual([...after, 'Add reaction']));
  expect(server.state.reactions.valuesOf('post')).toHaveLength(answer === 'agrees' ? 1 : 0);
});

test('a chip keeps its place while others come and go', async () => {
  const {store} = await show([
    ['user', 'tada'],
    ['other', 'wave'],
    ['other', 'zap'],
  ]);
  await act(() =>
    store([
      ['other', 'apple'],
      ['other', 'zap'],
      ['other', 'tada'],
    ]),
  );
  await waitFor(() =>
    expect(chips()).toEqual(['tada, 1 reaction', 'zap, 1 reaction', 'apple, 1 reaction', 'Add reaction']),
  );
});

test.each([
  {count: 39, canAdd: true},
  {count: 40, canAdd: false},
])('with $count different emoji, another can be added: $canAdd', async ({count, canAdd}) => {
  await show(Array.from({length: count}, (_, number) => ['other', `no such ${number}`]));
  expect(chips().includes('Add reaction')).toBe(canAdd);
});

test('nothing is added or removed once the channel is archived', async () => {
  const {server, database} = await show([
    ['user', 'tada'],
    ['other', 'wave'],
  ]);
  const channel = await getChannelById(database, 'channel');
  await act(async () => channel?.update((row) => (row.deleteAt = 1)));
  await waitFor(() => expect(chips()).toEqual(['tada, 1 reaction', 'wave, 1 reaction']));
  screen.getAllByRole('button').forEach((chip) => fireEvent.press(chip));
  await act(() => delay(100));
  expect(server.requests).toEqual([]);
});
