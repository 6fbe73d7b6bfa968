/*
 * Puts whole command lines through parseCommand and checks the values, the error text or the
 * typing state that come out. Before each test the tree in COMMANDS goes through validateBindings,
 * and getBindings is made to return the result, so the parser finds these commands and no others.
 * One table reads lines as sent, another as typed so far. The last two tests feed suggestions back
 * into the parser and make sure that generated lines come to an end.
 */
import type {AppBinding} from '@/types/app';
import {getIntlShape} from '@/utils/intl';

import * as offer from '../bindings';
import {validateBindings} from '../cleaning';
import {type CommandPlace, parseCommand} from './parse';
import {suggestContinuations} from './suggestions';

const submit = {path: '/run'};
/**
 * The spread comes last, so it can replace the type: urgent starts as text and ends as bool.
 */
const text = (name: string, more = {}) => ({name, label: name, type: 'text', ...more});
const app = (label: string, entry: AppBinding) => ({app_id: 'app', label, ...entry});

/**
 * Except for the plain x, each value holds a character that could end it early or give it another
 * meaning if it were completed without care.
 */
const COLOURS = ['sky blue', 'red, or so', '[x]', '=x', '-x', '"x"', '`x`', 'x\\y', 'x'];

const COMMANDS = [
  app('tasks', {
    bindings: [
      app('create', {
        form: {
          submit,
          fields: [
            text('title'),
            text('place', {position: 1}),
            text('urgent', {type: 'bool'}),
            text('tags', {type: 'dynamic_select', multiselect: true, lookup: submit}),
            text('secret', {readonly: true}),
          ],
        },
      }),
      app('say', {
        form: {submit, fields: [text('to', {position: 1}), text('words', {position: -1}), text('why', {position: -1})]},
      }),
      app('list', {submit}),
      app('paint', {
        form: {
          submit,
          fields: [
            text('colour', {
              type: 'static_select',
              position: 1,
              options: COLOURS.map((value) => ({label: value, value})),
            }),
          ],
        },
      }),
    ],
  }),
];

/**
 * The cast covers for the database and the team, which these tests do not need. The empty rootId
 * selects the commands of a channel, not those of a thread.
 */
const place = {serverUrl: 'server', intl: getIntlShape('en'), channelId: 'channel', rootId: ''} as CommandPlace;

beforeEach(() => {
  const [{bindings = []}] = validateBindings([{location: '/command', bindings: COMMANDS}]);
  jest.spyOn(offer, 'getBindings').mockReturnValue(bindings);
});

// A string is the expected error, an object the expected values. A repeated flag keeps its last
// value, and a flag at the end of the line gives an empty text. A switch takes false as its value
// but not False, so --urgent False switches on and passes False to place.
test.each<[line: string, values: Record<string, unknown> | string]>([
  // The command's words
  ['tasks list', 'Command must start with a `/`.'],
  ['/ tasks', '`/ tasks`: No matching command found in this workspace.'],
  ['/tasks', 'You must select a subcommand.'],
  ['/tasks other', 'You must select a subcommand.'],
  ['/TASKS \t List\n', {}],
  ['/tasks list all', 'Unable to identify argument.'],

  // Flags
  ['/tasks create --title=x', {title: 'x'}],
  ['/tasks create --title = x', {title: 'x'}],
  ['/tasks create -Title x', {title: 'x'}],
  ['/tasks create \u2014title x', {title: 'x'}],
  ['/tasks create --title x\n--title y', {title: 'y'}],
  ['/tasks create --title', {title: ''}],
  ['/tasks create --title==x', 'Multiple `=` signs are not allowed.'],
  ['/tasks create --title = = x', 'Multiple `=` signs are not allowed.'],
  ['/tasks create --what x', 'Command does not accept flag `what`.'],
  ['/tasks create --secret x', 'Command does not accept flag `secret`.'],

  // Switches
  ['/tasks create --urgent', {urgent: 'true'}],
  ['/tasks create --urgent --title x', {urgent: 'true', title: 'x'}],
  ['/tasks create --urgent false', {urgent: 'false'}],
  ['/tasks create --urgent False', {urgent: 'true', place: 'False'}],

  // Values without a flag
  ['/tasks create here --title x', {place: 'here', title: 'x'}],
  ['/tasks create here there', 'Unable to identify argument.'],
  ['/tasks say bob come --to "the" party', {to: 'bob', words: 'come --to "the" party'}],
  ['/tasks say bob --words come it is late', {to: 'bob', words: 'come', why: 'it is late'}],

  // Quotes
  ['/tasks create --title "a  b" here', {title: 'a  b', place: 'here'}],
  ['/tasks create --title "a\\b"', {title: 'ab'}],
  ['/tasks create --title `a\\ "b"`', {title: 'a\\ "b"'}],
  ['/tasks create --title ""', 'Empty values are not allowed.'],
  ['/tasks create --title ``', 'Empty values are not allowed.'],
  ['/tasks create --title "a', 'Matching double quote expected before end of input.'],
  ['/tasks create --title `a', 'Matching tick quote expected before end of input.'],

  // Lists
  ['/tasks create --tags [a, "b c" ,`d`] here', {tags: ['a', 'b c', 'd'], place: 'here'}],
  ['/tasks create --tags a', {tags: 'a'}],
  ['/tasks create --tags [ ]', {tags: []}],
  ['/tasks create --tags [a', {tags: ['a']}],
  ['/tasks create --tags [a ', 'Expected list closing token.'],
  ['/tasks create --tags [a,', 'Expected list closing token.'],
  ['/tasks create --tags [,a]', 'Unexpected comma.'],
  ['/tasks create --tags [a,]', 'Empty values are not allowed.'],
  ['/tasks create --tags [a b]', 'Unexpected character.'],
  ['/tasks create --title [a]', 'Unexpected list opening.'],
])('%s', async (line, expected) => {
  const {error, values} = await parseCommand(place, line);
  // On success the error is an empty string, so the values are compared; on failure the error
  // wins, whatever was read before it.
  expect(error || Object.fromEntries(values)).toEqual(expected);
});

