import {getIntlShape} from '@/utils/intl';

import {getPostInteractiveIntegrationFormat, translatePostProps} from './post_props';

const translate = (props: Record<string, unknown>) => translatePostProps(props, getIntlShape());
const text = (value: string, fields = {}) => ({type: 'text', text: value, ...fields});
const inContainer = (...content: unknown[]) => ({type: 'container', content});
const inColumn = (...items: unknown[]) => ({type: 'column', items});
const inColumns = (...columns: unknown[]) => ({type: 'column_set', columns});

const DIVIDER = {type: 'divider'};
const BUTTON = {type: 'button', text: 'Go', action_id: 'go'};
const SELECT = {type: 'static_select', action_id: 'pick', placeholder: 'Pick'};
const IMAGE = {type: 'image', url: 'https://example.com/a.png', alt_text: ''};

function nested(levels: number, wrap: (inner: unknown) => unknown): unknown {
  return Array.from({length: levels}).reduce(wrap, text('deep'));
}

test('the first format that holds anything decides, even when none of it is valid', () => {
  const props = {qx_blocks: [], blocks: [{type: 'unknown'}], attachments: [{text: 'hello'}]};
  expect([getPostInteractiveIntegrationFormat(props), translate(props)]).toEqual(['block', []]);
  expect(translate({blocks: 'none'})).toBeUndefined();
});

test.each([
  ['a null flag', text('a', {is_subtle: null}), undefined],
  ['an unknown size', text('a', {size: 'large'}), undefined],
  ['false flags and foreign keys', text('a', {is_subtle: false, onPress: 1}), text('a')],
  ['an unknown style', {...BUTTON, style: 'blue'}, BUTTON],
  ['a style that is no text', {...BUTTON, style: 5}, undefined],
  ['a hex style', {...BUTTON, style: '#339970'}, {...BUTTON, style: '#339970'}],
  ['a blank action', {...BUTTON, action_id: '   '}, undefined],
  ['a query with a number', {...BUTTON, query: {page: 1}}, undefined],
  ['no options', {...SELECT, options: []}, {...SELECT, options: []}],
  ['half an option', {...SELECT, options: [{text: 'a', value: 'a'}, {text: 'b'}]}, undefined],
  ['an empty alternative text', IMAGE, IMAGE],
  ['no alternative text', {type: 'image', url: IMAGE.url}, undefined],
  ['one bad column', inColumns(inColumn(DIVIDER), DIVIDER), undefined],
  ['one bad child', inContainer(null, DIVIDER, {type: 'constructor'}), inContainer(DIVIDER)],
  ['an empty header', {type: 'collapsible', header: [7], content: [DIVIDER]}, undefined],
])('of a native block with %s, only what is valid is kept', (_, block, expected) => {
  expect(translate({qx_blocks: [block]})).toEqual(expected ? [expected] : []);
});

test.each([
  ['blocks', Array(101).fill(DIVIDER), Array(100).fill(DIVIDER)],
  ['characters', [text('a'.repeat(20_000)), text('b'), BUTTON, IMAGE], [text('a'.repeat(16_000)), IMAGE]],
  ['whole characters', [text(`${'a'.repeat(15_999)}😀`)], [text('a'.repeat(15_999))]],
  [
    'levels',
    [nested(31, (inner) => inContainer(inner)), nested(32, (inner) => inContainer(inner))],
    [nested(31, (inner) => inContainer(inner))],
  ],
])('a post is cut to so many %s, and says so', (_, blocks, expected) => {
  const notice = expect.objectContaining({text: expect.stringContaining('too long')});
  expect(translate({qx_blocks: blocks})).toEqual([...expected, notice]);
});

