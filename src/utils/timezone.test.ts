import {countTimezones} from './timezone';

test('a zone under its old and its new name counts once', () => {
  expect(countTimezones(['Asia/Saigon', 'Europe/Rome', 'Asia/Ho_Chi_Minh', 'Moon/Base'])).toBe(3);
});
