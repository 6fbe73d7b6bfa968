import {connectedServer} from '@test/connected_server';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {screen, waitFor} from '@testing-library/react-native';

import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {ThreadPostList} from '@/components/thread/post_list';
import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';
import {testDevice} from '@/platform/testing';

import {PostList} from './post_list';

test('what others, the server and an agent write in the open thread is read out once, when it is complete', async () => {
  const {server, ...app} = await connectedServer({
    posts: [aPost({id: 'root', user_id: 'other', create_at: 1})],
    prepare: (chat) => {
      chat.addAgent();
      chat.addUser({username: 'carol'});
      chat.state.agentPace = 1;
    },
  });
  const root = await getPostById(app.database, 'root');
  renderInApp(<KeyboardStateProvider enabled>{root && <ThreadPostList rootPost={root} />}</KeyboardStateProvider>, app);
  await screen.findByTestId('thread.post_list.flat_list');
  const hears = (...texts: string[]) =>
    waitFor(() => expect(testDevice.announcer.spoken()).toEqual(texts.map((text) => expect.stringContaining(text))), {
      timeout: 5000,
    });

  const files = ['plan_of_may.txt', 'map.txt'].map((name) => server.addFile(name, 'text').id);
  server.as('bob').post('channel', '', {root_id: 'root', file_ids: files});
  server.as('alice').post('channel', 'Will @carol come?', {root_id: 'root'});
  const first = ['Bob Baker: plan_of_may.txt, map.txt', '@carol did not get notified'];
  await hears(...first);

  server.as('alice').post('channel', '@ai-bot hello', {root_id: 'root'});
  await hears(...first, 'Assistant: I find things in your messages');
});

test("an agent's answer to the user is read out in the channel, though it stands in a thread", async () => {
  const {server, ...app} = await connectedServer({
    prepare: (chat) => {
      chat.addAgent();
      chat.state.agentPace = 1;
    },
  });
  const list = <PostList channelId='channel' posts={[]} location={Screens.CHANNEL} testID='list' />;
  renderInApp(<KeyboardStateProvider enabled>{list}</KeyboardStateProvider>, app);
  await screen.findByTestId('list.flat_list');

  server.as('bob').post('channel', '@ai-bot write a report');
  server.as('alice').post('channel', '@ai-bot hello');

  const answer = expect.stringContaining('Assistant: I find things in your messages');
  await waitFor(() => expect(testDevice.announcer.spoken()).toEqual([answer]), {timeout: 5000});
});
