import {answerAlert} from '@test/alerts';
import {aFile} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer, type Situation} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';
import type {ComponentProps} from 'react';
import {map} from 'rxjs';

import {addFilesToDraft, updateDraftPriority} from '@/actions/local/draft';
import {inDraftOrder} from '@/actions/local/draft_change';
import {getDraftText, removeDraft, restoreDraft} from '@/actions/local/draft_text';
import {fetchScheduledPosts} from '@/actions/remote/scheduled_post';
import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {DAY, SECOND} from '@/constants/durations';
import {Events} from '@/constants/events';
import {PostTypes} from '@/constants/post';
import {Screens} from '@/constants/screens';
import {getDraft, observeDraft} from '@/database/queries/draft';
import {getUserById} from '@/database/queries/user';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {getCallback} from '@/managers/navigation/callbacks';
import {dismissSnackBar, SnackBarStore} from '@/managers/snack_bar';
import {events} from '@/platform/events';
import {files} from '@/platform/files';
import {control as sqlite} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';
import type {RawPost} from '@/types/post';
import {delay} from '@/utils/promises';

import {KeyboardStateProvider} from './keyboard/provider';
import {PostDraft} from './post_draft';

const composerOf = (channelId: string, thread?: Pick<ComponentProps<typeof PostDraft>, 'rootId' | 'newThread'>) => (
  <KeyboardStateProvider enabled>
    <PostDraft
      {...thread}
      channelId={channelId}
      containerHeight={800}
      isChannelScreen
      location={Screens.CHANNEL}
      portalName='host'
      testID='draft'
    />
  </KeyboardStateProvider>
);

const field = () => screen.findByTestId('draft.post.input');
const type = async (text: string) => fireEvent.changeText(await field(), text);
const pressEnter = () => act(async () => testDevice.keyboard.press('enter'));
const expectText = (text: string) =>
  waitFor(() => expect(screen.getByTestId('draft.post.input').props.value).toBe(text));

async function answer(button: string) {
  const alert = await answerAlert(button);
  await act(async () => {});
  return alert;
}

beforeEach(dismissSnackBar);

async function openComposer(situation?: Situation) {
  const signedIn = await signedInServer(situation);
  renderInApp(composerOf('channel'), signedIn);
  await field();
  const bodiesOf = (path: string) =>
    signedIn.server.received.filter(({url}) => String(url).endsWith(path)).map(({body}) => body);
  const storedText = async (channelId = 'channel') => (await getDraft(signedIn.database, channelId))?.message;
  return {...signedIn, bodiesOf, storedText};
}

test('Enter sends once, with usernames in place of names, and leaves no draft', async () => {
  const {bodiesOf, storedText} = await openComposer({
    prepare: (server) => server.addUser({id: 'anna', username: 'anna.le', first_name: 'Anna', last_name: 'Le'}),
  });
  await type('Hello @Anna Le');
  await waitFor(async () => expect(await storedText()).toBe('Hello @Anna Le'));

  await act(async () => ['enter', 'enter'].forEach(() => testDevice.keyboard.press('enter')));
  fireEvent(await field(), 'blur');

  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{message: 'Hello @anna.le'}]));
  await expectText('');
  expect(await storedText()).toBeUndefined();
});

test('a message that is pasted and sent at once mentions whom it names', async () => {
  const {bodiesOf} = await openComposer({
    prepare: (server) => server.addUser({id: 'anna', username: 'anna.le', first_name: 'Anna', last_name: 'Le'}),
  });
  await type('Hello @Anna Le');
  testDevice.keyboard.press('enter');
  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{message: 'Hello @anna.le'}]));
});

test('a text that was deleted leaves no draft', async () => {
  const {storedText} = await openComposer();
  await type('never mind');
  await waitFor(async () => expect(await storedText()).toBe('never mind'));
  await type('');
  await waitFor(async () => expect(await storedText()).toBeUndefined());
});

