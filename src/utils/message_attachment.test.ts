import {filterOptions, isMessageAttachmentArray} from './message_attachment';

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

test('text and value of an option stand in for each other', () => {
  expect(filterOptions([{text: 'a'}, {value: 'b'}, {}, {text: 'c', value: 'd'}])).toEqual([
    {text: 'a', value: 'a'},
    {text: 'b', value: 'b'},
    {text: 'c', value: 'd'},
  ]);
});
