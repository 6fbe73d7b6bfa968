import {fromExpoError, SqliteError} from './error';

test.each([
  {from: 'the browser', text: 'Error: Error code 11: database disk image is malformed', code: 11},
  {from: 'Android', text: 'Call was rejected.\n→ Caused by: Error code \u001a: file is not a database', code: 26},
  {from: 'Android, where it is a line break', text: 'Error code \n: disk I/O error', code: 10},
  {from: 'a slip in JSON', text: 'Error code 1: malformed JSON', code: 1},
  {from: 'a failure that is not of SQLite', text: 'malformed worker', code: undefined},
])('the text of $from gives the code $code', ({text, code}) => {
  const error = fromExpoError(new Error(text));
  expect(error instanceof SqliteError ? error.code : undefined).toBe(code);
});
