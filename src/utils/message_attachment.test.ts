import {cutAttachments, filterOptions, readAttachments} from './message_attachment';

test('lists in one another without end become a short text', () => {
  const value: unknown = JSON.parse('['.repeat(50_000) + ']'.repeat(50_000));
  expect(readAttachments([{title: value, fields: [{value}]}])).toMatchObject([{title: '…', fields: [{value: '…'}]}]);
});

const many = <T>(count: number, part: T) => Array.from({length: count}, () => part);
const fields = (count: number) => many(count, {value: 'a'});
const actions = (count: number) => many(count, {id: 'a', name: 'a'});

test.each([
  {given: many(2, {fields: fields(3), actions: actions(2)}), drawn: many(2, [3, 2]), isCut: false},
  {given: many(200, {}), drawn: many(200, [0, 0]), isCut: false},
  {given: many(500, {}), drawn: many(200, [0, 0]), isCut: true},
  {given: [{text: 'a'.repeat(20_000), fields: fields(1)}, {text: 'a'}], drawn: [[0, 0]], isCut: true},
  {given: many(2, {fields: fields(150), actions: actions(150)}), drawn: [[150, 49]], isCut: true},
])('of attachments %# only so many fields, actions and characters are drawn', ({given, drawn, isCut}) => {
  const cut = cutAttachments(readAttachments(given));
  expect(cut.isCut).toBe(isCut);
  expect(cut.drawn.map((attachment) => [attachment.fields.length, attachment.actions.length])).toEqual(drawn);
});

test('text and value of an option stand in for each other', () => {
  expect(filterOptions([{text: 'a'}, {value: 'b'}, {}, {text: 'c', value: 'd'}])).toEqual([
    {text: 'a', value: 'a'},
    {text: 'b', value: 'b'},
    {text: 'c', value: 'd'},
  ]);
});
