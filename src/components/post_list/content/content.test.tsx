import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {markPostAsDeleted} from '@/actions/local/post';
import {fetchPostById} from '@/actions/remote/post';
import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';
import {hasLastOpeningFailed} from '@/managers/launch/reopening';
import {SettingsStore} from '@/managers/navigation/callbacks';
import {testDevice} from '@/platform/testing';
import type {RawPost} from '@/types/post';
import {isRecord} from '@/utils/type_tests';

import {Content} from '.';

const PICTURE = 'https://example.com/a.png';
const IMAGES = {[PICTURE]: {width: 400, height: 200}};
const BUTTON = {type: 'button', text: 'Go', action_id: 'go', cookie: 'own', query: {page: '2'}};
const MENU = {id: 'pick', name: 'Pick', type: 'select', options: [{text: 'Blue', value: 'blue'}]};
const ATTACHMENT = {
  title: 'Build',
  fields: [{title: 'Took', value: 6}],
  actions: [{id: 'go', name: 'Go', cookie: 'own'}, MENU],
};
const ATTACHED = {props: {attachments: [ATTACHMENT]}, metadata: {embeds: [{type: 'message_attachment'}]}};
const PAGE = {type: 'opengraph', url: 'https://example.com', data: {title: 'A page', images: [{url: PICTURE}]}};
const QUOTED = aPost({id: 'quoted', user_id: 'other', message: 'q'.repeat(151), metadata: {embeds: [PAGE]}});
const QUOTE = {type: 'permalink', data: {post_id: 'quoted', post: QUOTED, channel_display_name: 'Plans'}};

type Situation = {post: Partial<RawPost>; config?: Record<string, string>; isClassic?: boolean};

async function show({post, config, isClassic}: Situation) {
  const app = await signedInServer({posts: [aPost(), QUOTED], config});
  const [stored, quoted] = await Promise.all(['post', 'quoted'].map((id) => getPostById(app.database, id)));
  if (!stored || !quoted) {
    throw new Error('The posts were not stored');
  }
  const view = () => (
    <Content
      post={stored}
      location={Screens.CHANNEL}
      isReplyPost={false}
      layoutWidth={0}
      qxBlocksEnabled={!isClassic}
    />
  );
  const change = async (fields: unknown) => {
    await act(() => stored.update((row) => Object.assign(row, fields)));
    screen.rerender(view());
    await act(() => app.database.table('Post').fetch());
  };
  renderInApp(view(), app);
  await change(post);
  return {...app, quoted, change};
}

test.each<[string, Situation, string | undefined]>([
  ['blocks before a link', {post: {props: {qx_blocks: [BUTTON]}, metadata: {embeds: [PAGE]}}}, 'qx_blocks.button.go'],
  [
    'the link where blocks are off',
    {post: {props: {qx_blocks: [BUTTON]}, metadata: {embeds: [PAGE]}}, isClassic: true},
    'link_preview',
  ],
  ['attachments as blocks', {post: ATTACHED}, 'qx_blocks.button.go'],
  ['classic attachments', {post: ATTACHED, isClassic: true}, 'message_attachment'],
  [
    'no preview that was removed',
    {post: {props: {remove_link_preview: 'true'}, metadata: {embeds: [PAGE]}}},
    undefined,
  ],
  [
    'no preview where they are off',
    {post: {metadata: {embeds: [PAGE]}}, config: {EnableLinkPreviews: 'false'}},
    undefined,
  ],
  [
    'no quote where they are off',
    {post: {metadata: {embeds: [QUOTE]}}, config: {EnablePermalinkPreviews: 'false'}},
    undefined,
  ],
  ['a linked picture', {post: {metadata: {embeds: [{type: 'image', url: PICTURE}], images: IMAGES}}}, 'web_picture'],
  [
    'a tile for a drawing',
    {post: {props: {qx_blocks: [{type: 'image', url: 'https://example.com/a.svg', alt_text: ''}]}}},
    'drawing_tile',
  ],
  [
    'a frame for a forbidden drawing',
    {
      post: {props: {qx_blocks: [{type: 'image', url: 'https://example.com/a.svg', alt_text: ''}]}},
      config: {EnableSVGs: 'false'},
    },
    'broken_image',
  ],
  [
    'no frame for one beside an attachment',
    {
      post: {props: {attachments: [{text: 'Built', thumb_url: 'https://example.com/a.svg'}]}},
      config: {EnableSVGs: 'false'},
    },
    undefined,
  ],
])('shows %s', async (_, situation, testID) => {
  await show(situation);
  const kinds =
    /^(qx_blocks.button.go|link_preview|message_attachment|permalink-preview-container|web_picture|drawing_tile|broken_image)$/;
  await waitFor(() =>
    expect(screen.queryAllByTestId(kinds).map(({props}) => props.testID)).toEqual(testID ? [testID] : []),
  );
});

