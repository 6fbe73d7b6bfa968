import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {FavoriteBox, MutedBox} from './boxes';

test.each([
  {Box: FavoriteBox, label: 'Favorite', flipped: 'Favorited'},
  {Box: MutedBox, label: 'Mute', flipped: 'Muted'},
])('the tile "$label" flips back when its change fails', async ({Box, label, flipped}) => {
  const app = await signedInServer();
  renderInApp(<Box channelId='channel' />, app);
  const tile = await screen.findByText(label);
  app.server.answerWith(403);

  fireEvent.press(tile);

  expect(screen.getByText(flipped)).toBeOnTheScreen();
  expect(await screen.findByText(label)).toBeOnTheScreen();
});

test('a tile that is pressed again before the answer asks once, and stays flipped', async () => {
  const app = await signedInServer();
  renderInApp(<MutedBox channelId='channel' />, app);
  const release = app.server.stall('notify_props');
  fireEvent.press(await screen.findByText('Mute'));
  fireEvent.press(screen.getByText('Muted'));
  expect(screen.getByText('Muted')).toBeOnTheScreen();

  release();
  await screen.findByTestId(/unmute.action$/);
  expect(app.server.requests.filter((request) => request.endsWith('notify_props'))).toHaveLength(1);
});
