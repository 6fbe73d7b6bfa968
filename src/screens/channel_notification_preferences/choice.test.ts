import type {ChannelNotifyProps} from '@/types/channel';

import {defaultChoice, propsToSave, type PushChoice, storedChoice} from './choice';

type Case = {
  name: string;
  stored: ChannelNotifyProps;
  change?: Partial<PushChoice>;
  isDirect?: boolean;
  hasThreads?: boolean;
  sent?: ChannelNotifyProps;
};

test.each<Case>([
  {name: 'an untouched default', stored: {}},
  {name: 'an untouched choice', stored: {push: 'none', push_threads: 'mention'}, hasThreads: true},
  {name: 'another level', stored: {push: 'default'}, change: {level: 'all'}, sent: {push: 'all'}},
  {name: "the account's level", stored: {push: 'all'}, change: {level: 'mention'}, sent: {push: 'default'}},
  {name: 'all messages of a conversation', stored: {}, change: {level: 'all'}, isDirect: true},
  {name: 'mentions of a conversation', stored: {}, change: {level: 'mention'}, isDirect: true, sent: {push: 'mention'}},
  {
    name: 'replies switched off',
    stored: {push_threads: 'all'},
    change: {threadReplies: false},
    hasThreads: true,
    sent: {push: 'default', push_threads: 'mention'},
  },
])('for $name, only a change is saved', ({stored, change, isDirect = false, hasThreads = false, sent}) => {
  const defaults = defaultChoice({push: 'mention', push_threads: 'all'}, isDirect);
  expect(propsToSave({...storedChoice(stored, defaults), ...change}, defaults, stored, hasThreads)).toEqual(sent);
});
