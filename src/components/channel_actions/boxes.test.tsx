import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {DOUBLE_TAP_DELAY} from '@/utils/functions';
import {delay} from '@/utils/promises';

import {FavoriteBox, MutedBox} from './boxes';

test.each([
  {Box: FavoriteBox, label: 'Favorite', flipped: 'Favorited'},
  {Box: MutedBox, label: 'Mute', flipped: 'Muted'},
])('the tile "$label" flips at each press before the answer, and back when that fails', async ({Box, ...tile}) => {
  const app = await signedInServer();
  renderInApp(<Box channelId='channel' />, app);
  app.server.stall();
  for (const [before, after] of [
    [tile.label, tile.flipped],
    [tile.flipped, tile.label],
    [tile.label, tile.flipped],
  ]) {
    fireEvent.press(await screen.findByText(before));
    await screen.findByRole('button', {name: after, selected: after === tile.flipped});
    await delay(DOUBLE_TAP_DELAY);
  }
  await app.server.stop();
  expect(await screen.findByText(tile.label)).toBeOnTheScreen();
});
