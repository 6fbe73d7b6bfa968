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
