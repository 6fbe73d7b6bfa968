import {getMatchTermForAtMention, getMatchTermForChannelMention, getMatchTermForEmoji} from './terms';

const readers = {
  mention: (text: string) => getMatchTermForAtMention(text, false),
  sender: (text: string) => getMatchTermForAtMention(text, true),
  channel: (text: string) => getMatchTermForChannelMention(text, false, false),
  delayedChannel: (text: string) => getMatchTermForChannelMention(text, false, true),
  searchedChannel: (text: string) => getMatchTermForChannelMention(text, true, false),
  emoji: getMatchTermForEmoji,
};

test.each<[keyof typeof readers, string, string | undefined]>([
  ['mention', 'hello @', ''],
  ['mention', '@ann @John Smi', 'john smi'],
  ['mention', 'from: @jo', 'jo'],
  ['mention', 'mail@example', undefined],
  ['mention', '@ann\n', undefined],
  ['mention', 'see https://a.example/@ann', undefined],
  ['mention', 'see https://a.example/b @ann', 'ann'],
  ['sender', 'in:town from: @Ann', 'ann'],
  ['sender', '@ann', undefined],
  ['channel', 'hi ~Town sq', 'town sq'],
  ['channel', 'a ~~strike', undefined],
  ['channel', '~a~b', undefined],
  ['channel', 'www.a.example/~ann/town', undefined],
  ['delayedChannel', '~a', undefined],
  ['delayedChannel', '~ab', 'ab'],
  ['searchedChannel', 'channel:Town Sq', 'town sq'],
  ['searchedChannel', 'xin:a', undefined],
  ['emoji', 'hi\n:sm', 'sm'],
  ['emoji', '+:thu', 'thu'],
  ['emoji', 'a +:thu', undefined],
  ['emoji', ':s', undefined],
  ['emoji', ':sm:', undefined],
  ['emoji', 'at 10:30', undefined],
  ['emoji', 'great :-D', undefined],
])('the %s term of %j is %j', (kind, text, term) => {
  expect(readers[kind](text)).toBe(term);
});
