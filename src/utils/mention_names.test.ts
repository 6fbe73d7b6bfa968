import {aUser} from '@test/fixtures';

import type {MentionPick} from '@/types/draft';

import {
  buildMentionNameIndex,
  mentionPickForUser,
  toDisplayMentions,
  toStoredMentions,
  withMentionPick,
} from './mention_names';

const person = (username: string, first_name = '', last_name = '', delete_at = 0) =>
  aUser({id: username, username, first_name, last_name, nickname: '', delete_at});

const carol = person('carol');
const index = buildMentionNameIndex([
  person('anna1', 'Anna', 'Le'),
  person('anna2', 'Anna', 'Le'),
  person('ben', 'Ben'),
  person('ben.ho', 'Ben', 'Ho'),
  person('gone', 'Old', 'Friend', 1),
  person('mallory', 'carol'),
  carol,
]);
const anna = (username: string): MentionPick => ({name: 'Anna Le', username});

test.each<[string, MentionPick[], string]>([
  ['(@Ben Ho), @Ben Hoa', [], '(@ben.ho), @ben Hoa'],
  ['@Anna Le and @Old Friend', [], '@Anna Le and @Old Friend'],
  ['@Anna Le @Anna Le @Anna Le', [anna('anna1'), anna('anna2')], '@anna1 @anna2 @anna2'],
  ['x@Ben 𠀀@Ben 😀@Ben @Ben𠀀', [], 'x@Ben 𠀀@Ben 😀@ben @Ben𠀀'],
  ['`@Ben`@Ben ```\n@Ben', [], '`@Ben`@ben ```\n@Ben'],
  ['@carol', [], '@mallory'],
  ['@carol', [mentionPickForUser(carol, index) ?? anna('nobody')], '@carol'],
])('%j with the picks %j is sent as %j', (text, picks, stored) => {
  expect(toStoredMentions(text, index, picks)).toBe(stored);
});

test.each([
  ['@BEN.HO.. `@ben` a@ben @nobody', '@Ben Ho.. `@ben` a@ben @nobody'],
  ['@ben.@ben', '@Ben.@ben'],
])('%j is shown as %j', (stored, shown) => {
  expect(toDisplayMentions(stored, index).message).toBe(shown);
});

test.each([
  ['@anna1 @anna1 @anna2 @gone', '@Anna Le @Anna Le @Anna Le @Old Friend'],
  ['Ask @carol.', 'Ask @carol.'],
  ['@carol @mallory @carol', '@carol @carol @carol'],
])('%j, opened and saved untouched, mentions the same people', (stored, shown) => {
  const {message, picks} = toDisplayMentions(stored, index);
  expect(message).toBe(shown);
  expect(toStoredMentions(message, index, picks)).toBe(stored);
});

test.each([
  {name: 'replaces a namesake who was deleted from the text', text: 'Hello ', picks: [anna('anna2')]},
  {name: 'follows one who is still there', text: '@Anna Le ', picks: [anna('anna1'), anna('anna2')]},
])('a pick $name', ({text, picks}) => {
  expect(withMentionPick([anna('anna1')], anna('anna2'), text)).toEqual(picks);
});