test('each channel keeps its own text, however quick the switch', async () => {
  const {serverUrl, storedText} = await openComposer();
  await type('for the channel');
  screen.rerender(composerOf('town-square'));
  await expectText('');
  await type('for the square');
  screen.rerender(composerOf('channel'));

  await expectText('for the channel');
  await waitFor(async () => expect(await storedText('town-square')).toBe('for the square'));

  // A message that could not be sent returns to its own channel, although the user has opened another.
  const place = {serverUrl, channelId: 'town-square', rootId: ''};
  await act(() => restoreDraft(place, {message: 'unsent', files: [], metadata: null}));
  await expectText('for the channel');
  expect(await storedText('town-square')).toContain('unsent');
});

test.each([
  {after: 'the next text', store: () => type('for the square')},
  {after: 'a synchronisation', store: (serverUrl: string) => act(() => handleReconnect(serverUrl))},
])('what was typed on a full device, and could not be sent, is stored with $after', async ({store}) => {
  const {serverUrl, storedText} = await openComposer();
  sqlite.setFull(true);
  await type('for the channel');
  screen.rerender(composerOf('town-square'));
  await expectText('');
  const place = {serverUrl, channelId: 'channel', rootId: ''};
  await act(() => restoreDraft(place, {message: 'unsent', files: [], metadata: null}));
  screen.rerender(composerOf('channel'));
  await expectText('unsent\nfor the channel');

  screen.rerender(composerOf('town-square'));
  await expectText('');
  // After this time, nothing tries to save the texts any more.
  await act(() => delay(SECOND / 2));
  sqlite.setFull(false);
  await store(serverUrl);
  await waitFor(async () => expect(await storedText()).toBe('unsent\nfor the channel'));
});

test('a message that is refused for good returns to its open composer', async () => {
  const {server, storedText} = await openComposer();
  screen.rerender(composerOf('town-square'));
  await expectText('');
  await type('for the square');
  server.state.config.ExperimentalTownSquareIsReadOnly = 'true';
  await pressEnter();
  await waitFor(() => expect(SnackBarStore.get()).toMatchObject({barType: 'KEPT_AS_DRAFT'}));
  await expectText('for the square');
  await type('for the square, or another channel');
  await waitFor(async () => expect(await storedText('town-square')).toBe('for the square, or another channel'));
});

test('a text goes on in another composer of its channel when its own one closes', async () => {
  const {storedText} = await openComposer();
  const composers = (areTwo: boolean) => (
    <>
      {composerOf('channel')}
      {areTwo && composerOf('channel')}
    </>
  );
  screen.rerender(composers(true));
  const fields = () => screen.getAllByTestId('draft.post.input');
  await waitFor(() => expect(fields()).toHaveLength(2));
  fireEvent.changeText(fields()[1], 'a question');
  screen.rerender(composers(false));

  await expectText('a question');
  await type('a question, and more');
  await waitFor(async () => expect(await storedText()).toBe('a question, and more'));
});

test('a text stays out of a composer that has begun a thread in the same channel', async () => {
  const {database, storedText} = await openComposer();
  const composers = ({rootId = '', areTwo = true}) => (
    <>
      {composerOf('channel', {rootId, newThread: {findId: async () => rootId, onBegin() {}}})}
      {areTwo && composerOf('channel')}
    </>
  );
  screen.rerender(composers({}));
  const fields = () => screen.getAllByTestId('draft.post.input');
  await waitFor(() => expect(fields()).toHaveLength(2));
  fireEvent.changeText(fields()[0], 'for the thread');
  await waitFor(async () => expect(await storedText()).toBe('for the thread'));
  screen.rerender(composers({rootId: 'root'}));
  await waitFor(async () => expect(await getDraft(database, 'channel', 'root')).toBeDefined());
  fireEvent.changeText(fields()[1], 'for the channel');
  screen.rerender(composers({rootId: 'root', areTwo: false}));

  await waitFor(async () => expect(await storedText()).toBe('for the channel'));
  await expectText('for the thread');
});

