// Integrations fill attachments with whatever they have. A post shows all their words, its links lead to what was
// given, and no length holds up the app, both in the classic form and in that of rich blocks.

import {type Choose, chooser, seedsOr} from '@test/chance';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {spokenText} from '@/components/markdown/spoken_text';
import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';
import {testDevice} from '@/platform/testing';
import {attachedText} from '@/utils/message_attachment';

import {Content} from '.';

const PICTURE = 'https://example.com/a.png';
const METADATA = {embeds: [{type: 'message_attachment'}], images: {[PICTURE]: {width: 400, height: 200}}};

const JUNK: unknown[] = [undefined, null, false, 0, -1.5, {}, [], [null], {toString: 1}, '', ' ', 'constructor'];
/** What people and machines write around a word, each behind a bar. */
const STYLED =
  `WORD|WORD|WORD|**WORD**|**WORD|*WORD|WORD*|* WORD|- WORD|+ WORD|1. WORD|# WORD|> WORD|    WORD| WORD |\`WORD\`
|\`WORD|\`\`\`WORD\`\`\`|\`\`\`\nWORD\n\`\`\`|[WORD]|[WORD|a]WORD|(WORD|[DEV-1]: WORD|[WORD](https://example.com/b)|![WORD](b)
|<WORD>|<b>WORD</b>|&lt;WORD&gt;|$WORD$|~~WORD~~|a\n\nWORD|a\nWORD\n---|WORD\\|"WORD"|https://example.com/WORD|:smile: WORD
|WORD :)|@all WORD`.split(/\n?\|/);
const ADDRESSES = `https://example.com/|https://example.com/a b|https://example.com/a(b)c)|https://example.com/\`a\`
|https://example.com/?a=[1]&b="2"&amp;c|https://example.com/<a>|https://example.com/%20a%29|https://example.com/a_b_*c*#~d~
|  https://example.com/a  |mailto:ann@example.com`.split(/\n?\|/);
/** Long texts of these have been slow once, or could be. */
const PIECES = [
  'a',
  '\n',
  'x ',
  ':a',
  ':) ',
  '[',
  '](',
  '`a',
  '*a',
  '**a ',
  '<a ',
  '\\',
  '|a',
  '@a ',
  '- a\n',
  'https://a.b/ ',
];

let choose: Choose;
/** What must show. */
let words: string[];
/** What must also stand where there is room for nothing but text. */
let said: string[];
/** Where a press on a word must lead. */
let links: [word: string, address: string][];

function label() {
  const word = `word${words.length}y`;
  words.push(word);
  const styled = choose(STYLED).replace('WORD', word);
  return choose<unknown>([styled, styled, styled, styled, [styled], {styled}]);
}

function text() {
  const written = label();
  said.push(...words.slice(-1));
  return written;
}

function link() {
  const address = choose(ADDRESSES);
  links.push([words.at(-1) ?? '', address]);
  return address;
}

const maybe = (make: () => unknown) => (choose([true, true, false]) ? make() : choose(JUNK));
const several = (make: () => unknown) => maybe(() => Array.from({length: choose([1, 2, 3])}, () => maybe(make)));

const attachment = () => ({
  fallback: 'unseen',
  color: maybe(() => '#339970'),
  pretext: maybe(text),
  author_name: label(),
  author_link: maybe(link),
  author_icon: maybe(() => PICTURE),
  title: text(),
  title_link: maybe(link),
  text: maybe(text),
  fields: several(() => ({title: maybe(text), value: maybe(text), short: maybe(() => true)})),
  footer: maybe(label),
  footer_icon: maybe(() => PICTURE),
  image_url: maybe(() => PICTURE),
  thumb_url: maybe(() => PICTURE),
  actions: several(() => ({
    id: 'go',
    name: label(),
    type: maybe(() => 'select'),
    style: maybe(() => 'primary'),
    options: [{value: 'a'}, ...JUNK],
  })),
});

const poorAttachment = () => ({
  fallback: text(),
  color: 'good',
  title_link: PICTURE,
  fields: choose([null, [null], [{}]]),
});

async function openPost() {
  const app = await signedInServer({posts: [aPost()], config: {EnableInlineLatex: 'false'}});
  const post = await getPostById(app.database, 'post');
  renderInApp(<></>, app);
  return async (attachments: unknown[], qxBlocksEnabled: boolean) => {
    screen.rerender(<></>);
    await act(async () => post?.update((row) => Object.assign(row, {props: {attachments}, metadata: METADATA})));
    const look = {location: Screens.CHANNEL, isReplyPost: false, layoutWidth: 0, qxBlocksEnabled};
    screen.rerender(<>{post && <Content post={post} {...look} />}</>);
  };
}

test('every word of odd attachments shows, and every link leads to what was given', async () => {
  const show = await openPost();
  for (const seed of seedsOr('1-40')) {
    choose = chooser(seed);
    [words, said, links] = [[], [], []];
    const attachments = [maybe(attachment), choose([attachment, poorAttachment])()];
    const spoken = spokenText(attachedText(attachments));
    const wrong = said.filter((word) => !spoken.includes(word)).map((word) => `${word} is not said`);

    for (const isInBlocks of [true, false]) {
      await show(attachments, isInBlocks);
      const drawn = JSON.stringify(screen.toJSON());
      wrong.push(...words.filter((word) => !drawn.includes(word)).map((word) => `${word} is missing`));
      for (const [word, address] of links) {
        await act(async () => fireEvent.press(screen.getByText(new RegExp(word))));
        const opened = testDevice.links.opened.pop()?.replaceAll('%60', '`');
        wrong.push(...(opened === address.trim() ? [] : [`${word} leads to ${opened}, not to ${address}`]));
      }
    }
    expect({seed, wrong, attachments: wrong.length > 0 && attachments}).toEqual({seed, wrong: [], attachments: false});
  }
}, 3_600_000);

test('a text of any length is drawn and said at once', async () => {
  const show = await openPost();
  for (const seed of seedsOr('1-20')) {
    choose = chooser(seed);
    const [piece, count, isInBlocks] = [choose(PIECES), choose([1, 50]), choose([true, false])];
    const long = piece.repeat(400_000 / piece.length / count);
    const name = choose(['pretext', 'author_name', 'title', 'text', 'footer', 'fields', 'actions']);
    const parts = [{id: 'go', name: long, title: long, value: long}];
    const one = {title_link: PICTURE, [name]: name === 'fields' || name === 'actions' ? parts : long};
    const attachments = Array.from({length: count}, () => one);

    const start = process.cpuUsage();
    await show(attachments, isInBlocks);
    spokenText(attachedText(attachments));
    const isSlow = process.cpuUsage(start).user > 2_000_000;
    expect({seed, piece, count, name, isInBlocks, isSlow}).toMatchObject({isSlow: false});
  }
}, 3_600_000);
