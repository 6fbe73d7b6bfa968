import {connectedServer} from '@test/connected_server';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {screen, waitFor} from '@testing-library/react-native';

import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {ThreadPostList} from '@/components/thread/post_list';
import {getPostById} from '@/database/queries/post';
import {testDevice} from '@/platform/testing';

test('the files of a message that arrives in the open thread are read out', async () => {
  const {server, ...app} = await connectedServer({posts: [aPost({id: 'root', user_id: 'other', create_at: 1})]});
  const root = await getPostById(app.database, 'root');
  renderInApp(<KeyboardStateProvider enabled>{root && <ThreadPostList rootPost={root} />}</KeyboardStateProvider>, app);
  await screen.findByTestId('thread.post_list.flat_list');

  const files = ['plan_of_may.txt', 'map.txt'].map((name) => server.addFile(name, 'text').id);
  server.as('bob').post('channel', '', {root_id: 'root', file_ids: files});
  await waitFor(() => expect(testDevice.announcer.spoken()).toEqual(['Bob Baker: plan_of_may.txt, map.txt']), {
    timeout: 5000,
  });
});
