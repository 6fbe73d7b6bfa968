import {aGroup, aPost, aUser} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer, type Situation} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';
import type {ReactElement} from 'react';
import {Dimensions, StyleSheet, Text, View} from 'react-native';

import {leaveChannel} from '@/actions/remote/channel_join';
import {createScheduledPost} from '@/actions/remote/scheduled_post_create';
import {DAY} from '@/constants/durations';
import {Navigation} from '@/constants/navigation';
import {getCurrentChannelId} from '@/database/queries/system';
import {getCallback} from '@/managers/navigation/callbacks';
import {BottomSheetStore} from '@/managers/navigation/sheet';
import {NavigationStore} from '@/managers/navigation/store';
import {events} from '@/platform/events';
import {testDevice} from '@/platform/testing';
import {delay} from '@/utils/promises';
import {isolated} from '@/utils/text_direction';

import {ButtonMarkdownText} from '../button/button_markdown_text';
import {FormattedMarkdownText} from './formatted_markdown_text';
import {Markdown} from './index';
import {parseQxactionHref} from './inline/action_link';
import {isChannelMentions} from './inline/channel_mention';
import type {MarkdownProps} from './props';
import {RemoveMarkdown} from './remove_markdown';

const TOO_LONG = /This message is too long/;

/** The server's users include john, called John Smith, and its groups include "developers". */
async function draw(view: ReactElement, situation?: Situation) {
  const signedIn = await signedInServer(situation);
  const john = aUser({id: 'john', username: 'john', first_name: 'John', last_name: 'Smith'});
  await signedIn.operator.handleUsers({users: [john], prepareRecordsOnly: false});
  await signedIn.operator.handleGroups({groups: [aGroup({name: 'developers'})], prepareRecordsOnly: false});
  renderInApp(<View testID='drawn'>{view}</View>, signedIn);
  await act(() => delay(20));
  return signedIn;
}

const drawn = () => screen.getByTestId('drawn');

test.each<[string, MarkdownProps, string | RegExp, Situation['config']?]>([
  [
    '@John. @john.. @Developers, @nobody',
    {},
    `${isolated('@John Smith')}. @john.. ${isolated('@developers')}, @nobody`,
  ],
  ['@john', {disableAtMentions: true}, '@john'],
  ['@john.here', {}, `${isolated('@here')}john.`],
  ['@john.here', {disableAtChannelMentionHighlight: true}, '@john.here'],
  [
    '~far- ~constructor',
    {channelMentions: {far: {display_name: 'Far away'}}},
    `${isolated('~Far away')}- ~constructor`,
  ],
  ['[label](https://a.example)', {disableLinks: true}, 'https://a.example'],
  ['[label](https://a.example) ~town-square', {isUnsafeLinksPost: true}, 'https://a.example ~town-square'],
  [
    '[WWW.a.example](http://a.example) [See: it](/a)',
    {},
    'www.a.example See: it',
    {ExperimentalNormalizeMarkdownLinks: 'true'},
  ],
  ['a\n> b\n\n```\nc\n```\n|d|\n|-|', {disableBlockQuote: true, disableCodeBlock: true, disableTables: true}, 'a'],
  ['7. a\n8. b\n   - c\n     - d', {}, '7.a8.b◦c•d'],
  ['```js\na\nb\nc\nd\ne\n```', {}, /a b c d\+1 more lineJavaScript$/],
  ['$x^2$ <b>a</b> ![b](/b.png) ![](/c.png)', {}, '$x^2$ <b>a</b> b /c.png', {EnableInlineLatex: 'false'}],
  ['- a', {isEdited: true}, /^•a.*Edited$/],
  ['a *b* c *d*', {}, /^a bThis message is too long/, {MaxMarkdownNodes: '4'}],
])('%p with %j reads %p', async (...[value, props, text, config]) => {
  await draw(<Markdown value={value} {...props} />, {config});
  await waitFor(() => expect(drawn()).toHaveTextContent(text));
});

test.each([
  '@a ',
  '~a ',
  '$a$ ',
  ':a: ',
  '- a\n',
  '```\na\n```\n',
  '|a|\n|-|\n\n',
  '[a](b)',
  '> ',
  '*a* \u202e',
  'א a ',
  '\u0301',
])('cuts off 16,000 characters of %p', async (piece) => {
  await draw(<Markdown value={piece.repeat(16_000 / piece.length)} />, {config: {EnableInlineLatex: 'true'}});
  expect(screen.getByText(TOO_LONG)).toBeOnTheScreen();
  screen.unmount();
});

