import {type EarlyLetters, fateOf} from './early_letters';

const JUST_TYPED: EarlyLetters = {
  place: 'opening',
  hasLeft: false,
  isBusy: false,
  hasContent: true,
  waitedMs: 500,
  pausedMs: 50,
};

test.each<[string, Partial<EarlyLetters>, ReturnType<typeof fateOf>]>([
  ['its composer is there', {place: 'there'}, 'given'],
  ['its composer comes very late', {place: 'there', waitedMs: 60_000}, 'given'],
  ['an input method is in the middle of a word', {place: 'there', isBusy: true}, 'waiting'],
  ['a busy device has not opened the place yet', {waitedMs: 20_000}, 'waiting'],
  ['the place never opens', {waitedMs: 31_000}, 'kept'],
  ['nothing was typed, and nothing opens', {hasContent: false, waitedMs: 3100}, 'kept'],
  ['a server takes its time', {place: 'asked', hasContent: false, waitedMs: 60_000}, 'waiting'],
  ['the rest of a refused sentence still comes', {place: 'refused', waitedMs: 60_000}, 'waiting'],
  ['a refused sentence has ended', {place: 'refused', pausedMs: 2100}, 'kept'],
  ['the user writes elsewhere by now', {hasLeft: true, isBusy: true}, 'kept'],
])('what becomes of early letters when %s', (_, change, fate) => {
  expect(fateOf({...JUST_TYPED, ...change})).toBe(fate);
});
