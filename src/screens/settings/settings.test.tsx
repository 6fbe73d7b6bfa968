import {answerAlert} from '@test/alerts';
import {eventually} from '@test/eventually';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, renderHook, screen} from '@testing-library/react-native';
import type {PropsWithChildren} from 'react';

import {saveCollapsedThreads} from '@/actions/remote/collapsed_threads';
import {saveNotifyProps} from '@/actions/remote/notify_props';
import {LocaleProvider} from '@/components/providers/locale_provider';
import {Screens} from '@/constants/screens';
import {isInCall} from '@/managers/websocket/slots';
import {logFile} from '@/platform/logs';
import {testDevice} from '@/platform/testing';
import {getCallsConfig, setCallsConfig} from '@/plugins/calls/state';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {delay} from '@/utils/promises';

import {Settings} from '.';
import {SelectTimezones} from './display/select_timezone';
import {Notifications} from './notifications';
import {NotificationCall} from './notifications/calls';
import {sendReport} from './report_problem/report';
import {useSavedChoice} from './use_saved_choice';

const InEnglish = ({children}: PropsWithChildren) => <LocaleProvider locale='en'>{children}</LocaleProvider>;

test.each([
  {name: 'what the user changed', pressed: {clock: 24}, elsewhere: {}, saved: [{clock: 24}]},
  {name: 'nothing for a choice that is the stored one', pressed: {clock: 12}, elsewhere: {}, saved: []},
  {name: 'nothing for a change made elsewhere', pressed: {}, elsewhere: {clock: 24}, saved: []},
  {name: 'no field that was changed elsewhere', pressed: {clock: 24}, elsewhere: {zone: 'UTC'}, saved: [{clock: 24}]},
])('leaving a page saves $name', async ({pressed, elsewhere, saved}) => {
  const saves: object[] = [];
  const initialProps = {clock: 12, zone: 'Asia/Saigon'};
  const page = renderHook(
    (stored: typeof initialProps) =>
      useSavedChoice(Screens.SETTINGS_DISPLAY_CLOCK, stored, async (changed) => ({count: saves.push(changed)})),
    {initialProps, wrapper: InEnglish},
  );
  act(() => page.result.current[1](pressed));
  page.rerender({...initialProps, ...elsewhere});
  await act(async () => testDevice.router.leave());
  expect(saves).toEqual(saved);
});

test('a page that is opened again before the answer starts from what is being saved', async () => {
  const saves: object[] = [];
  const open = () => {
    const save = async (changed: object) => ({count: await delay(20), all: saves.push(changed)});
    return renderHook(() => useSavedChoice(Screens.SETTINGS, {words: '', push: 'all'}, save), {wrapper: InEnglish});
  };
  const first = open();
  act(() => first.result.current[1]({words: 'red'}));
  await act(async () => testDevice.router.leave());
  const second = open();
  expect(second.result.current[0]).toEqual({words: 'red', push: 'all'});
  act(() => second.result.current[1]({push: 'none'}));
  await act(async () => testDevice.router.leave());
  await eventually(() => expect(saves).toEqual([{words: 'red'}, {words: 'red', push: 'none'}]));
});

test('what could not be saved on leaving is told in plain words, and can be tried again', async () => {
  const {serverUrl, server} = await signedInServer();
  const mend = server.answerWith(404, 'PUT', {body: '<html>'});
  const page = renderHook(
    () => useSavedChoice(Screens.SETTINGS, {mention_keys: ''}, (changed) => saveNotifyProps(serverUrl, changed)),
    {wrapper: InEnglish},
  );
  act(() => page.result.current[1]({mention_keys: 'red'}));
  act(() => testDevice.router.leave());
  await server.waitForRequest('PUT');
  mend();
  expect(await answerAlert('Try Again')).toMatchObject({message: expect.stringMatching(/^The server ran into/)});
  await eventually(() => expect(server.user('alice').notify_props).toMatchObject({mention_keys: 'red'}));
});

test('a save of notification settings does not take back the one still under way', async () => {
  const {serverUrl, server} = await signedInServer();
  await Promise.all([saveNotifyProps(serverUrl, {mention_keys: 'red'}), saveNotifyProps(serverUrl, {push: 'none'})]);
  expect(server.state.users.require('user').notify_props).toMatchObject({mention_keys: 'red', push: 'none'});
});

