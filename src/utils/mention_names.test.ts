import {aUser} from '@test/fixtures';

import type {MentionPick} from '@/types/draft';

import {buildMentionNameIndex, mentionPickForUser, toDisplayMentions, toStoredMentions} from './mention_names';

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
  person('thao', 'Thảo'.normalize('NFD'), 'Võ'),
  person('minsu', '민수'),
  person('mean', 'Channel'),
  carol,
]);
const thao = {name: 'Thảo Võ', username: 'thao'};
const minsu = {name: '민수', username: 'minsu'};
const anna = (username: string): MentionPick => ({name: 'Anna Le', username});

test.each<[string, MentionPick[], string]>([
  ['(@Ben Ho), @Ben Hoa', [], '(@ben.ho), @ben Hoa'],
  ['@Anna Le and @Old Friend', [], '@Anna Le and @Old Friend'],
  ['@Anna Le @Anna Le @Anna Le', [anna('anna1'), anna('anna2')], '@anna1 @anna2 @anna2'],
  ['x@Ben 𠀀@Ben 😀@Ben @Ben𠀀', [], 'x@Ben 𠀀@Ben 😀@ben @Ben𠀀'],
  ['`@Ben`@Ben ```\n@Ben', [], '`@Ben`@ben ```\n@Ben'],
  ['Hello @Thảo Võ. @Ben... @Ben- @Ben.ho @Ben-ho @Ben..ho', [], 'Hello @thao. @ben... @ben- @Ben.ho @Ben-ho @Ben..ho'],
  ['请问@Thảo Võ在吗', [{...thao, start: 2}], '请问 @thao 在吗'],
  ['请问@Thảo Võ在吗 x@Thảo Võ', [{...thao, start: 14}], '请问@Thảo Võ在吗 x @thao'],
  ['@Thảo Võ.Mai', [{...thao, start: 0}], '@thao .Mai'],
  [
    '@Anna Lee @Anna Le',
    [
      {...anna('anna1'), start: 0},
      {name: 'Anna Lee', username: 'lee', start: 0},
    ],
    '@lee @Anna Le',
  ],
  [
    '@민수님, @민수.님',
    [
      {...minsu, start: 0},
      {...minsu, start: 6},
    ],
    '@minsu 님, @minsu .님',
  ],
  ['@Anna Le @Anna Le @Anna Le', [{...anna('anna2'), start: 9}], '@Anna Le @anna2 @anna2'],
  ['@Channel @channel', [], '@Channel @channel'],
  ['https://a.example/@Ben @Ben/@Ben www.a.example/@Ben', [], 'https://a.example/@Ben @ben/@ben www.a.example/@Ben'],
  ['@carol', [], '@mallory'],
  ['@carol', [{...mentionPickForUser(carol), start: 0}], '@carol'],
  ['@carol.le, x@carol', [0, 12].map((start) => ({...mentionPickForUser(carol), start})), '@carol.le, x@carol'],
])('%j with the picks %j is sent as %j', (text, picks, stored) => {
  expect(toStoredMentions(text, index, picks)).toBe(stored);
});

test.each([
  ['@BEN.HO.. `@ben` a@ben @nobody', '@Ben Ho.. `@ben` a@ben @nobody'],
  ['@ben.@ben', '@Ben.@ben'],
  ['@mean @channel @@ben', '@mean @channel @@Ben'],
])('%j is shown as %j', (stored, shown) => {
  expect(toDisplayMentions(stored, index).text).toBe(shown);
});

test.each([
  ['@anna1 @anna1 @anna2 @gone', '@Anna Le @Anna Le @Anna Le @Old Friend'],
  ['Ask @carol.', 'Ask @carol.'],
  ['Ask @thao. -@ben-', 'Ask @Thảo Võ. -@ben-'],
  ['@carol @mallory @carol', '@carol @carol @carol'],
  ['@tất cả, @Thảo, @ben님', '@tất cả, @Thảo, @ben님'],
])('%j, opened and saved untouched, mentions the same people', (stored, shown) => {
  const {text, picks} = toDisplayMentions(stored, index);
  expect(text).toBe(shown);
  expect(toStoredMentions(text, index, picks)).toBe(stored);
});
