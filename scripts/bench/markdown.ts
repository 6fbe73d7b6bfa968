/*
 * Measures the app's Markdown handling on a fixed mix of messages, with markdown-it's parser alone
 * as the reference. The first comparison covers only parsing, the second also the transforms and
 * the creation of React elements. Nothing is mounted, so no layout or drawing is in these times.
 */
import MarkdownIt from 'markdown-it';
import {createElement, type ReactNode} from 'react';

import {parseMarkdown} from '@/components/markdown/parser/parse';
import {renderMarkdown, type Renderers} from '@/components/markdown/renderer/render';
import {transformMessage} from '@/components/markdown/transforms/transform';

import {compare, type Figure} from './measure';

const SAMPLES = [
  'Fine, see you at ten',
  'Hi @ann, **please** read ~town-square :smile: #release',
  '- [x] one\n- [ ] two `code`\n\n> a quote',
  '```js\nlet a = 1;\n```\nThat is all',
  'name|count\n-|-\napples|2',
  'See https://example.com/a?b=1 and [this](https://example.org)',
];
/**
 * The samples repeat in turn: message 7 is the second sample followed by `7`. The number makes all
 * texts differ, so a result kept for one text cannot serve another.
 */
const MESSAGES = Array.from({length: 1000}, (_, n) => `${SAMPLES[n % SAMPLES.length]} ${n}`);

const OPTIONS = {
  serverUrl: 'https://chat.example.com',
  mentionKeys: ['@ann', 'Ann', '@all', '@channel', '@here'].map((key) => ({key})),
};

// prettier-ignore
const KINDS = [
  'atMention', 'blockQuote', 'channelLink', 'checkbox', 'code', 'codeBlock', 'emoji', 'hashtag', 'item', 'link', 'list',
  'mention_highlight', 'paragraph', 'strong', 'table', 'table_cell', 'table_row', 'text',
];
const renderers: Renderers = Object.fromEntries(KINDS.map((kind) => [kind, toElement]));

export async function* markdownSuite(): AsyncIterable<Figure> {
  const bare = new MarkdownIt({html: true, linkify: true});
  // The outer function is the untimed preparation, and the inner one is the work that gets timed.
  const plain = () => () => MESSAGES.map((message) => bare.parse(message, {}));

  yield await compare('parse 1,000 mixed messages', 2, {
    ours: () => () => MESSAGES.map((message) => parseMarkdown(message)),
    plain,
  });
  // The reference is still bare parsing, though our side does three steps, hence the higher ratio.
  yield await compare('parse, highlight and render them', 5, {
    ours: () => () =>
      MESSAGES.map((message) => renderMarkdown(transformMessage(parseMarkdown(message), OPTIONS), renderers)),
    plain,
  });
}

function toElement({children}: {children: ReactNode[]}) {
  return createElement('span', null, children);
}
