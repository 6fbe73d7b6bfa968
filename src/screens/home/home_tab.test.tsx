import {aChannel, aTeam} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer, type SignedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {setCurrentTeamId} from '@/actions/local/system';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {DeepLink} from '@/constants/deep_links';
import {Launch} from '@/constants/launch';
import {Screens} from '@/constants/screens';
import {getDraft} from '@/database/queries/draft';
import {getCurrentTeamId} from '@/database/queries/system';
import {propsToParams} from '@/managers/navigation/params';
import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';
import {whileTeamLoads} from '@/utils/team_loading';

import {HomeTab} from './home_tab';

async function showHome(signedIn: SignedInServer) {
  connectRouter(testDevice.router.port);
  testDevice.router.setStack(Screens.HOME, Screens.CHANNEL_LIST);
  await whileTeamLoads(signedIn.serverUrl, async () => {});
  renderInApp(<HomeTab />, signedIn);
  await screen.findByTestId('channel_list_header.team_display_name');
}

test('a team whose channels are missing stays the current one, and Retry loads them', async () => {
  const signedIn = await signedInServer({
    prepare(server) {
      server.addTeam(aTeam({id: 'second', display_name: 'Zebra'}));
      server.addChannel(aChannel({id: 'stripes', team_id: 'second'}));
    },
  });
  const {database, operator} = signedIn;
  await setCurrentTeamId(operator, 'second');
  await database.emptyTables(['MyChannel']);
  await showHome(signedIn);
  await screen.findByText("Couldn't load Zebra");

  fireEvent.press(screen.getByText('Retry'));

  await screen.findByTestId('channel_list.categories');
  expect(await getCurrentTeamId(database)).toBe('second');
});

test('the team bar is there before the other teams are stored', async () => {
  const signedIn = await signedInServer();
  signedIn.server.addTeam(aTeam({id: 'second', display_name: 'Zebra'}));
  signedIn.server.stall('/teams/second/channels');
  await handleReconnect(signedIn.serverUrl);

  await showHome(signedIn);

  expect(screen.getByTestId('team_sidebar.team_list')).toBeOnTheScreen();
});

test('without a current team, the default one is entered', async () => {
  const signedIn = await signedInServer();
  await setCurrentTeamId(signedIn.operator, '');
  await showHome(signedIn);
  expect(await getCurrentTeamId(signedIn.database)).toBe('team');
});

test('the link of the launch is acted on once, also when the home is built anew', async () => {
  const signedIn = await signedInServer();
  const params = propsToParams({launchType: Launch.DeepLink, extra: {type: DeepLink.Invalid, url: 'x'}});
  testDevice.router.setParams(params);
  await showHome(signedIn);
  await waitFor(() =>
    expect(testDevice.alerts.current()?.message).toBe('This link you are trying to open is invalid.'),
  );
  testDevice.alerts.reset();

  screen.unmount();
  // A phone's router gives the new home the parameters of the old one.
  testDevice.router.setParams(params);
  await showHome(signedIn);

  expect(testDevice.alerts.current()).toBeUndefined();
});

test('the back key warns before it leaves the app, and only on the channel list', async () => {
  await showHome(await signedInServer());
  act(() => testDevice.router.setStack(Screens.HOME, Screens.CHANNEL_LIST, Screens.THREAD));
  testDevice.backButton.press();
  act(() => testDevice.router.setStack(Screens.HOME, Screens.CHANNEL_LIST));
  testDevice.backButton.press();
  expect(testDevice.alerts.toasts()).toEqual(['Press back again to exit']);
  expect(testDevice.runtime.recorded().hasExited).toBe(false);

  testDevice.backButton.press();

  expect(testDevice.runtime.recorded().hasExited).toBe(true);
});

test('beside the list, the back key leaves the app from the first press on, whatever has been open', async () => {
  testDevice.facts.setTablet(true);
  const signedIn = await signedInServer();
  await showHome(signedIn);
  for (const channelId of ['channel', 'town-square']) {
    await act(() => switchToChannelById(signedIn.serverUrl, channelId));
    await screen.findByTestId('channel.post_draft.post.input');
  }

  testDevice.backButton.press();

  expect(testDevice.alerts.toasts()).toEqual(['Press back again to exit']);
});

test('the list counts a draft only once its channel is left, so that it does not move while the user types', async () => {
  testDevice.facts.setTablet(true);
  const signedIn = await signedInServer();
  const {serverUrl, database} = signedIn;
  await showHome(signedIn);
  const open = (channelId: string) => act(() => switchToChannelById(serverUrl, channelId));
  const drafts = () => screen.queryByTestId('channel_list.drafts.button');
  await open('channel');
  fireEvent.changeText(await screen.findByTestId('channel.post_draft.post.input'), 'Half a thought');
  await waitFor(async () => expect(await getDraft(database, 'channel')).toBeDefined());
  await act(async () => {});
  expect(drafts()).toBeNull();

  await open('town-square');
  await waitFor(() => expect(drafts()).toBeOnTheScreen());
  await open('channel');
  await screen.findByDisplayValue('Half a thought');
  expect(drafts()).toBeOnTheScreen();
});