test('draws a long report whole', async () => {
  const section = `## Topic\n\n${'Some words of a sentence. '.repeat(8)}\n\n- **One** for @john\n- A [link](/a) and \`code\`\n\n`;
  const sections = Math.floor(16_000 / section.length);
  await draw(<Markdown value={section.repeat(sections)} />);
  expect(screen.getAllByText('Topic')).toHaveLength(sections);
  expect(screen.queryByText(TOO_LONG)).toBeNull();
});

test('a table shows its first four rows and columns, and leaves all of them for its own screen', async () => {
  const row = (name: string) => `|${[1, 2, 3, 4, 5, 6, 7, 8, 9].map((column) => name + column).join('|')}|\n`;
  const body = 'bcdefghij'.split('').map(row).join('');
  jest.spyOn(Dimensions, 'get').mockReturnValue({width: 390, height: 844, scale: 1, fontScale: 1});
  const signedIn = await draw(<Markdown value={`${row('a')}${'|-'.repeat(9)}|\n${body}`} />);
  expect(drawn()).toHaveTextContent(/^a1a2a3a4b1b2b3b4c1c2c3c4d1d2d3d4\W*$/);

  fireEvent.press(screen.getByLabelText('Show all'));
  renderInApp(<>{getCallback('table')?.()}</>, signedIn);
  expect(screen.getByText('j9')).toBeOnTheScreen();
});

test('fetches a mentioned user whose name ends a sentence', async () => {
  const signedIn = await signedInServer();
  signedIn.server.addUser({username: 'carol', first_name: 'Carol', last_name: 'Ng'});
  renderInApp(<Markdown value='Ask @carol.' />, signedIn);
  expect(await screen.findByText(`Ask ${isolated('@Carol Ng')}.`)).toBeOnTheScreen();
});

test('highlights a keyword that begins with "@", though nobody has that name', async () => {
  await draw(<Markdown value='@john or @johnny.' mentionKeys={[{key: '@johnny'}]} />);
  const backgrounds = ['@John Smith', '@johnny'].map(
    (text) => StyleSheet.flatten(screen.getByText(isolated(text)).props.style).backgroundColor,
  );
  expect(backgrounds).toEqual([undefined, expect.any(String)]);
});

test('joins a linked channel by its name without the marks after it, and opens it', async () => {
  const {database} = await draw(<Markdown value='~plans-' channelMentions={{plans: {display_name: 'Plans'}}} />, {
    prepare: (server) => server.addChannel({id: 'plans', name: 'plans', members: ['bob']}),
  });
  fireEvent.press(screen.getByText(isolated('~Plans')));
  await waitFor(async () => expect(await getCurrentChannelId(database)).toBe('plans'));
});

test('joins a linked channel again whose name stays stored after the user has left it', async () => {
  const {serverUrl, database} = await draw(<Markdown value='~channel' />);
  await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY});
  await leaveChannel(serverUrl, 'channel');
  fireEvent.press(screen.getByText(isolated('~Channel')));
  await waitFor(async () => expect(await getCurrentChannelId(database)).toBe('channel'));
});

test('names and tags in a message of another team are looked for in that team', async () => {
  const names = {name: 'lunch', display_name: 'Lunch', members: ['alice']};
  const {database} = await draw(<Markdown value='~lunch #soup' channelId='there' />, {
    prepare(server) {
      server.addTeam({id: 'second', members: ['alice']});
      server.addChannel({...names, id: 'here'});
      server.addChannel({...names, id: 'there', team_id: 'second'});
    },
  });
  const opened = jest.fn();
  const subscription = events.on(Navigation.NAVIGATE_TO_TAB, opened);
  fireEvent.press(screen.getByText('#soup'));
  await waitFor(() => expect(opened).toHaveBeenCalled());
  subscription.remove();
  expect(opened).toHaveBeenCalledWith({screen: 'search', params: {searchTerm: '#soup', teamId: 'second'}});

  fireEvent.press(screen.getByText(isolated('~Lunch')));
  await waitFor(async () => expect(await getCurrentChannelId(database)).toBe('there'));
});

test.each([
  ['Far away', true],
  ['🏔'.repeat(64), true],
  ['a'.repeat(600), false],
  [undefined, false],
])('a post may call a linked channel %p: %p', (display_name, isTrusted) => {
  expect(isChannelMentions({far: {display_name}})).toBe(isTrusted);
});

test('opens a link, but none that would run code', async () => {
  await draw(<Markdown value='[good](https://a.example) [bad](%6Aavascript:alert(1))' />);
  fireEvent.press(screen.getByText('bad'));
  fireEvent.press(screen.getByText('good'));
  await waitFor(() => expect(testDevice.links.opened).toEqual(['https://a.example']));
  expect(testDevice.alerts.current()?.message).toBe('Unable to open the link.');
});

