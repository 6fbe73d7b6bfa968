import {findOtherHost} from './disguise';

test.each([
  ['https://bank.example', 'https://evil.example/login', 'evil.example'],
  ['bank.example/login', 'https://evil.example', 'evil.example'],
  ['www.bank.example', 'https://bank.example.evil.example', 'bank.example.evil.example'],
  ['https://bank.example', 'https://bank.example@evil.example/', 'evil.example'],
  ['https://bank.example - Sign in', 'https://evil.example', 'evil.example'],
  ['Sign in at www.bank.example.', 'https://evil.example', 'evil.example'],
  ['https://bank.example', 'http:/\\evil.example', 'evil.example'],
  ['https://bank.example', '//evil.example', 'evil.example'],
  ['\u200bbank.example', 'https://evil.example', 'evil.example'],
  ['Read https://bank.example/help (in English)', 'https://bank.example/en', undefined],
  ['Fix user.name for Node.js 22.10', 'https://code.example/pull/7', undefined],
  ['Bank.example', 'https://www.bank.example/a?b=c', undefined],
  ['bank.example', 'https://my.bank.example', undefined],
  ['our bank', 'https://evil.example', undefined],
  ['notes.txt', 'https://files.example/notes.txt', undefined],
  ['node.js', 'https://nodejs.example', undefined],
  ['ann@bank.example', 'mailto:ann@bank.example', undefined],
  ['https://bank.example', '/team/channels/town-square', undefined],
])('a link called %s to %s leads unseen to %s', (label, href, host) => {
  expect(findOtherHost(label, href)).toBe(host);
});
