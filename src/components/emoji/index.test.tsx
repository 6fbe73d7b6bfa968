import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';

import {testDevice} from '@/platform/testing';
import {delay} from '@/utils/promises';

import {EmojiWrapper} from '.';

const drawn = (name: string) => <EmojiWrapper emojiName={name} literal={`:${name}:`} size={20} />;

test('an emoji of the server is asked for once, and then takes the place of its text', async () => {
  const signedIn = await signedInServer({
    config: {EnableCustomEmoji: 'true'},
    prepare: (server) => server.addEmoji('ship_it'),
  });
  renderInApp(
    <>
      {drawn('ship_it')}
      {drawn('ship_it')}
    </>,
    signedIn,
  );
  expect(screen.getAllByText(':ship_it:')).toHaveLength(2);
  const pictures = await screen.findAllByLabelText(':ship_it:');
  expect(pictures).toHaveLength(2);
  const {uri, cacheKey = uri} = pictures[0].props.source;
  expect([...testDevice.pictures.cached]).toEqual([cacheKey]);
  expect(signedIn.server.requests.filter((request) => request.includes('/name/'))).toHaveLength(1);
});

test.each([
  {name: '+1_dark_skin_tone', text: '👍🏿', EnableCustomEmoji: 'true'},
  {name: ' pizza ', text: '🍕', EnableCustomEmoji: 'false'},
  {name: 'ship_it', text: ':ship_it:', EnableCustomEmoji: 'false'},
  {name: '../users', text: ':../users:', EnableCustomEmoji: 'true'},
])('"$name" is drawn as $text without a request', async ({name, text, EnableCustomEmoji}) => {
  const signedIn = await signedInServer({config: {EnableCustomEmoji}});
  renderInApp(drawn(name), signedIn);
  await act(() => delay(300));
  expect(screen.getByText(text)).toBeVisible();
  expect(signedIn.server.requests).toEqual([]);
});