test.each([
  {protection: 'false', copied: ['ann@a.example']},
  {protection: 'true', copied: []},
])('a long press on an address copies $copied under protection $protection', async ({protection, copied}) => {
  await draw(<Markdown value='[Ann](mailto:ann@a.example)' />);
  testDevice.gates.setManagedConfig({copyAndPasteProtection: protection});
  BottomSheetStore.remove();
  fireEvent(screen.getByText('Ann'), 'longPress');

  renderInApp(<>{BottomSheetStore.get()?.renderContent()}</>);
  screen.queryAllByText('Copy Email Address').forEach((row) => fireEvent.press(row));
  await waitFor(() => expect(testDevice.clipboard.copied()).toEqual(copied));
  expect(screen.queryAllByText('Cancel')).toHaveLength(copied.length);
});

test.each([
  {allowInlineActions: true, requests: ['POST /api/v4/posts/post/actions/approve'], text: /Action failed to execute/},
  {allowInlineActions: false, requests: [], text: /^Yes$/},
])('an action link pressed twice sends $requests', async ({allowInlineActions, requests, text}) => {
  const view = <Markdown value='[Yes](qxaction://approve)' postId='post' allowInlineActions={allowInlineActions} />;
  const {server} = await draw(view, {posts: [aPost({id: 'post'})]});
  server.answerWith(400);
  fireEvent.press(screen.getByText('Yes'));
  fireEvent.press(screen.getByText(/Yes|Executing/));
  await waitFor(() => expect(drawn()).toHaveTextContent(text));
  expect(server.requests).toEqual(requests);
});

test.each([
  ['qxaction://Approve/x?choice=yes#y', {actionId: 'Approve', query: {choice: 'yes'}}],
  ['qxaction://ap-prove', undefined],
  ['qxaction://', undefined],
  [`qxaction://a?${'&'.repeat(2048)}`, {actionId: 'a', query: {}}],
  [`qxaction://a?${'&'.repeat(2049)}`, undefined],
])('an action link is read only with a plain id and a query within the limit (%#)', (href, action) => {
  expect(parseQxactionHref(href)).toEqual(action);
});

test.each([
  [
    <Text key='banner'>
      <RemoveMarkdown value={'**a** [b](/b) @john. #tag :smile: ~town-square\n\n> c\n\n- d'} />
    </Text>,
    `a b ${isolated('@John Smith')} #tag :smile: ~town-square`,
  ],
  [
    <Text key='lines'>
      <RemoveMarkdown value={'a\nb  \nc\n\nd'} />
    </Text>,
    'a b c d',
  ],
  [<RemoveMarkdown key='thread' value={'a\nb\n\nc'} enableSoftBreak separateHeading numberOfLines={2} />, 'a b'],
  [<RemoveMarkdown key='signs' value='![a](/b.png) $c^2$ <d>' separateHeading />, 'a c^2 <d>'],
  [<RemoveMarkdown key='list' value={'- a **b**\n  - c\n\n> d\n```\ne\nf\n```'} separateHeading />, 'a b c d e f'],
  [<ButtonMarkdownText key='button' value={'**a**\n[b](/b) @john\n# c'} baseStyle={{}} />, 'a b @john # c'],
  [<ButtonMarkdownText key='number' value='1. **Yes**' baseStyle={{}} />, '1. Yes'],
  [
    <FormattedMarkdownText
      key='notice'
      id='last_users_message.first'
      defaultMessage='{firstUser} and '
      values={{firstUser: '@john'}}
    />,
    `${isolated('@John Smith')} and`,
  ],
])('plainer form %# leaves out what it has no room for', async (view, text) => {
  await draw(view);
  await waitFor(() => expect(drawn()).toHaveTextContent(text));
});

test.each([true, false])(
  'a button in a message leads its reader elsewhere, unless they have gone on: %s',
  async (stays) => {
    const {server} = await draw(<Markdown value='[Plan](qxaction://plan)' postId='post' allowInlineActions />, {
      posts: [aPost({id: 'post'})],
    });
    server.answerWith(200, '/actions/plan', {body: {goto_location: 'https://site.example/'}});
    fireEvent.press(screen.getByText(/Plan/));
    if (!stays) {
      NavigationStore.updateFromNavigationState({routes: [{name: '(home)'}, {name: 'thread'}]});
    }
    await waitFor(() => expect(screen.queryByText(/Executing/)).toBeNull());
    await act(() => delay(50));
    expect(testDevice.links.opened).toEqual(stays ? ['https://site.example/'] : []);
  },
);