test.each([
  {qx_blocks: [nested(100_000, (inner) => inContainer(inner))]},
  {qx_blocks: [nested(100_000, (inner) => inColumns(inner))]},
  {cards: [{type: 'AdaptiveCard', body: [nested(100_000, (inner) => ({type: 'Container', items: [inner]}))]}]},
])('hostile nesting %# gives the error box', (props) => {
  const content = [text('**This interactive message could not be displayed.**')];
  expect(translate(props)).toMatchObject([{accent_color: 'danger', content}]);
});

const short = (value: unknown) => ({value, short: true});

test.each([
  ['only a pretext', {pretext: 'Look'}, [text('Look')]],
  ['only a colour', {color: 'good'}, []],
  [
    'only a thumbnail',
    {thumb_url: IMAGE.url},
    [inContainer(inColumns(inColumn(text('\u200b')), inColumn({size: 'small'})))],
  ],
  [
    'a safe and an unsafe link',
    {author_name: 'Eve', author_link: 'java%73cript:run()', title: 'Plan', title_link: 'https://example.com'},
    [inContainer(text('Eve'), text('**[Plan](<https://example.com>)**'))],
  ],
  [
    'short and long fields',
    {fields: [short(0), short(null), short(false), {title: 'Long', value: ['a']}, short('last')]},
    [
      inContainer(
        inContainer(
          inColumns(inColumn(text('0')), inColumn(text('false'))),
          inContainer(text('**Long:**'), text('["a"]')),
          inContainer(text('last')),
        ),
      ),
    ],
  ],
  [
    'usable and unusable actions',
    {
      actions: [
        {id: 'who', type: 'select', data_source: 'users'},
        {id: 'empty', type: 'select', options: [{}]},
        {id: 'go', name: 'Go', style: 'buttonBg', cookie: 'c'},
        {name: 'No id'},
      ],
    },
    [inContainer(inContainer({action_id: 'who', options: undefined}, {...BUTTON, style: undefined, cookie: 'c'}))],
  ],
])('an attachment with %s is turned into the blocks that show it', (_, attachment, expected) => {
  expect(translate({attachments: [attachment]})).toMatchObject(expected);
});

test('Block Kit puts fields in pairs beside the accessory, and skips what is incomplete', () => {
  const accessory = {...BUTTON, text: {text: 'Go'}};
  const option = {text: {text: 'A'}, value: 'a'};
  const blocks = [
    {type: 'header', text: {text: 'Title'}},
    {type: 'section', fields: [{text: 'a'}, 'skipped', {text: 'b'}, {text: 'c'}], accessory},
    {type: 'section', accessory},
    {type: 'image', image_url: IMAGE.url},
    {type: 'actions', elements: [{...SELECT, placeholder: {text: 'Pick'}, options: [option, {}]}]},
  ];
  expect(translate({blocks})).toMatchObject([
    text('# Title'),
    inContainer(inColumns(inColumn(inColumns(inColumn(text('a')), inColumn(text('b'))), text('c')), inColumn(BUTTON))),
    inContainer({...SELECT, options: [{text: 'A', value: 'a'}]}),
  ]);
});

test('a card keeps its pixel sizes, its filled columns and its submit actions', () => {
  const widths = ['120px', '12.5', '-5', 0, '0px'];
  const body = [
    ...widths.map((width) => ({type: 'Image', url: IMAGE.url, width})),
    {type: 'ColumnSet', columns: [{}, {items: [{type: 'TextBlock', text: 'a', size: 'Small'}]}]},
  ];
  const actions = [
    {type: 'Action.OpenUrl', id: 'open', title: 'Open'},
    {type: 'Action.Submit', id: 'go', title: 'Go', style: 'destructive'},
  ];
  expect(
    translate({
      cards: [
        {type: 'adaptivecard', body},
        {type: 'AdaptiveCard', body, actions},
      ],
    }),
  ).toMatchObject([
    ...[120, 13, undefined, undefined, 0].map((max_width) => ({max_width})),
    inColumns(inColumn(text('a', {size: 'small'}))),
    inContainer({...BUTTON, style: 'danger'}),
  ]);
});
