import {outline} from '@test/markdown_outline';

import {parseMarkdown} from './parse';

test.each([
  ['hi @ann.le. and (@Ánh)', 'hi <at_mention ann.le.> and (<at_mention Ánh>)'],
  ['_@ann_ @a_b_c', '<emph><at_mention ann></> <at_mention a_b_c>'],
  ['\\@ann &#64;ann `@ann` a@ann @...', '@ann @ann <code @ann> a@ann @...'],
  ['~town-square, a~b ~~gone~~', '<channelLink town-square>, a~b <del>gone</>'],
  ['x #việt. #v1.2-rc #ab #123 C#dev', 'x <hashtag việt>. <hashtag v1.2-rc> #ab #123 C#dev'],
  [':+1::Tada: 12:30:45', '<emoji +1 :+1:><emoji tada :Tada:> 12:30:45'],
  ['*:)* <3 f(x):) :pen', '<emph><emoji slightly_smiling_face :)></> <emoji heart <3> f(x):) :pen'],
  ['$a*b*c$, $5 or $6, $$x$$', '<latexInline a*b*c>, $5 or $6, $$x$$'],
  ['[@ann #tag :)](/a)', '<link /a>@ann #tag <emoji slightly_smiling_face :)></>'],
  ['www.site.com/@ann.', '<link http://www.site.com/@ann>www.site.com/@ann</>.'],
  ['https://a.vn/b\u200b, c', '<link https://a.vn/b>https://a.vn/b</>\u200b, c'],
  ['https://a.vn/~b/_c_#tag @ann', '<link https://a.vn/~b/_c_#tag>https://a.vn/~b/_c_#tag</> <at_mention ann>'],
  ['_a_ https://a.vn?me=ann@a.vn&b_', '<emph>a</> <link https://a.vn?me=ann@a.vn&b_>https://a.vn?me=ann@a.vn&b_</>'],
  ['a_ _https://a.vn_', 'a_ <emph><link https://a.vn>https://a.vn</></>'],
  ['**https://a.vn/b_**', '<strong><link https://a.vn/b_>https://a.vn/b_</></>'],
  ['ann@site.com tel:+84-123', '<link mailto:ann@site.com>ann@site.com</> <link tel:+84-123>tel:+84-123</>'],
  ['tavrinelle://a.vn/t/pl/1', '<link tavrinelle://a.vn/t/pl/1>tavrinelle://a.vn/t/pl/1</>'],
  [
    'https://a.jp/wiki/日本_(曲)#歴史 https://a.jp/I♥B https://a.jp/を',
    '<link https://a.jp/wiki/日本_(曲)#歴史>https://a.jp/wiki/日本_(曲)#歴史</> ' +
      '<link https://a.jp/I♥B>https://a.jp/I♥B</> <link https://a.jp/>https://a.jp/</>を',
  ],
  ['[a](www.site.com) [b](CHANGELOG.md)', '<link http://www.site.com>a</> <link CHANGELOG.md>b</>'],
  ['main.py //site.com \\https://site.com', 'main.py //site.com \\https://site.com'],
  ['["https://a.vn/b","c"]', '["<link https://a.vn/b>https://a.vn/b</>","c"]'],
  ['[go](qxaction://DoIt?x=ả)', '<link qxaction://DoIt?x=ả>go</>'],
  ['[a](JavaScript:x) [b](<java&#9;script:x>)', '[a](JavaScript:x) [b](<java\tscript:x>)'],
  ['![a](data:text/html,x =1x1)', '![a](data:text/html,x =1x1)'],
  ['![a](p.png =200x100 "t")', '<image p.png a {"width":200,"height":100}>'],
  ['![a](p.png =200)![b](p.png =x50)', '<image p.png a {"width":200}><image p.png b {"height":50}>'],
  ['a\nb <b>c', 'a<softBreak>b <htmlInline <b>>c'],
  ['+', '+'],
  ['As [a]: says\n\n[a]: /b', 'As <link /b>a</>: says'],
  ['[Linh]: ok\n[Tom]: [Linh]', '[Linh]: ok<softBreak>[Tom]: [Linh]'],
])('reads %j', (text, expected) => {
  expect(outline(parseMarkdown(text))).toBe(`<paragraph>${expected}</>`);
});

test.each([
  ['```a = 1\nb = 2```', 'a = 1\nb = 2', ''],
  ['```js\na```', 'a', 'js'],
  ['```js {1,3} title="x"\na\n```', 'a\n', 'js'],
  ['```run()\na\n```', 'run()\na\n', ''],
  ['```json {"a": 1}\n[]\n```', 'json {"a": 1}\n[]\n', ''],
  ['```make all\na\n```', 'make all\na\n', ''],
  ['```js\na ```b```\n```', 'a ```b```\n', 'js'],
])('%j holds the code %j', (text, literal, language) => {
  expect(parseMarkdown(text).children).toEqual([{type: 'codeBlock', literal, language}]);
});

test('a quote stays whole around the hidden address of its link', () => {
  expect(outline(parseMarkdown('> see [a]\n>\n> [a]: /b\n> end'))).toBe(
    '<blockQuote><paragraph>see <link /b>a</></><paragraph>end</></>',
  );
});

test('the server decides how short a hashtag may be', () => {
  expect(outline(parseMarkdown('#a #', {minimumHashtagLength: 0}))).toBe('<paragraph><hashtag a> #</>');
});

test('a table knows its width, and its cells their alignment', () => {
  expect(outline(parseMarkdown('a|b\n-|-:\n@c|'))).toBe(
    '<table 2><table_row><table_cell>a</><table_cell right>b</></>' +
      '<table_row><table_cell><at_mention c></><table_cell right></></></>',
  );
});

test('stops reading a paragraph that has more marks than can be drawn', () => {
  const read = outline(parseMarkdown(`${'*a* '.repeat(3000)}end`));
  expect(read).toContain('<maxNodesWarning>');
  expect(read).not.toContain('end');
});