test('what has been written goes on in the thread that the composer has begun', async () => {
  const {database, storedText} = await openComposer();
  const chat = (rootId: string) =>
    composerOf('channel', {rootId, newThread: {findId: async () => rootId, onBegin() {}}});
  screen.rerender(chat(''));
  await type('and then');
  await waitFor(async () => expect(await storedText()).toBe('and then'));
  screen.rerender(chat('root'));
  await expectText('and then');
  await type('and then?');
  await waitFor(async () => expect((await getDraft(database, 'channel', 'root'))?.message).toBe('and then?'));
  expect(await storedText()).toBeUndefined();
  screen.rerender(composerOf('channel'));
  await expectText('');
});

test.each(['a question, done', 'Dear all, a question'])('"%s" leaves its draft in no other composer', async (sent) => {
  const {bodiesOf, storedText} = await openComposer();
  const composers = (areTwo: boolean) => (
    <>
      {composerOf('channel')}
      {areTwo && composerOf('channel')}
    </>
  );
  screen.rerender(composers(false));
  await type('a question');
  await waitFor(async () => expect(await storedText()).toBe('a question'));
  screen.rerender(composers(true));
  const fields = () => screen.getAllByTestId('draft.post.input');
  await waitFor(() => expect(fields()[1].props.value).toBe('a question'));
  fireEvent.changeText(fields()[1], sent);
  await act(async () => fireEvent.press(screen.getAllByLabelText('Send')[1]));
  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{message: sent}]));

  await waitFor(() => expect(fields().map(({props}) => props.value)).toEqual(['', '']));
  screen.rerender(composerOf('town-square'));
  await expectText('');
  expect(await storedText()).toBeUndefined();
});

test('a message that cannot be stored comes back, and stays a draft throughout', async () => {
  const {bodiesOf, serverUrl, database, storedText} = await openComposer();
  await act(() => addFilesToDraft(serverUrl, 'channel', '', [aFile({clientId: 'notes'})]));
  await type('precious');
  await waitFor(async () => expect(await storedText()).toBe('precious'));
  const drafts = await emissionsOf(observeDraft(database, 'channel').pipe(map((draft) => draft?.message)));
  sqlite.failNextWrite();
  await pressEnter();

  await waitFor(() => expect(SnackBarStore.get()).toMatchObject({barType: 'ACTION_FAILED'}));
  await expectText('precious');
  await act(() => getDraftText({serverUrl, channelId: 'channel', rootId: ''}));
  expect(await getDraft(database, 'channel')).toMatchObject({message: 'precious', files: [{clientId: 'notes'}]});
  expect(drafts).not.toContain(undefined);
  expect(bodiesOf('/posts')).toEqual([]);
});

test('what returns at the moment of typing is not typed over', async () => {
  const {serverUrl} = await openComposer();
  await type('nex');
  const input = await field();
  await act(async () => {
    const restoring = restoreDraft(
      {serverUrl, channelId: 'channel', rootId: ''},
      {message: 'unsent', files: [], metadata: null},
    );
    input.props.onChangeText('next');
    await restoring;
  });
  await expectText('unsent\nnext');
  await type('unsent\nnext one');
  await expectText('unsent\nnext one');
});

test('what is typed before the emptied field is drawn is neither lost nor brings the sent message back', async () => {
  const {bodiesOf} = await openComposer();
  await type('hello');
  const input = await field();
  await act(async () => {
    testDevice.keyboard.press('enter');
    await Promise.resolve();
    testDevice.keyboard.press('enter');
    for (let moment = 0; moment < 20; moment++) {
      await Promise.resolve();
    }
    input.props.onChangeText('hello you');
  });
  await expectText(' you');
  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{message: 'hello'}]));
});

test('a draft that is deleted in the list leaves its open composer', async () => {
  const {serverUrl, storedText} = await openComposer();
  await type('never mind');
  await act(() => removeDraft(serverUrl, 'channel'));
  await expectText('');
  expect(await storedText()).toBeUndefined();
});

