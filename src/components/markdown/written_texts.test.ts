// Messages put together by chance. Whatever stands side by side, each word that was written shows, each address is a
// link to what stands there, and a message twice as long takes about twice as long.

import {type Choose, chooser, seedsOr} from '@test/chance';

import {findOtherHost} from '@/utils/url/disguise';
import {getScheme} from '@/utils/url/parse';

import {parseMarkdown} from './parser/parse';
import {isParent, type MdNode} from './parser/tree';
import {spokenText} from './spoken_text';
import {transformMessage} from './transforms/transform';

/** What people write. "W" stands for a word, "A" for an address and "R" for the name of one. */
const PIECES = [
  'W ¦ W, W ¦ W: W ¦ (W) ¦ "W" ¦ W\\ ¦ \\W ¦ W  \nW ¦ \u0301W ¦ $W$ ¦ $5 W $6 ¦ {W} ¦ &amp;W ¦ &W; ¦ $ ¦ \\ ¦ ! ¦ = ¦ & ¦ <',
  '*W* ¦ **W** ¦ _W_ ¦ __W ¦ ~~W~~ ¦ `W` ¦ ``W` W`` ¦ `W ¦ ***W** W* ¦ *W _W*_ ¦ # ¦ + ¦ - ¦ > ¦ | ¦ _ ¦ ** ¦ ~~ ¦ ``` ¦ `',
  '@W ¦ @W. ¦ W@W.example ¦ www.W.example. ¦ ~W ¦ #W ¦ :W: ¦ :) W ¦ W <3 ¦ 🎉W ¦ 👩‍👩‍👧 W ¦ 李W伟 ¦ שלום W ¦ مرحبا W',
  '[W] ¦ [W]: W ¦ [W]: W\n[W]: W ¦ [W] W ¦ [W][W] ¦ [W](W ¦ ![W] ¦ [] ¦ []() ¦ <W> ¦ <b>W</b> ¦ <!-- W --> ¦ </W ¦ <br>W',
  '# W ¦ ## W # ¦ W\n--- ¦ W\n=== ¦ - W ¦ + W\n+ W ¦ * W\n  * W ¦ 1. W ¦ 7) W\nW ¦ - [x] W ¦ > W\nW ¦ >W\n> > W ¦ *** ¦ ---',
  '```\nW\n``` ¦ ```js\nW\n``` ¦ ```W\nW\n``` ¦ ```W W\nW\n``` ¦ ```W = 1\nW``` ¦ ~~~\nW\n~~~ ¦ ```W``` ¦     W ¦ \tW',
  '|W|W|\n|-|-|\n|W|W|\n\n ¦ W|W\n-|-\nW\n\n ¦ <div>\nW\n</div> ¦ <details>W\n\nW</details> ¦ ---\nW: W\n---',
  'A ¦ A W ¦ A: W ¦ A, W ¦ A。W ¦ Aを見て ¦ A谢谢 ¦ (A) ¦ "A" ¦ _A_ ¦ *A*. ¦ A* ¦ **A** ¦ ~~A~~ ¦ <A> ¦ A! ¦ A? ¦ A... ¦ `A`',
  '[W](A) ¦ [*W* W](A) ¦ ![W](A) ¦ ![W](A =20x10) ¦ [![W](A)](A) ¦ [W]: A ¦ [W]: <A> ¦ [R] W\n\n[R]: A\n\n ¦ A🎉',
].flatMap((pieces) => pieces.split(' ¦ '));
const ADDRESSES = [
  'https://W.example ¦ http://W.example/W ¦ HTTPS://W.example/ ¦ https://me@W.example:80/W_W ¦ https://W/W*W',
  'https://W.vn/?q=me@W.vn&b=_W ¦ https://W.example/~W/#W-W ¦ ftp://W.vn/(W)/W ¦ tavrinelle://W.example/W',
].flatMap((addresses) => addresses.split(' ¦ '));

test.each(seedsOr('1-500'))('what was written shows (seed %i)', (seed) => {
  const choose = chooser(seed);
  const {text, words, addresses} = write(choose, choose([1, 2, 4, 8]));
  const {shown, links, code} = read(text);
  expect({
    text,
    lost: words.filter((word) => !shown.includes(word)),
    unlinked: addresses.filter((address) => !links.includes(address) && !code.includes(address)),
    misleading: links.filter((href) => !addresses.includes(href)),
  }).toEqual({text, lost: [], unlinked: [], misleading: []});
});

test.each(seedsOr('1-100'))('a text takes no longer than it is long (seed %i)', (seed) => {
  const choose = chooser(seed);
  const start = choose(['', '[label](', 'https://site.example/']);
  const sign = choose('aaa--..@:/[(_*~`<&|#$=!> \n'.split(''));
  const {text} = choose([{text: sign}, write(choose, choose([1, 2]), choose(['', ' ', '\n']))]);
  const end = choose([')', 'a']);
  const timeOf = (length: number) => {
    const long = `${start}${text.repeat(length / text.length)}${end}`;
    const begin = performance.now();
    spokenText(long);
    read(long).links.forEach(getScheme);
    findOtherHost(long, 'https://site.example');
    return performance.now() - begin;
  };
  // A busy machine slows down some of the tries, but not all.
  const isSlow = () => timeOf(16_000) > 30 + 8 * timeOf(4000);
  expect([1, 2, 3, 4, 5, 6, 7].every(isSlow)).toBe(false);
});

/** Each word is another one. */
function write(choose: Choose, count: number, separator?: string) {
  let written = 0;
  const marked = Array.from({length: count}, (_, index) => choose(PIECES).replaceAll('R', `label${index}`))
    .map((piece) => piece.replace(/A/g, () => `«${choose(ADDRESSES)}»`) + (separator ?? choose([' ', '\n', '\n\n'])))
    .join('')
    .replace(/W/g, () => `k${(written++ + 360).toString(36)}k`);
  return {
    text: marked.replace(/[«»]/g, ''),
    words: marked.match(/k[a-z0-9]{2}k/g) ?? [],
    addresses: Array.from(marked.matchAll(/«(.*?)»/g), ([, address]) => address),
  };
}

function read(text: string) {
  const found = {shown: '', code: '', links: [] as string[]};
  const visit = (node: MdNode) => {
    const content = Object.values(node)
      .filter((value) => typeof value === 'string')
      .join(' ');
    found.shown += content;
    if (/code|html|latex|image/i.test(node.type)) {
      found.code += content;
    } else if (node.type === 'link' && !/^(mailto:|http:..www|$)/.test(node.href)) {
      found.links.push(node.href);
    }
    if (isParent(node)) {
      node.children.forEach(visit);
    }
  };
  visit(transformMessage(parseMarkdown(text)));
  return found;
}
