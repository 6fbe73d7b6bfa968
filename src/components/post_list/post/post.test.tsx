import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';

import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';

import {PostConfigProvider} from '../post_config';
import {Post} from './post';

function fail(): never {
  throw new Error('unreadable');
}

test('a post that cannot be drawn leaves those around it in place', async () => {
  const app = await signedInServer({posts: [aPost({id: 'whole', message: 'Hello'}), aPost({id: 'broken'})]});
  const [whole, other] = [await getPostById(app.database, 'whole'), await getPostById(app.database, 'broken')];
  // The label of the whole post holds the message, too.
  const broken = new Proxy(other!, {
    get: (post, name) => (name === 'message' ? fail() : Reflect.get(post, name, post)),
  });
  jest.spyOn(console, 'error').mockImplementation();
  renderInApp(
    <PostConfigProvider>
      {[whole, broken].map((post) => post && <Post key={post.id} post={post} location={Screens.CHANNEL} />)}
    </PostConfigProvider>,
    app,
  );
  expect(await screen.findByText(/error rendering this post/)).toBeOnTheScreen();
  expect(await screen.findByText('Hello')).toBeOnTheScreen();
});

test('a screen reader tells that a message burns before it is revealed', async () => {
  const app = await signedInServer({posts: [aPost({user_id: 'other', type: 'burn_on_read'})]});
  const post = await getPostById(app.database, 'post');
  renderInApp(<PostConfigProvider>{post && <Post post={post} location={Screens.CHANNEL} />}</PostConfigProvider>, app);
  expect(await screen.findByLabelText(/Burn-on-read message, View message/)).toBeOnTheScreen();
});
