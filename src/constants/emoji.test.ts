import {reEmoji, reEmoticon} from './emoji';

test.each([
  {text: ':smile:', name: 'smile'},
  {text: ':+1: agreed', name: '+1'},
  {text: ':smile:s', name: undefined},
  {text: 'a :smile:', name: undefined},
])('the emoji at the start of "$text" is $name', ({text, name}) => {
  expect(reEmoji.exec(text)?.[1]).toBe(name);
});

test.each([
  {text: ':)?', group: 1},
  {text: ':-D', group: 6},
  {text: ':’(', group: 11},
  {text: '&lt;3 you', group: 17},
  {text: ':`(', group: 19},
  {text: ':)a', group: undefined},
])('the emoticon "$text" is reported in group $group', ({text, group}) => {
  expect(reEmoticon.exec(text)?.findLastIndex(Boolean)).toBe(group);
});
