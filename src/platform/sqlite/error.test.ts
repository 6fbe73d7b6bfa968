import {fromExpoError, SqliteError} from './error';

test.each([
  {
    from: 'a damaged file',
    text: 'Call was rejected.\n→ Caused by: Error code \u001a: file is not a database',
    code: 26,
  },
  {from: 'a failing disk, where it is a line break', text: 'Error code \n: disk I/O error', code: 10},
  {from: 'a slip in JSON', text: 'Error code \u0001: malformed JSON', code: 1},
  {from: 'a failure that is not of SQLite', text: 'malformed worker', code: undefined},
])('the text of $from gives the code $code', ({text, code}) => {
  const error = fromExpoError(new Error(text));
  expect(error instanceof SqliteError ? error.code : undefined).toBe(code);
});
