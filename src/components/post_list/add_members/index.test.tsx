import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {Screens} from '@/constants/screens';
import {queryPostReplies} from '@/database/queries/post';
import {delay} from '@/utils/promises';

import {AddMembers} from '.';
import {PostConfigProvider} from '../post_config';

test('keeps the offer when the server refuses, and notes the addition in the thread once it is made', async () => {
  const outsiders = {post_id: 'root', user_ids: ['carol'], usernames: ['carol']};
  const app = await signedInServer({
    prepare: (server) => server.addUser({id: 'carol', username: 'carol'}),
    posts: [aPost({id: 'root'}), aPost({id: 'offer', root_id: 'root', props: {add_channel_member: outsiders}})],
  });
  const inThread = () => queryPostReplies(app.database, 'root').fetch();
  const [offer] = await inThread();
  renderInApp(
    <PostConfigProvider>
      <AddMembers post={offer} location={Screens.THREAD} />
    </PostConfigProvider>,
    app,
  );

  app.server.answerWith(403, 'POST /api/v4/channels/channel/members', {times: 1});
  fireEvent.press(await screen.findByText('add them to the channel'));
  await waitFor(() => expect(app.server.requests).toContain('POST /api/v4/channels/channel/members'));
  await act(() => delay(200));
  expect((await inThread()).map(({id}) => id)).toEqual(['offer']);

  fireEvent.press(screen.getByText('add them to the channel'));
  await waitFor(async () =>
    expect((await inThread()).map(({message}) => message)).toEqual(['carol added to the channel by alice.']),
  );
});