test.each(['Burn on read', 'Remove notes.txt'])(
  'a press on "%s" that a full device cannot store is told',
  async (name) => {
    const {serverUrl} = await openComposer({config: {EnableBurnOnRead: 'true'}});
    const file = aFile({clientId: 'notes', name: 'notes.txt'});
    await act(() => addFilesToDraft(serverUrl, 'channel', '', [file]));
    const button = await screen.findByLabelText(name);
    sqlite.failNextWrite();
    fireEvent.press(button);
    await waitFor(() => expect(SnackBarStore.get()).toMatchObject({barType: 'ACTION_FAILED'}));
  },
);

test.each([
  {name: 'Burn on read', sent: [PostTypes.BURN_ON_READ, ['notes']]},
  {name: 'Remove notes.txt', sent: ['', []]},
])('a message that is sent before "$name" is stored heeds it', async ({name, sent}) => {
  const {serverUrl, bodiesOf} = await openComposer({
    config: {EnableBurnOnRead: 'true'},
    prepare: (server) => server.addFile('notes.txt', 'text', {id: 'notes'}),
  });
  const file = aFile({id: 'notes', clientId: 'notes', name: 'notes.txt'});
  await act(() => addFilesToDraft(serverUrl, 'channel', '', [file]));
  await type('as agreed');
  const button = await screen.findByLabelText(name);
  let free = () => {};
  const busy = new Promise<void>((resolve) => {
    free = resolve;
  });
  const writing = inDraftOrder(serverUrl, 'channel', '', () => busy);
  fireEvent.press(button);
  await pressEnter();
  free();
  await writing;
  await waitFor(() => expect(bodiesOf('/posts')).toHaveLength(1));
  const {type: sentType, file_ids = []} = bodiesOf('/posts')[0] as RawPost;
  expect([sentType, file_ids]).toEqual(sent);
});

test('choices that were still to be stored when a message went do not count for the next one', async () => {
  const {serverUrl, database, bodiesOf} = await openComposer({config: {EnableBurnOnRead: 'true'}});
  await type('for all');
  await screen.findByLabelText('Burn on read');
  let free = () => {};
  const busy = new Promise<void>((resolve) => {
    free = resolve;
  });
  const writing = inDraftOrder(serverUrl, 'channel', '', () => busy);
  for (let press = 0; press < 3; press++) {
    await act(async () => fireEvent.press(screen.getByLabelText('Burn on read')));
  }
  await pressEnter();
  await type('and this');
  await pressEnter();
  free();
  await writing;
  await waitFor(() => expect(bodiesOf('/posts')).toHaveLength(1));
  await waitFor(async () => expect((await getDraft(database, 'channel'))?.message).toBe('and this'));
  await pressEnter();
  await waitFor(() => expect(bodiesOf('/posts')).toHaveLength(2));
  expect((bodiesOf('/posts') as RawPost[]).map(({type: sent}) => sent)).toEqual([PostTypes.BURN_ON_READ, '']);
});

test('a failed command comes back', async () => {
  const {server} = await openComposer();
  server.answerWith(500, /commands/);
  await type('/away');
  await pressEnter();

  expect(await answer('OK')).toMatchObject({title: 'Error Executing Command'});
  await expectText('/away');
});

test('a running command holds up no message, and what is attached meanwhile or before stays', async () => {
  const {server, serverUrl, database, bodiesOf} = await openComposer();
  const attach = (clientId: string) => act(() => addFilesToDraft(serverUrl, 'channel', '', [aFile({clientId})]));
  const release = server.stall(/commands/);
  await attach('early');
  await type('/away');
  await pressEnter();
  await expectText('');
  await attach('late');
  expect(await getDraft(database, 'channel')).toMatchObject({
    message: '',
    files: [{clientId: 'early'}, {clientId: 'late'}],
  });

  await type('see you');
  await pressEnter();
  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{message: 'see you'}]));
  release();
});

