import {connectedServer} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {act, screen, waitFor} from '@testing-library/react-native';

import {WebPicture} from './web_picture';

test('a picture that failed is tried again once the server is in reach again', async () => {
  const app = await connectedServer();
  const size = {width: 40, height: 40};
  renderInApp(<WebPicture uri={`${app.serverUrl}/a.png`} size={size} postId='post' location='channel' />, app);
  act(() => {
    screen.getByTestId('web_picture').props.onError(new Error('no answer'));
  });
  expect(screen.queryByTestId('web_picture')).toBeNull();

  app.server.dropSockets();
  await waitFor(() => expect(screen.getByTestId('web_picture')).toBeVisible());
});
