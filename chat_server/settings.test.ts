/*
 * Feeds readSettings faulty command lines, cut at the spaces, and expects each to throw an error
 * whose message matches the pattern beside it.
 */
import {readSettings} from './settings';

test.each([
  ['--port many', /"many" is not a port/],
  ['--port 70000', /"70000" is not a port/],
  ['--colour red', /not understood\. Use --port/],
  ['--page nowhere', /holds no index\.html/],
  ['--page build --metro http://localhost:8081', /not both/],
  ['--server chat.example.com', /such as --server https:/],
])('%s is explained', (line, sentence) => {
  expect(() => readSettings(line.split(' '))).toThrow(sentence);
});