test('a message waits for its file, and an upload that a restart cut off can be tried again', async () => {
  const {server, serverUrl, database, bodiesOf} = await openComposer();
  const draftFile = async () => (await getDraft(database, 'channel'))?.files[0];
  await files.writeText('/picked', 'All of the minutes');
  const file = aFile({id: undefined, clientId: 'new', localPath: '/picked'});
  await act(() => addFilesToDraft(serverUrl, 'channel', '', [file]));
  await waitFor(async () => expect(await draftFile()).toMatchObject({failed: true}));
  // Without its only file, the message would be empty.
  await pressEnter();
  expect(testDevice.alerts.current()).toBeUndefined();

  const release = server.stall('/files');
  act(() => DraftEditPostUploadManager.retry(serverUrl, file, 'channel', ''));
  await waitFor(async () => expect(await draftFile()).toMatchObject({failed: false}));
  await type('The minutes');
  await pressEnter();
  expect(bodiesOf('/posts')).toEqual([]);

  release();
  await waitFor(async () => expect(await draftFile()).toHaveProperty('id'));
  await pressEnter();
  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{file_ids: [expect.any(String)]}]));
});

test('an Enter right after a paste does not send the message without its file', async () => {
  const {database, bodiesOf} = await openComposer();
  await files.writeText('/copied', 'All of the minutes');
  await type('The minutes');
  fireEvent(await field(), 'pasteFiles', {failed: false, files: [{uri: '/copied', fileName: 'minutes.txt'}]});
  await pressEnter();
  await waitFor(async () =>
    expect((await getDraft(database, 'channel'))?.files).toMatchObject([{id: expect.any(String)}]),
  );
  await pressEnter();
  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{file_ids: [expect.any(String)]}]));
});

test('a message waits for a file that does not come from its cloud until that is removed', async () => {
  const {bodiesOf} = await openComposer();
  jest.spyOn(files, 'keepCopy').mockReturnValueOnce(new Promise(() => {}));
  await type('On my way');
  fireEvent(await field(), 'pasteFiles', {failed: false, files: [{uri: 'content://cloud/film', fileName: 'film.mp4'}]});
  await pressEnter();
  fireEvent.press(await screen.findByLabelText('Remove film.mp4'));
  await waitFor(() => expect(screen.queryByLabelText('Remove film.mp4')).toBeNull());
  expect(bodiesOf('/posts')).toEqual([]);
  await pressEnter();
  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{message: 'On my way'}]));
});

test('a file above the limit is refused before it is copied, and no Enter that was meant for it sends the text alone', async () => {
  const {bodiesOf} = await openComposer({config: {MaxFileSize: '1000'}});
  await type('Our film');
  const copying = jest.spyOn(files, 'keepCopy').mockClear();
  fireEvent(await field(), 'pasteFiles', {failed: false, files: [{uri: 'content://cloud/film', fileSize: 1001}]});
  await pressEnter();
  await screen.findByText(/Files must be less than/);
  expect(bodiesOf('/posts')).toEqual([]);
  expect(copying).not.toHaveBeenCalled();
});

test('a text that cannot be scheduled stays, and so does what is written while one is', async () => {
  const {server, serverUrl, storedText} = await openComposer({config: {ScheduledPosts: 'true'}});
  await type('later');
  fireEvent(screen.getByLabelText('Send'), 'longPress');
  await waitFor(() => expect(getCallback(Screens.SCHEDULED_POST_OPTIONS)).toBeDefined());
  const schedule = () => getCallback(Screens.SCHEDULED_POST_OPTIONS)?.({scheduled_at: Date.now() + DAY});
  server.answerWith(403, '/schedule', {times: 1});
  await act(async () => schedule());
  await expectText('later');

  for (const [written, left] of [
    ['later, and more', ', and more'],
    ['l', 'l'],
  ]) {
    await type('later');
    const release = server.stall('/schedule');
    let scheduling: Promise<void> | undefined;
    await act(async () => {
      scheduling = schedule();
    });
    await type(written);
    release();
    await act(async () => scheduling);
    await expectText(left);
  }

  await type('later still');
  await waitFor(async () => expect(await storedText()).toBe('later still'));
  server.loseAnswer('/schedule', {times: 1});
  await act(async () => schedule());
  await expectText('later still');
  await act(() => fetchScheduledPosts(serverUrl, 'team'));
  await expectText('');
});