test.each([
  ['/tasks cr', 'Command', 'cr'],
  ['/tasks create', 'Command', 'create'],
  ['/tasks create ', 'StartParameter', ''],
  ['/tasks create --ti', 'Flag', 'ti'],
  ['/tasks create --title ', 'FlagValueSeparator', ''],
  ['/tasks create --title "a b', 'QuotedValue', 'a b'],
  ['/tasks create --urgent tr', 'EndValue', 'tr'],
  ['/tasks create --tags [a,', 'MultiselectStartValue', ''],
  ['/tasks create --tags [a ', 'MultiselectValueSeparator', ''],
  ['/tasks say bob come h', 'Rest', 'come h'],
])('while typing, "%s" ends as %s', async (line, state, incomplete) => {
  const parse = await parseCommand(place, line, {isTyping: true});
  expect([parse.state, parse.incomplete]).toEqual([state, incomplete]);
  // suggestContinuations cuts the line at incompleteStart and appends its completion, so the cut
  // must fall right before the unfinished text. It falls before an opening quote, which is
  // stripped here. After "[a " the rest is one space, though incomplete is empty.
  expect(line.slice(parse.incompleteStart).replace(/^"/, '')).toBe(line.endsWith('[a ') ? ' ' : incomplete);
});

// Nothing of the value itself is typed, so each option is offered, in the order of COLOURS. The
// slash is put back because a completion comes without it.
test.each(['', '--colour ', '--colour=', '"', '`'])('after "%s", a suggested value is read as it is', async (typed) => {
  const suggestions = await suggestContinuations(place, `/tasks paint ${typed}`);
  const parses = await Promise.all(suggestions.map(({Complete}) => parseCommand(place, `/${Complete} `)));
  expect(parses.map(({values}) => values.get('colour'))).toEqual(COLOURS);
});

test('every line comes to an end, however odd or long', async () => {
  const pieces = ['--title', '--urgent', '--tags', '-', '\u2014', '=', '"', '`', '[', ']', ',', ' ', '\t', '\\', 'a'];
  let seed = 7;
  // The fixed seed gives the same 500 lines on each run, so a failure can be repeated. The first
  // draw is 7 * 16807 = 117649, and 117649 % 12 = 1, so the first line gets one piece.
  const random = () => (seed = (seed * 16_807) % 2_147_483_647);
  for (let count = 0; count < 500; count++) {
    const rest = Array.from({length: random() % 12}, () => pieces[random() % pieces.length]).join('');
    // There is nothing to expect: a line that never ended would keep the test from finishing. Even
    // counts read the line as typed, odd ones as sent.
    await parseCommand(place, `/tasks create ${rest}`, {isTyping: count % 2 === 0});
  }
  // 8000 entries with a comma and a last one without make 8001. The parser keeps repeated entries;
  // expand in values.ts refuses them later.
  const long = await parseCommand(place, `/tasks create --tags [${'a,'.repeat(8000)}a]`);
  expect(long.values.get('tags')).toHaveLength(8001);
});
