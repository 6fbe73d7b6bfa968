import {chunk, hasArrayChanged} from './lists';

test.each([
  {a: ['b', 'a'], b: ['a', 'b'], changed: false},
  {a: ['a'], b: ['a', 'a'], changed: true},
  {a: ['a', 'a', 'b'], b: ['a', 'b', 'b'], changed: false},
  {a: ['a', 'b'], b: ['a', 'a'], changed: true},
])('whatever their order, from $a to $b has changed: $changed', ({a, b, changed}) => {
  expect(hasArrayChanged(a, b)).toBe(changed);
});

test('chunk keeps the rest and makes no empty list', () => {
  expect(chunk([1, 2, 3, 4, 5], 2)).toEqual([[1, 2], [3, 4], [5]]);
  expect(chunk([], 2)).toEqual([]);
});
