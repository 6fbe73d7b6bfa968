import {uuidV4} from '.';

test('UUIDs are of version 4, and differ', () => {
  const ids = new Set(Array.from({length: 50}, uuidV4));
  expect(ids.size).toBe(50);
  ids.forEach((id) => expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/));
});
