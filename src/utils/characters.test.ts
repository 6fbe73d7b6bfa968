import {deleteLastGrapheme} from './characters';

test.each([
  {text: 'ab👍🏽', at: 6, rest: 'ab', after: 2},
  {text: '👨‍👩‍👧!', at: 8, rest: '!', after: 0},
  {text: 'hello', at: 3, rest: 'helo', after: 2},
  {text: 'abc', at: 10, rest: 'ab', after: 2},
  {text: 'abc', at: 0, rest: 'abc', after: 0},
])('a backspace in $text at $at leaves $rest', ({text, at, rest, after}) => {
  expect(deleteLastGrapheme(text, at)).toEqual({text: rest, cursorPosition: after});
});