test.each([
  {notifyProps: {calls_mobile_sound: 'true', calls_desktop_sound: 'false'}, shown: 'On'},
  {notifyProps: {calls_mobile_sound: '', calls_desktop_sound: 'false'}, shown: 'Off'},
])('where a server rings, the sound of calls with $notifyProps is $shown', async ({notifyProps, shown}) => {
  const signedIn = await signedInServer({
    config: {ExperimentalEnableAutomaticReplies: 'false'},
    prepare: (server) => Object.assign(server.user('alice'), {notify_props: notifyProps}),
  });
  renderInApp(<Notifications />, signedIn);
  await screen.findByText('Push Notifications');
  expect(screen.queryByText('Call Notifications')).toBeNull();
  act(() => setCallsConfig(signedIn.serverUrl, {...getCallsConfig(signedIn.serverUrl), EnableRinging: true}));
  await screen.findByText('Call Notifications');
  expect(screen.getByText(shown)).toBeTruthy();
});

test('a ringtone can be heard before it is chosen for this device alone', async () => {
  const notifyProps = {calls_desktop_sound: 'true', calls_notification_sound: 'Urgent'};
  const signedIn = await signedInServer({
    prepare: (server) => Object.assign(server.user('alice'), {notify_props: notifyProps}),
  });
  const {unmount} = renderInApp(<NotificationCall />, signedIn);
  for (const name of ['Urgent', 'Urgent', 'Calm']) {
    fireEvent.press(await screen.findByText(name));
  }
  expect(testDevice.ringtones.played).toEqual(['calls_urgent', 'stop', 'calls_calm']);
  act(() => testDevice.router.leave());
  unmount();
  expect(testDevice.ringtones.played.at(-1)).toBe('stop');
  await eventually(() =>
    expect(signedIn.server.user('alice').notify_props).toEqual({
      ...notifyProps,
      calls_mobile_sound: 'true',
      calls_mobile_notification_sound: 'Calm',
    }),
  );
});

test('in a call, no ringtone is heard', async () => {
  isInCall.fill(() => true);
  renderInApp(<NotificationCall />, await signedInServer());
  fireEvent.press(await screen.findByText('Urgent'));
  expect(testDevice.ringtones.played).toEqual([]);
});

test('time zones that did not come can be asked for again', async () => {
  const signedIn = await signedInServer();
  signedIn.server.answerWith(403);
  renderInApp(<SelectTimezones currentTimezone='' />, signedIn);
  const retry = await screen.findByText('Retry');
  signedIn.server.answerWith(200);
  fireEvent.press(retry);
  expect(await screen.findByText('Africa/Abidjan')).toBeTruthy();
});

test('a refused change of collapsed threads fetches nothing anew and lets preferences be heard again', async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(403);
  await saveCollapsedThreads(serverUrl, false);
  expect(server.requests).toEqual(['PUT /api/v4/users/user/preferences']);
  expect(EphemeralStore.isEnablingCRT(serverUrl)).toBe(false);
});

test.each<{config: Record<string, string>; links: string[]}>([
  {config: {HelpLink: 'https://example.com/help'}, links: ['Help', 'Report a problem']},
  {config: {HelpLink: 'example.com', ReportAProblemType: 'hidden'}, links: ['Download app logs']},
  {config: {ReportAProblemType: 'hidden', AllowDownloadLogs: 'false'}, links: []},
])('the settings end with $links', async ({config, links}) => {
  renderInApp(<Settings />, await signedInServer({config: {...config, SiteName: 'VESK'}}));
  await screen.findByText('About VESK');
  await eventually(() =>
    expect(['Help', 'Report a problem', 'Download app logs'].filter((text) => screen.queryByText(text))).toEqual(links),
  );
});

test.each([
  {
    type: 'email',
    link: 'https://a.example',
    withLogs: true,
    opened: [],
    mails: [{action: 'email', to: 'it@a.example', files: [expect.any(String)]}],
  },
  {
    type: 'default',
    link: '',
    withLogs: false,
    opened: [],
    mails: [{action: 'email', to: 'support@example.com', files: []}],
  },
  {type: 'link', link: '', withLogs: true, opened: ['https://example.com/report'], mails: []},
  {type: '', link: 'https://a.example', withLogs: true, opened: ['https://a.example'], mails: []},
  {type: '', link: '', withLogs: false, opened: [], mails: [{action: 'shareMail', files: []}]},
])(
  'a report of the type "$type" with the link "$link" opens $opened, or else a mail',
  async ({type, link, withLogs, opened, mails}) => {
    testDevice.reset();
    logFile.write('error', 'Something to report');
    const config = {ReportAProblemType: type, ReportAProblemLink: link, ReportAProblemMail: 'it@a.example'};
    const versions = {serverVersion: '11', appVersion: '1', appPlatform: 'android', deviceModel: 'Phone'} as const;
    await sendReport(config, {currentUserId: 'user', currentTeamId: 'team', ...versions}, withLogs);
    expect(testDevice.links.opened).toEqual(opened);
    expect(testDevice.documents.done).toMatchObject(mails);
  },
);
