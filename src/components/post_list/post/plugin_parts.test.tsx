import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';

import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';
import type {RawPost} from '@/types/post';
import {delay} from '@/utils/promises';

import {PostConfigProvider} from '../post_config';
import {PLUGIN_PARTS} from './plugin_parts';
import {Post} from './post';

const MESSAGE = 'Please have a look';
const BUTTON = {app_id: 'app', location: 'go', label: 'Go', submit: {path: '/go', expand: {acting_user: 'all'}}};
const BOX = {app_id: 'app', location: '/post_menu', label: 'A box', bindings: [BUTTON]};
const TOOL = {id: 'tool', name: 'search', status: 0};

/** The props that the views read, and every prop that marks a bot but can be set by anybody. */
const PROPS = {
  from_bot: 'true',
  from_plugin: 'true',
  llm_requester_user_id: 'user',
  pending_tool_call: [TOOL],
  bot_username: 'ai-bot',
  target_post_id: 'post',
};

async function textsOf(author: 'other' | 'bot', forged: Partial<RawPost> = {}) {
  const app = await signedInServer({
    config: {FeatureFlagAppsEnabled: 'true'},
    prepare: (server) => server.addUser({id: 'bot', username: 'ai-bot', is_bot: true}),
    posts: [aPost(), aPost({id: 'written', user_id: author, message: MESSAGE, ...forged})],
  });
  const post = await getPostById(app.database, 'written');
  const {unmount} = renderInApp(
    <PostConfigProvider>{post && <Post post={post} location={Screens.CHANNEL} />}</PostConfigProvider>,
    app,
  );
  await screen.findByTestId('post.written');
  await act(() => delay(50));
  const texts = screen.getAllByText(/./).map(({props}) => props.children);
  unmount();
  return JSON.stringify(texts);
}

const ofBots = PLUGIN_PARTS.filter(({isByPeople}) => !isByPeople);

test.each(ofBots.map(({type = '', prop = ''}) => [type || prop, {type, props: {...PROPS, [prop]: [BOX]}}]))(
  '"%s" speaks for a plugin or an app only where a bot has written it',
  async (_, forged) => {
    expect(await textsOf('other', forged)).toBe(await textsOf('other'));
    expect(await textsOf('bot', forged)).not.toBe(await textsOf('bot'));
  },
);
