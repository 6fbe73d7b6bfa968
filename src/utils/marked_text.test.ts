import {changeMarkedText, joinMarkedTexts, retypeMarkedText} from './marked_text';

const TWO = '@Anna Le and @Anna Le';
const first = {name: 'Anna Le', username: 'anna1', start: 0};
const second = {name: 'Anna Le', username: 'anna2', start: 13};

test.each([
  {
    name: 'deleting the first of two namesakes, seen before',
    after: '@Anna Le',
    cursor: 13,
    left: [{...second, start: 0}],
  },
  {
    name: 'deleting the first of two namesakes, seen after',
    after: '@Anna Le',
    cursor: 0,
    left: [{...second, start: 0}],
  },
  {name: 'deleting the second', after: '@Anna Le', cursor: 21, left: [first]},
  {name: 'a letter off the first', after: '@Anna L and @Anna Le', cursor: 8, left: [{...second, start: 12}]},
  {name: 'writing between them', after: '@Anna Le, Bo and @Anna Le', cursor: 8, left: [first, {...second, start: 17}]},
  {
    name: 'writing before and behind',
    after: `so ${TWO}`,
    cursor: 0,
    left: [
      {...first, start: 3},
      {...second, start: 16},
    ],
  },
  ...[0, 1].map((cursor) => ({
    name: `beginning another mention before the first, with the cursor at ${cursor},`,
    after: `@${TWO}`,
    cursor,
    left: [
      {...first, start: 1},
      {...second, start: 14},
    ],
  })),
  {name: 'emptying the field', after: '', cursor: 21, left: []},
])('$name leaves the picks of the names that are left', ({after, cursor, left}) => {
  const marked = {text: TWO, picks: [first, second]};
  expect(changeMarkedText(marked, after, cursor)).toEqual({text: after, picks: left});
  expect(retypeMarkedText(marked, TWO, after, cursor)).toEqual({text: after, picks: left});
});

test.each(['@Anna Le', '@Anna Le\n'])(
  'an unsent text keeps its picks beside those of what was written since, on the next line: %j',
  (text) => {
    const later = {text: '@Anna Le', picks: [{...second, start: 0}]};
    expect(joinMarkedTexts({text, picks: [first]}, later)).toEqual({
      text: '@Anna Le\n@Anna Le',
      picks: [first, {...second, start: 9}],
    });
  },
);

test.each([
  {
    meanwhile: 'a message came back',
    current: 'Unsent\nI wri',
    shown: 'I wri',
    typed: 'I writ',
    result: 'Unsent\nI writ',
  },
  {meanwhile: 'one came back to an empty field', current: 'Unsent', shown: '', typed: 'I', result: 'Unsent\nI'},
  {meanwhile: 'the text was sent', current: '', shown: 'Hello', typed: 'Hello I', result: ' I'},
  {
    meanwhile: 'a part was sent',
    current: ' there',
    shown: 'Hello there',
    typed: 'Hello you there',
    result: ' you there',
  },
  {meanwhile: 'what is corrected was sent', current: '', shown: 'Helo', typed: 'Hello', result: 'l'},
  {
    meanwhile: 'what is replaced came after',
    current: 'Unsent\nHello',
    shown: 'Hello',
    typed: 'Bye',
    result: 'Unsent\nBye',
  },
])('while $meanwhile, "$typed" was typed: "$result"', ({current, shown, typed, result}) => {
  expect(retypeMarkedText({text: current, picks: []}, shown, typed, typed.length).text).toBe(result);
});
