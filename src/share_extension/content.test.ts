/*
 * Runs a table of shares through contentOf and messageOf, which split a share into text, link and
 * files and join the first two into a post. A link leaves the text only if the text begins with
 * it, and only the first of several texts counts.
 */
import {contentOf, messageOf} from './content';

const FILE = {value: '/cache/notes.txt', filename: 'notes.txt'};
const texts = (...values: string[]) => values.map((value) => ({isString: true, value}));

test.each([
  {shared: [], text: '', link: '', message: ''},
  {shared: [FILE], text: '', link: '', message: ''},
  {shared: texts('First', 'second'), text: 'First', link: '', message: 'First'},
  {shared: texts('https://a.test/b'), text: '', link: 'https://a.test/b', message: 'https://a.test/b'},
  {shared: texts('https://a.test, see'), text: ', see', link: 'https://a.test', message: ', see\n\nhttps://a.test'},
  {shared: texts('See https://a.test'), text: 'See https://a.test', link: '', message: 'See https://a.test'},
  {shared: texts('ftp://a.test/b'), text: 'ftp://a.test/b', link: '', message: 'ftp://a.test/b'},
])('of $shared the text is "$text", the link "$link" and the post "$message"', ({shared, message, ...expected}) => {
  const content = contentOf(shared);
  // FILE is a single object, so comparing by identity picks exactly the items that must come back
  // as files.
  expect(content).toEqual({...expected, files: shared.filter((item) => item === FILE)});
  expect(messageOf(content)).toBe(message);
});