test('a picture of another host comes through the server where that has a proxy', async () => {
  const {serverUrl} = await show({
    post: {metadata: {embeds: [{type: 'image', url: PICTURE}], images: IMAGES}},
    config: {HasImageProxy: 'true'},
  });
  const {source} = (await screen.findByTestId('web_picture')).props;
  expect(source.uri).toBe(`${serverUrl}/api/v4/image?url=${encodeURIComponent(PICTURE)}`);
  expect(source.headers).toHaveProperty('Authorization');
});

test('a quoted message that is not stored here shows, until the server says that it is gone', async () => {
  const {server, database, quoted} = await show({post: {metadata: {embeds: [QUOTE]}}});
  await screen.findByTestId('permalink-preview-container');
  await act(() => quoted.destroyPermanently());
  await waitFor(() => expect(server.requests).toContain('GET /api/v4/posts/quoted'));
  expect(screen.queryByTestId('permalink-preview-container')).not.toBeNull();

  await waitFor(() => expect(quoted.database.table('Post').where({id: 'quoted'}).fetchCount()).resolves.toBe(1));
  server.as('alice').delete('quoted');
  await act(async () => {
    await (await getPostById(quoted.database, 'quoted'))?.destroyPermanently();
  });
  await waitFor(() => expect(screen.queryByTestId('permalink-preview-container')).toBeNull());
  // Without a network, the next opening could not ask.
  await waitFor(async () => expect((await getPostById(database, 'post'))?.metadata?.embeds).toEqual([]));
});

test.each([{delete_at: 1}, {state: 'DELETED'}])('a quoted message that is sent as %j shows no more', async (mark) => {
  const {change} = await show({post: {metadata: {embeds: [QUOTE]}}});
  await screen.findByTestId('permalink-preview-container');
  await change({metadata: {embeds: [{...QUOTE, data: {...QUOTE.data, post: {...QUOTED, ...mark}}}]}});
  expect(screen.queryByTestId('permalink-preview-container')).toBeNull();
});

test.each<[string, Situation, object]>([
  [
    'a block',
    {post: {props: {qx_blocks: [BUTTON], qx_blocks_actions: 'shared'}}},
    {cookie: 'shared', query: {page: '2'}, integration_format: 'qx_block'},
  ],
  [
    'an attachment',
    {post: {props: {...ATTACHED.props, qx_blocks_actions: 'shared'}}},
    {cookie: 'own', integration_format: 'attachment'},
  ],
  ['a classic attachment', {post: ATTACHED, isClassic: true}, {cookie: 'own', integration_format: 'attachment'}],
])('two presses on the button of %s send one action with its cookie', async (_, situation, body) => {
  const {server} = await show(situation);
  fireEvent.press(screen.getByText('Go'));
  fireEvent.press(screen.getByText('Go'));
  await waitFor(() => expect(screen.queryAllByRole('button', {busy: true}).length).toBe(0));
  expect(server.received.filter(({url}) => url.endsWith('/posts/post/actions/go'))).toMatchObject([{body}]);
});

test.each([
  ['title', {title: 'https://bank.example', title_link: 'https://evil.example'}, true],
  ['title', {title: 'https://bank.example', title_link: 'https://evil.example'}, false],
  ['author', {author_name: 'https://bank.example', author_link: 'https://evil.example'}, true],
  ['author', {author_name: 'https://bank.example', author_link: 'https://evil.example'}, false],
])('a link in the %s of an attachment that leads elsewhere asks first (%#)', async (_, attachment, isClassic) => {
  await show({post: {...ATTACHED, props: {attachments: [attachment]}}, isClassic});
  fireEvent.press(await screen.findByText('https://bank.example'));
  await waitFor(() => expect(testDevice.alerts.current()?.title).toBe('This link leads elsewhere'));
  expect(testDevice.links.opened).toEqual([]);
});

