import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen, waitFor} from '@testing-library/react-native';
import {Image} from 'react-native';

import {NotificationIcon} from '@/components/notification_banner/icon';
import {UserProfileAvatar} from '@/components/user/profile_title/avatar';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {getCurrentUser} from '@/database/queries/user';
import {readAttachments} from '@/utils/message_attachment';

import {MessageAttachments} from '../content/attachments';

test('where a picture of a webhook does not load, the icon of all webhooks stands, or nothing beside a name', async () => {
  const app = await signedInServer({config: {EnablePostIconOverride: 'true'}});
  const user = await getCurrentUser(app.database);
  const attachments = readAttachments([{author_name: 'Ann', author_icon: 'https://site.example/a.png'}]);
  const context = {postId: 'post', channelId: 'channel', location: Screens.CHANNEL, isReplyPost: false, layoutWidth: 0};
  renderInApp(
    <>
      {user && <UserProfileAvatar user={user} name='Builds' size={96} overrideUrl='/a.png' />}
      <NotificationIcon serverUrl={app.serverUrl} payload={{from_webhook: 'true', override_icon_url: '/a.png'}} />
      <MessageAttachments attachments={attachments} context={context} />
    </>,
    app,
  );
  const pictures = () => screen.UNSAFE_queryAllByType(Image);
  await waitFor(() => expect(pictures()).toHaveLength(3));
  act(() => pictures().forEach(({props}) => props.onError(new Error('no answer'))));
  expect(pictures()).toEqual([]);
  expect(screen.UNSAFE_getAllByType(VimbraIcon).map(({props}) => props.name)).toEqual(['webhook', 'webhook']);
});
