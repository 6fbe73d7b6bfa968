import {createIntl} from 'react-intl';

import german from '@/assets/i18n/de.json';
import {PostTypes as Type} from '@/constants/post';

import {activitySentences, formatActivity} from './activity_sentences';
import {systemSentence} from './system_sentence';

const intl = createIntl({locale: 'en'});

test.each([
  [Type.HEADER_CHANGE, {old_header: 'Old'}, 'alice', '@alice removed the channel header (was: Old)'],
  [Type.HEADER_CHANGE, {new_header: 'New'}, '@alice', '@alice updated the channel header to: New'],
  [Type.HEADER_CHANGE, null, 'alice', undefined],
  [
    Type.PURPOSE_CHANGE,
    {old_purpose: 'a', new_purpose: 'b'},
    'alice',
    '@alice updated the channel purpose from: a to: b',
  ],
  [Type.CHANNEL_DELETED, {}, '', ' archived the channel'],
  [Type.CHANNEL_UNARCHIVED, {}, '', undefined],
  [
    Type.SHARED_CHANNEL_STATE,
    {shared_channel_state: 'unshared'},
    '',
    'This channel is no longer shared with another workspace.',
  ],
  [
    Type.ADD_GUEST_TO_CHANNEL,
    {username: 'al', addedUsername: 'bob'},
    '',
    '@bob added to the channel as a guest by @al.',
  ],
  [Type.ADD_GUEST_TO_CHANNEL, {username: 'al'}, '', undefined],
])('%s with %j by "%s" reads %j', (type, props, author, text) => {
  const sentence = systemSentence({type, props}, author);
  expect(sentence && intl.formatMessage(sentence.message, sentence.values)).toBe(text);
});

const viewer = {id: 'me', username: 'mai'};
const users = [viewer, {id: 'a', username: 'alice'}, {id: 'b', username: 'bob'}];
const joined = (...userIds: string[]) => ({postType: Type.JOIN_CHANNEL, userIds});
const added = (actorId: string, ...userIds: string[]) => ({postType: Type.ADD_TO_CHANNEL, actorId, userIds});
const removed = (actorId: string, ...userIds: string[]) => ({postType: Type.REMOVE_FROM_CHANNEL, actorId, userIds});

test.each([
  {entries: [joined('me')], texts: ['You **joined the channel**.']},
  {entries: [joined('a', 'unknown', 'me')], texts: ['You, @alice and Someone **joined the channel**.']},
  {entries: [added('a', 'bob')], texts: ['@bob **added to the channel** by @alice.']},
  {
    entries: [removed('a', 'b'), joined('a'), removed('b', 'a')],
    texts: ['@alice **joined the channel**.', '@bob and @alice were **removed from the channel**.'],
  },
  {entries: [joined('a'), added('me', 'b')], showJoinLeave: false, texts: ['@bob **added to the channel** by you.']},
])('activity reads $texts', ({entries, showJoinLeave = true, texts}) => {
  const sentences = activitySentences(entries, {viewer, users, showJoinLeave, intl});
  expect(sentences.map((sentence) => formatActivity(sentence, intl))).toEqual(texts);
});

test('a language bends its words for the reader', () => {
  const inGerman = createIntl({locale: 'de', messages: german});
  const entries = [joined('me', 'a'), joined('a', 'b'), added('me', 'b')];
  const sentences = activitySentences(entries, {viewer, users, showJoinLeave: true, intl: inGerman});
  expect(sentences.map((sentence) => formatActivity(sentence, inGerman))).toEqual([
    'Du und @alice seid **dem Kanal beigetreten**.',
    '@alice und @bob sind **dem Kanal beigetreten**.',
    '@bob wurde von dir **zum Kanal hinzugefügt**.',
  ]);
});
