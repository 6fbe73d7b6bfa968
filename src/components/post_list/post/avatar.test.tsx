import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';
import {Image} from 'react-native';

import {UserProfileAvatar} from '@/components/user/profile_title/avatar';
import {VimbraIcon} from '@/components/vimbra_icon';
import {getCurrentUser} from '@/database/queries/user';

test("where a webhook's picture does not load, the icon of all webhooks stands, also in its profile", async () => {
  const app = await signedInServer();
  const user = await getCurrentUser(app.database);
  renderInApp(<>{user && <UserProfileAvatar user={user} name='Builds' size={96} overrideUrl='/a.png' />}</>, app);
  act(() => {
    screen.UNSAFE_getByType(Image).props.onError(new Error('no answer'));
  });
  expect(screen.UNSAFE_getByType(VimbraIcon).props.name).toBe('webhook');
});
