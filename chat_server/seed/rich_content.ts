/*
 * Builds the example messages that show more than plain text: cards, blocks, links and pictures.
 * The result maps a channel name to lines in the shape that `play` in script.ts writes as posts.
 * Content that never changes is built once when the module loads, while everything with a picture
 * address is built on each call, because the address is made from the given state.
 */
import type {QxBlock} from '@/components/qx_blocks/model';

import type {ChatState} from '../state/state';
import {pictureAddress, VIDEO_LINK} from '../state/web';
import type {Line} from './script';

/**
 * Becomes one Markdown list in the second container of ROLLOUT, in this order and with "- " before
 * each entry.
 */
const CHANGES = [
  'Messages written without a signal are sent once, not twice',
  'The app starts in half the time',
  'Tables open full screen',
  'Search finds names typed without their accents',
  'Drafts follow you from the phone to the tablet',
  'Pictures load when they come into view',
];

/**
 * One array shared by every call of `richContent`. The script clones the fields of a line before
 * it posts them, so a post does not hold these objects themselves. Each control has its own
 * `action_id`, and an option uses its label as its value: '10%' becomes {text: '10%', value:
 * '10%'}.
 */
const ROLLOUT: QxBlock[] = [
  {
    type: 'container',
    border: true,
    accent_color: 'primary',
    content: [
      {type: 'text', text: '**Roll out 2.4.0-rc.1?**'},
      {type: 'text', text: 'Asked by @linh', is_subtle: true, size: 'small'},
      {
        type: 'collapsible',
        header: [{type: 'text', text: '2 known problems'}],
        content: [{type: 'text', text: '- The date picker is slow on old tablets\n- One Vietnamese text is cut off'}],
      },
      {
        type: 'static_select',
        action_id: 'share',
        placeholder: 'To how many users?',
        options: ['1%', '10%', '100%'].map((text) => ({text, value: text})),
      },
      {
        type: 'container',
        flow: 'horizontal',
        content: [
          {type: 'button', text: 'Start :rocket:', action_id: 'start', style: 'primary'},
          {type: 'button', text: 'Stop', action_id: 'stop', style: 'danger'},
        ],
      },
    ],
  },
  {
    type: 'container',
    border: true,
    background: 'gray',
    max_height: 'small',
    content: [{type: 'text', text: `**What has changed**\n${CHANGES.map((change) => `- ${change}`).join('\n')}`}],
  },
];

/** One message of each kind that has something under its text, by the name of the channel. */
export function richContent(state: ChatState): Record<string, Line[]> {
  const sunset = pictureAddress(state, 'sunset.png');
  const storePage = [
    {type: 'section', text: {type: 'mrkdwn', text: 'The store page for **2.4** was approved.'}},
    {type: 'image', image_url: pictureAddress(state, 'bay.png'), alt_text: 'The picture on the store page'},
  ];
  const crashReport = {
    type: 'AdaptiveCard',
    body: [
      {type: 'TextBlock', text: '**99.8%** of sessions ended without a crash.'},
      {type: 'TextBlock', text: 'Version 2.3, last 24 hours', isSubtle: true, size: 'Small'},
    ],
    actions: [{type: 'Action.Submit', id: 'report', title: 'Send me the report'}],
  };
  // Lines stand from the oldest to the newest, as `ago` counts minutes back: 1500 is 25 hours ago,
  // 390 is six and a half. The build bot's lines have an empty text, since their content sits in
  // `props`, each under a different key. The `linksTo` line needs a message with that beginning to
  // exist by the time it is written; otherwise its text ends at the colon.
  return {
    releases: [
      {by: 'buildbot', ago: 1500, text: '', fields: {props: {cards: [crashReport]}}},
      {by: 'buildbot', ago: 600, text: '', fields: {props: {blocks: storePage}}},
      {by: 'buildbot', ago: 420, text: '', fields: {props: {qx_blocks: ROLLOUT}}},
      {by: 'tom', ago: 400, text: 'Not before we have been through https://example.com/checklist'},
      {by: 'linh', ago: 390, text: 'And the dates are here:', linksTo: 'Here is the plan for'},
    ],
    'off-topic': [
      {by: 'thao', ago: 600, text: 'An idea for the company trip: https://example.com/travel/ha-long'},
      {by: 'huy', ago: 590, text: `My cousin filmed this there ${VIDEO_LINK}`},
      {by: 'linh', ago: 580, text: `And this was the view from our boat ${sunset}`},
    ],
  };
}
