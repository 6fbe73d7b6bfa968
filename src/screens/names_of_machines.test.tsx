import {aFile, aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {storeRows} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {fileToGalleryItem} from '@/components/gallery/items';
import {Post} from '@/components/post_list/post/post';
import {PostConfigProvider} from '@/components/post_list/post_config';
import {Screens} from '@/constants/screens';
import {propsToParams} from '@/managers/navigation/params';
import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';
import type {PostProps} from '@/types/post';

import {Origin} from './gallery/origin';
import {ThreadItem} from './global_threads/item';

beforeAll(() => connectRouter(testDevice.router.port));

test.each<[string, PostProps, string]>([
  ['a webhook', {from_webhook: 'true'}, 'Builds'],
  ['a person who poses as one', {}, 'Bob'],
])('a message of %s (%j) stands under the name %s wherever it shows', async (_, mark, name) => {
  const props = {...mark, override_username: 'Builds', attachments: [{text: 'All is well'}]};
  const message = aPost({id: 'message', user_id: 'other', message: '', props});
  const quote = {type: 'permalink', data: {post_id: 'message', post: message, channel_display_name: 'Plans'}};
  const app = await signedInServer({
    config: {EnablePostUsernameOverride: 'true'},
    posts: [
      message,
      aPost({id: 'reply', root_id: 'message', message: 'Thanks'}),
      aPost({id: 'link', message: 'See there', metadata: {embeds: [quote]}}),
    ],
  });
  const [thread] = await storeRows(app.database.table('Thread'), {id: 'message', replyCount: 1, isFollowing: true});
  const posts = await app.database.table('Post').findAll(['message', 'reply', 'link']);
  renderInApp(
    <PostConfigProvider>
      {posts.map((post) => (
        <Post key={post.id} post={post} location={Screens.CHANNEL} />
      ))}
      <ThreadItem thread={thread} />
      <Origin item={fileToGalleryItem(aFile({post_id: 'message'}))} />
    </PostConfigProvider>,
    app,
  );
  await screen.findByText(/^Commented on/);
  await waitFor(() => expect(screen.getAllByText('All is well')).toHaveLength(3));

  const names = JSON.stringify(screen.toJSON()).match(/Builds|Bob/g);
  expect(names).toEqual(Array(names?.length).fill(name));
  expect(screen.getAllByText(new RegExp(`^${name}`))).toHaveLength(4);

  fireEvent.press(screen.getAllByText(new RegExp(`^${name}`))[0]);
  const profile = propsToParams(
    name === 'Builds' ? {usernameOverride: name, userIconOverride: ''} : {usernameOverride: ''},
  );
  await waitFor(() => expect(testDevice.router.moves()).toMatchObject([{params: profile}]));
});
