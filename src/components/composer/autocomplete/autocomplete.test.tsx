import type {ChatServer} from '@chat_server/server';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';
import {type ComponentProps, useState} from 'react';
import {TextInput} from 'react-native';

import {fetchChannelBindings} from '@/actions/slots';
import {SnackBarStore} from '@/managers/snack_bar';
import * as appCommands from '@/plugins/apps/commands';
import {delay} from '@/utils/promises';

import {Autocomplete} from './autocomplete';

type Options = Partial<ComponentProps<typeof Autocomplete>>;

/** A "|" in a typed text stands for the cursor. */
function Field(options: Options) {
  const [typed, setTyped] = useState('');
  const text = {value: typed.replace('|', ''), cursorPosition: typed.split('|')[0].length, updateValue: setTyped};
  return (
    <>
      <TextInput value={typed} onChangeText={setTyped} testID='field' />
      <Autocomplete {...text} position={0} availableSpace={400} channelId='channel' {...options} />
    </>
  );
}

function prepare(server: ChatServer) {
  server.addUser({id: 'anna', username: 'anna.le', first_name: 'Anna', last_name: 'Le'});
  server.addUser({id: 'dollar', username: 'dollar', first_name: 'Cash', last_name: '$&'});
  server.addGroup({name: 'engineers', display_name: 'Engineers'});
  server.addChannel({name: 'books', display_name: 'Book Club', members: ['bob']});
  server.addConversation('alice', 'anna.le').display_name = 'Anna Le';
  server.addEmoji('partyparrot');
  server.state.config.FeatureFlagAppsEnabled = 'true';
}

async function openField(options: Options = {}) {
  const posts = [aPost({id: 'latest'})];
  const signedIn = await signedInServer({prepare, posts, currentChannelId: 'channel'});
  const onMentionPicked = jest.fn();
  renderInApp(<Field onMentionPicked={onMentionPicked} {...options} />, signedIn);
  return {...signedIn, onMentionPicked};
}

const type = (text: string) => fireEvent.changeText(screen.getByTestId('field'), text);
const row = (name: string | RegExp) => screen.findByText(name);
const fieldText = () => screen.getByTestId('field').props.value;
const pause = () => act(() => delay(400));
const SEARCH = {isSearch: true, channelId: undefined};

afterEach(() => jest.restoreAllMocks());

test.each<[string, string | RegExp, string, Options?]>([
  ['hi @an| there', /^Anna\sLe/, 'hi @Anna Le  there'],
  ['@cash', /^Cash/, '@Cash $& '],
  ['@cash| (@Anna Le)', /^Cash/, '@Cash $&  (@Anna Le)', {picks: [{name: 'Anna Le', username: 'anna.le', start: 7}]}],
  ['@an', /^Anna\sLe/, '@anna.le ', {onMentionPicked: undefined}],
  ['@eng', /^Engineers/, '@engineers '],
  ['@h', /^@here/, '@here '],
  ['see ~boo', /^Book\sClub/, 'see ~books '],
  [':smile|!', ':smile:', '😄 !'],
  [':partyparr', ':partyparrot:', ':partyparrot: '],
  ['+:smile', ':smile:', '+😄 '],
  ['/ec', 'echo [message]', '/echo '],
  ['x from:an', /^Anna\sLe/, 'x from: anna.le ', SEARCH],
  ['in:anna', /^Anna\sLe/, 'in: @anna.le ', SEARCH],
])('%j offers %s, which gives %j', async (typed, name, result, options = {}) => {
  await openField(options);
  type(typed);
  fireEvent.press(await row(name));
  expect(fieldText()).toBe(result);
  await pause();
  expect(screen.queryByTestId('autocomplete')).toBeNull();
});

test('a chosen name is handed on, and its list comes back only when the user deletes into it', async () => {
  const {onMentionPicked, server} = await openField();
  type('hi @an');
  await row('Not in Channel');
  fireEvent.press(await row(/^Anna\sLe/));
  expect(onMentionPicked).toHaveBeenCalledWith({name: 'Anna Le', username: 'anna.le', start: 3});

  server.reset();
  type('hi @Anna Le how');
  await pause();
  expect(server.requests).toEqual([]);
  type('hi @Anna L');
  await row(/^Anna\sLe/);
  type('@eng');
  fireEvent.press(await row(/^Engineers/));
  expect(onMentionPicked).toHaveBeenLastCalledWith({name: 'engineers', username: 'engineers', start: 0});
});

test.each<Options>([
  {value: 'hi @Anna Le ', cursorPosition: 12},
  {value: 'hi @Anna Le', cursorPosition: 11, picks: [{name: 'Anna Le', username: 'anna.le', start: 3}]},
  {value: 'hi @bob', cursorPosition: 7, picks: [{name: 'bob', username: 'bob', start: 3}]},
])('a finished mention gets no list when its field takes the focus: %j', async (field) => {
  await openField(field);
  await pause();
  await pause();
  expect(screen.queryByTestId('autocomplete')).toBeNull();
});

test('those who no longer fit go at once, and a term that found nobody ends the asking', async () => {
  const {server} = await openField();
  type('@an');
  await row(/^Anna\sLe/);
  type('@anx');
  expect(screen.queryByTestId('autocomplete')).toBeNull();

  await pause();
  server.reset();
  type('@anxious');
  await pause();
  expect(server.requests).toEqual([]);
});

test('without the server, stored people and channels are offered', async () => {
  const {server} = await openField();
  server.answerWith(403);
  type('@an');
  await row('Members');
  await row(/^Anna\sLe/);
  type('~town');
  await row(/^Town\sSquare/);
});

test('"+:name" reacts to the latest message, and tells of a refusal', async () => {
  const {server} = await openField({shouldDirectlyReact: true});
  server.answerWith(403, 'POST /api/v4/reactions');
  type('+:smile');
  fireEvent.press(await row(':smile:'));
  expect(fieldText()).toBe('');
  await waitFor(() => expect(server.requests).toContain('POST /api/v4/reactions'));
  await waitFor(() => expect(SnackBarStore.get()).toMatchObject({error: {status_code: 403}}));
});

test.each([
  ['/ta', /^task/, '/task '],
  ['/task cr', /^create/, '/task create '],
])("%j finds an app's command also when the app tells of it only after the typing", async (typed, name, result) => {
  const {serverUrl} = await openField();
  type(typed);
  await pause();
  await act(() => fetchChannelBindings(serverUrl, 'channel'));
  fireEvent.press(await row(name));
  expect(fieldText()).toBe(result);
});

test("an app's command has the box to itself", async () => {
  const entry = {Complete: 'todo give @bob', Suggestion: 'for bob', Hint: '', Description: '', IconData: ''};
  jest.spyOn(appCommands, 'useAppCommandParser').mockReturnValue({
    getSuggestionsBase: () => [],
    isAppCommand: (text) => text.startsWith('/todo '),
    getSuggestions: async () => [entry, {...entry, type: 'user'}],
  });
  await openField();
  type('/todo give @');
  await pause();
  expect(screen.queryByText('Users')).toBeNull();
  fireEvent.press(await row('for bob'));
  expect(fieldText()).toBe('/todo give @bob ');
});