test.each([
  [true, 200, 'Blue'],
  [false, 200, 'Blue'],
  [true, 500, 'Pick'],
  [false, 500, 'Pick'],
])('a menu (classic: %s) sends what was picked, and after an answer with %i shows "%s"', async (...row) => {
  const [isClassic, status, shown] = row;
  const {server} = await show({post: ATTACHED, isClassic});
  server.answerWith(status, '/actions/pick', {body: {}});
  fireEvent.press(screen.getByText('Pick'));
  act(() => SettingsStore.getIntegrationsSelectCallback()?.(MENU.options[0]));
  await waitFor(() => expect(server.received.at(-1)?.body).toMatchObject({selected_option: 'blue'}));
  await screen.findByText(shown);
});

test('a quote shows the beginning of the post and its link, follows an edit, and goes with the post', async () => {
  const {server, serverUrl, quoted, change} = await show({post: {metadata: {embeds: [QUOTE]}}});
  await screen.findByText(`${'q'.repeat(150)}...`);
  await screen.findByText('A page');
  server.as('bob').edit('quoted', 'Never mind');
  // An answer tells of the edit whose event was missed.
  await act(() => fetchPostById(serverUrl, 'quoted'));
  await waitFor(async () => {
    await change({});
    screen.getByText(/^Never mind/);
  });
  await act(() => markPostAsDeleted(serverUrl, quoted, {prepareRecordsOnly: false}));
  expect(screen.queryByText('~Plans')).toBeNull();
});

/** Copies of a value, each with one of its parts replaced. */
function spoilt(value: unknown, junk: unknown): unknown[] {
  if (Array.isArray(value)) {
    return [junk, ...value.flatMap((entry, index) => spoilt(entry, junk).map((part) => value.with(index, part)))];
  }
  const entries = isRecord(value) ? Object.entries(value) : [];
  const whole = Object.fromEntries(entries);
  return [junk, ...entries.flatMap(([key, entry]) => spoilt(entry, junk).map((part) => ({...whole, [key]: part})))];
}

const FULL_ATTACHMENT = {
  ...ATTACHMENT,
  color: 'good',
  text: 'a',
  image_url: PICTURE,
  actions: [
    {...MENU, default_option: 'blue'},
    {id: 'go', name: 'Go', style: 'good'},
  ],
};
const BLOCKS = [
  {
    type: 'container',
    accent_color: 'good',
    content: [
      {...BUTTON, style: 'good'},
      {type: 'image', url: PICTURE, alt_text: '', max_width: 9},
    ],
  },
];
const SMALL_QUOTE = {
  type: 'permalink',
  data: {post_id: 'quoted', post: {message: 'a', create_at: 1, metadata: {embeds: [PAGE]}}},
};

test.each<[string, Situation]>([
  ['blocks', {post: {props: {qx_blocks: BLOCKS}}}],
  ['attachments', {post: {props: {attachments: [FULL_ATTACHMENT]}}}],
  [
    'classic attachments',
    {
      post: {props: {attachments: [FULL_ATTACHMENT]}, metadata: {...ATTACHED.metadata, images: IMAGES}},
      isClassic: true,
    },
  ],
  ['a link preview', {post: {metadata: {embeds: [PAGE], images: IMAGES}}}],
  ['a quote', {post: {metadata: {embeds: [SMALL_QUOTE]}}}],
])(
  'nothing that stands in %s makes the drawing fail',
  async (_, situation) => {
    const {change} = await show(situation);
    for (const fields of [null, -1, 'constructor', [null], {toString: 1}].flatMap((junk) =>
      spoilt(situation.post, junk).slice(1),
    )) {
      await expect(change(fields)).resolves.toBeUndefined();
    }
  },
  60_000,
);

test("another host's picture that freezes the app keeps the next start from drawing it again", async () => {
  const {change} = await show({post: {}});
  expect(hasLastOpeningFailed()).toBe(false);
  await change({metadata: {embeds: [{type: 'image', url: PICTURE}], images: IMAGES}});
  await screen.findByTestId('web_picture');
  expect(hasLastOpeningFailed()).toBe(true);
});
