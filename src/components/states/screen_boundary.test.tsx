import {logged} from '@test/log';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';
import {Text} from 'react-native';

import {storeLastViewedChannelIdAndServer} from '@/actions/local/global';
import {getLastViewedChannelIdAndServer} from '@/database/queries/global';
import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';

import {boundedScreen} from './screen_boundary';

const FAILED = "Couldn't show this screen";
const fault = {isThere: true};

function Channel() {
  if (fault.isThere) {
    throw new Error('A broken record');
  }
  return <Text>Messages</Text>;
}

const channel = (params?: object) => boundedScreen({route: {name: 'channel', params}, children: <Channel />});

beforeEach(() => {
  fault.isThere = true;
  jest.spyOn(console, 'error').mockImplementation();
});

test('a screen that throws is logged, leads back, and is not reopened by the next start', async () => {
  const app = await signedInServer();
  await storeLastViewedChannelIdAndServer('channel');
  testDevice.router.setStack('(home)', 'channel');
  const connection = connectRouter(testDevice.router.port);

  renderInApp(channel(), app);
  fireEvent.press(screen.getByText('Back'));

  expect(logged()).toContain('A broken record');
  expect(testDevice.router.moves()).toEqual([{kind: 'back'}]);
  await waitFor(async () => expect(await getLastViewedChannelIdAndServer()).toBeFalsy());
  connection.remove();
});

test.each([
  {by: 'Retry', act: () => fireEvent.press(screen.getByText('Retry'))},
  {by: 'opening it anew', act: () => screen.rerender(channel({}))},
])('it gets another try by $by, and not before', async ({act}) => {
  renderInApp(channel(), await signedInServer());
  fault.isThere = false;
  screen.rerender(channel());
  expect(screen.getByText(FAILED)).toBeTruthy();
  act();
  expect(screen.getByText('Messages')).toBeTruthy();
});
