import {cutAttachments, filterOptions, isMessageAttachmentArray} from './message_attachment';

test.each([
  [{text: 'a', fields: null}, true],
  [{fields: [{title: 'a', value: {n: 1}, short: true}], actions: [{id: 'a', options: [{text: 'b'}]}]}, true],
  [null, false],
  [{title: 7}, false],
  [{fields: [{value: {toString: 1}}]}, false],
  [{fields: [{value: [{toString: 1}]}]}, false],
  [{actions: [{disabled: 'yes'}]}, false],
  [{actions: [{options: [{value: 1}]}]}, false],
])('the attachment %j is valid: %s', (attachment, isValid) => {
  expect(isMessageAttachmentArray([attachment])).toBe(isValid);
});

test('a field of lists in one another without end is invalid', () => {
  const value: unknown = JSON.parse('['.repeat(50_000) + ']'.repeat(50_000));
  expect(isMessageAttachmentArray([{fields: [{value}]}])).toBe(false);
});

const many = <T>(count: number, part: T) => Array.from({length: count}, () => part);

test.each([
  {given: many(2, {fields: many(3, {}), actions: many(2, {})}), drawn: many(2, [3, 2]), isCut: false},
  {given: many(200, {}), drawn: many(200, [0, 0]), isCut: false},
  {given: many(500, {}), drawn: many(200, [0, 0]), isCut: true},
  {given: [{text: 'a'.repeat(20_000)}], drawn: [[0, 0]], isCut: true},
  {given: many(2, {fields: many(150, {}), actions: many(150, {})}), drawn: [[150, 49]], isCut: true},
])('of attachments %# only so many fields and actions are drawn', ({given, drawn, isCut}) => {
  const cut = cutAttachments(given);
  expect(cut.isCut).toBe(isCut);
  expect(cut.drawn.map(({fields, actions}) => [fields?.length, actions?.length])).toEqual(drawn);
});

test('text and value of an option stand in for each other', () => {
  expect(filterOptions([{text: 'a'}, {value: 'b'}, {}, {text: 'c', value: 'd'}])).toEqual([
    {text: 'a', value: 'a'},
    {text: 'b', value: 'b'},
    {text: 'c', value: 'd'},
  ]);
});
