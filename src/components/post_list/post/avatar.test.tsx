import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';
import {Image} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';

import {WebhookIcon} from './avatar';

test("where a webhook's picture does not load, the icon of all webhooks stands", async () => {
  renderInApp(<WebhookIcon postId='post' props={{override_icon_url: '/a.png'}} />, await signedInServer());
  act(() => {
    screen.UNSAFE_getByType(Image).props.onError(new Error('no answer'));
  });
  expect(screen.UNSAFE_getByType(VimbraIcon).props.name).toBe('webhook');
});
