import {aUser} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';

import {getUserById} from '@/database/queries/user';

import {UserItem} from './user_item';

const ann = {id: 'ann', username: 'ann', first_name: '', last_name: '', nickname: ''};
const withStatus = (status: object) => ({props: {customStatus: JSON.stringify({emoji: 'pizza', ...status})}});
/** Removes the icons, which are characters of a private Unicode range. */
const withoutIcons = (text: string) => text.replace(/\p{Co}/gu, '').replace(/\s/g, ' ');
const noStatuses = {EnableCustomUserStatuses: 'false'};

test.each([
  {text: 'ann', user: {}},
  {text: 'Ann (you) @ann', user: {id: 'user', first_name: 'Ann'}},
  {text: 'آن \u2068@ann\u2069', user: {first_name: 'آن'}},
  {text: 'ann Deactivated', user: {delete_at: 1}},
  {text: 'annBot', user: {is_bot: true, ...withStatus({})}},
  {text: 'annAgent', user: {is_bot: true}, isAgent: true},
  {text: 'annGuest', user: {roles: 'system_guest'}},
  {text: 'ann', user: {roles: 'system_guest'}, config: {HideGuestTags: 'true'}},
  {text: 'ann🍕', user: withStatus({})},
  {text: 'ann', user: withStatus({duration: 'today', expires_at: '2020-01-01T00:00:00Z'})},
  {text: 'ann', user: withStatus({}), config: noStatuses},
])('reads "$text" for $user with $config', async ({text, user, isAgent, config}) => {
  const signedIn = await signedInServer({config: {EnableCustomUserStatuses: 'true', ...config}});
  const shown = aUser({...ann, ...user});
  renderInApp(<UserItem user={shown} isAgent={isAgent} showBadges />, signedIn);
  await act(() => getUserById(signedIn.database, 'other'));
  expect(screen.getByTestId(`user_item.${shown.id}`)).toHaveTextContent(text, {normalizer: withoutIcons});
});

test('follows a stored user', async () => {
  const signedIn = await signedInServer();
  const bob = await getUserById(signedIn.database, 'other');
  renderInApp(<UserItem user={bob} />, signedIn);
  await act(async () => bob?.update((row) => (row.firstName = 'Robert')));
  expect(screen.getByText(/Robert/)).toBeVisible();
});
