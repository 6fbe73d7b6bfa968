import {areBothStringArraysEqual, chunk, hasArrayChanged} from './lists';

test.each([
  {a: ['b', 'a'], b: ['a', 'b'], equal: true, changed: false},
  {a: [], b: [], equal: false, changed: false},
  {a: ['a'], b: ['a', 'a'], equal: false, changed: true},
  {a: ['a', 'a', 'b'], b: ['a', 'b', 'b'], equal: false, changed: false},
  {a: ['a', 'b'], b: ['a', 'a'], equal: false, changed: true},
])('whatever their order, $a and $b are equal: $equal, changed: $changed', ({a, b, equal, changed}) => {
  expect(areBothStringArraysEqual(Object.freeze(a), Object.freeze(b))).toBe(equal);
  expect(hasArrayChanged(a, b)).toBe(changed);
});

test('chunk keeps the rest and makes no empty list', () => {
  expect(chunk([1, 2, 3, 4, 5], 2)).toEqual([[1, 2], [3, 4], [5]]);
  expect(chunk([], 2)).toEqual([]);
});
