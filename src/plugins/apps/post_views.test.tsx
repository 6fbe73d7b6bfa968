/*
 * Runs a menu under a post from press to answer: the post is stored with bindings in its props,
 * the menu is opened, an option is chosen, and the faked server replies. The text left on the menu
 * shows whether the choice was kept.
 */
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';
import {SettingsStore} from '@/managers/navigation/callbacks';

import {readEmbeddedBindings} from './cleaning';
import {EmbeddedBindings} from './post_views';

/**
 * The nested `bindings` make this a menu and not a button.
 */
const COLOURS = {location: 'colour', label: 'Pick', bindings: [{label: 'Blue', location: 'blue', submit: {path: '/'}}]};
const GIVEN = [{app_id: 'tasks', location: '/post_menu', label: 'Task', bindings: [COLOURS]}];

test.each([
  ['ok', 'Blue'],
  ['error', 'Pick'],
])('after an app has answered "%s", its menu shows "%s"', async (type, shown) => {
  const app = await signedInServer({posts: [aPost({props: {app_bindings: GIVEN}})]});
  app.server.answerWith(200, '/api/v1/call', {body: {type}});
  const post = await getPostById(app.database, 'post');
  renderInApp(<>{post && <EmbeddedBindings post={post} location={Screens.CHANNEL} />}</>, app);
  fireEvent.press(await screen.findByText('Pick'));
  // The path goes from the box to its menu to the option. The location is read after cleaning,
  // because the menu finds its entry by that one.
  const value = readEmbeddedBindings(GIVEN)[0].bindings?.[0].bindings?.[0].location ?? '';
  // The screen with the options is not drawn here, so the test calls the callback that was stored
  // for it.
  act(() => SettingsStore.getIntegrationsSelectCallback()?.({text: 'Blue', value}));
  // "Pick" is on the screen from the start, so without this wait the search below could succeed
  // before the app was even asked.
  await waitFor(() => expect(app.server.requests.at(-1)).toMatch(/call$/));
  await screen.findByText(shown);
});
