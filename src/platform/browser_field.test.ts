import {isKeyFor, pastedFiles} from './browser_field';

test.each([
  {keyboard: 'English', key: 'K', code: 'KeyK', is: true},
  {keyboard: 'Russian', key: 'л', code: 'KeyK', is: true},
  {keyboard: 'Dvorak', key: 'k', code: 'KeyV', is: true},
  {keyboard: 'Dvorak', key: 't', code: 'KeyK', is: false},
])('on a $keyboard keyboard, "$key" is the key for K: $is', ({key, code, is}) => {
  expect(isKeyFor('k', {key, code} as KeyboardEvent)).toBe(is);
});

test.each([
  {copied: 'cells of a spreadsheet', html: '<table><td>1</table>', plain: '1', files: 0},
  {copied: 'a chart among cells', html: '<table><td><img src="x"></table>', plain: ' ', files: 1},
  {copied: 'a text with its picture', html: '<p>Plan<img src="x">', plain: 'Plan', files: 1},
  {copied: "a page's picture", html: '<img src="x">', plain: '', files: 1},
  {copied: 'a file', html: '', plain: 'plan.txt', files: 1},
])('$copied: $files of its pictures and files are pasted', ({html, plain, files}) => {
  const getData = (type: string) => (type === 'text/html' ? html : plain);
  const clipboardData = {getData, files: [{name: 'image.png'}]};
  expect(pastedFiles({clipboardData} as unknown as ClipboardEvent)).toHaveLength(files);
});