test('a mention that is picked in a profile follows the text', async () => {
  await openComposer();
  await type('Ask');
  act(() => events.emit(Events.SEND_TO_POST_DRAFT, {location: Screens.CHANNEL, text: '@bob'}));
  await expectText('Ask @bob ');
});

test('persistent notifications go out only after the user has agreed, also to somebody who is not stored', async () => {
  const {serverUrl, bodiesOf, database} = await openComposer({config: {PersistentNotificationMaxRecipients: '5'}});
  const priority = {priority: 'urgent', persistent_notifications: true} as const;
  await act(() => updateDraftPriority(serverUrl, 'channel', '', priority));
  await act(async () => (await getUserById(database, 'bob'))?.destroyPermanently());
  await type('@bob wake up');

  await pressEnter();
  await answer('Cancel');
  await expectText('@bob wake up');
  await pressEnter();
  await answer('Send');

  await waitFor(() => expect(bodiesOf('/posts')).toMatchObject([{message: '@bob wake up', metadata: {priority}}]));
});

test('a text past the limit is warned of once while it is typed, and is not sent, which Enter explains', async () => {
  await openComposer({config: {MaxPostSize: '5'}});
  await type('123456');
  await answer('OK');
  await type('1234567');
  expect(testDevice.alerts.current()).toBeUndefined();

  await pressEnter();
  expect((await answer('OK')).message).toContain('7/5');
  await expectText('1234567');
});

test('the typing line follows its own channel, and outlasts the end of an earlier notice', async () => {
  const {serverUrl} = await openComposer();
  const typing = (username: string, now: number, rootId = '') => ({
    serverUrl,
    channelId: 'channel',
    rootId,
    userId: username,
    username,
    now,
  });
  await act(async () => {
    [typing('Ann', 1), typing('Ben', 2), typing('Cy', 3, 'thread'), typing('Ann', 4)].forEach((start) =>
      events.emit(Events.USER_TYPING, start),
    );
    events.emit(Events.USER_STOP_TYPING, typing('Ann', 1));
  });
  expect(screen.getByText('Ben and Ann are typing...')).toBeTruthy();

  await act(async () => events.emit(Events.USER_STOP_TYPING, {serverUrl, channelId: 'channel', userId: 'Ben', now: 9}));
  expect(screen.getByText('Ann is typing...')).toBeTruthy();
});

test.each([
  {text: '', cursor: 0, result: '@'},
  {text: 'hello', cursor: 5, result: 'hello @'},
  {text: 'hello ', cursor: 6, result: 'hello @'},
  {text: 'abcd', cursor: 2, result: 'ab@cd'},
])('the "@" button makes "$result" of "$text"', async ({text, cursor, result}) => {
  await openComposer();
  await type(text);
  fireEvent(await field(), 'selectionChange', {nativeEvent: {selection: {start: cursor, end: cursor}}});
  fireEvent.press(screen.getByLabelText('Mention someone'));
  await expectText(result);
});

test('Shift+Enter breaks the line at the cursor, and Ctrl+K leaves the text as it is', async () => {
  await openComposer();
  await type('abcd');
  fireEvent(await field(), 'selectionChange', {nativeEvent: {selection: {start: 2, end: 2}}});
  await act(async () => testDevice.keyboard.press('find-channels'));
  await act(async () => testDevice.keyboard.press('shift-enter'));
  await expectText('ab\ncd');
});

test('a news channel shows a notice in place of the composer', async () => {
  const signedIn = await signedInServer({prepare: (server) => server.state.newsChannels.add('town-square')});
  renderInApp(composerOf('town-square'), signedIn);
  await screen.findByText('This channel is read-only.');
  expect(screen.queryByTestId('draft.post.input')).toBeNull();
});
