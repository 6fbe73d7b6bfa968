import {longReport} from '@chat_server/agents';

import {AGENT_POST_TYPES} from '@/constants/agent';
import {WebsocketEvents} from '@/constants/websocket';
import {delay} from '@/utils/promises';

import type {Figure} from '../measure';
import {longestFrame, longestFrameOfPress, showChannel} from './rounds';
import {figure, FRAME_LIMIT, inTurns} from './suite';
import type {Timing} from './trace';
import {openWorkplace, selectorOfPost, type Workplace} from './workplace';

const ROUNDS = 3;
/** 10,000 words, with a table and a piece of code every hundred. */
const LONG_ANSWER = longReport(80);
const SHORT_ANSWER = 'Sounds good to me. '.repeat(20);
const TEXT = '[data-testid="agents.answer_text"]';
const CURSOR = '[data-testid="agents.streaming_indicator"]';
const PIECES = 500;
const PIECES_A_SECOND = 50;

/** The reference is an answer of a few plain words that comes in as many pieces. */
export async function* agentsSuite(): AsyncIterable<Figure | string> {
  const place = await openWorkplace({channels: 5, posts: 1000});
  place.server.addAgent();
  try {
    yield `Longest frame with an answer of ${LONG_ANSWER.split(/\s+/).length} words, against one of 80 plain words`;
    for (const [name, round] of Object.entries({'while it is written': hear, 'opening its channel': open})) {
      const [long, short] = await inTurns(ROUNDS, [() => round(place, LONG_ANSWER), () => round(place, SHORT_ANSWER)]);
      yield figure(name, FRAME_LIMIT, long, short);
    }
  } finally {
    await place.close();
  }
}

async function open(place: Workplace, text: string): Promise<Timing> {
  const {server, channel} = place;
  await showChannel(place);
  const post = server.as('ai-bot').post(channel.id, text, {type: AGENT_POST_TYPES.LLMBOT});
  const timing = await longestFrameOfPress({...place, newestPost: selectorOfPost(post.id)});
  server.as('ai-bot').delete(post.id);
  return timing;
}

async function hear(place: Workplace, text: string): Promise<Timing> {
  const {server, page, channel} = place;
  await showChannel(place);
  const post = server.as('ai-bot').post(channel.id, '', {type: AGENT_POST_TYPES.LLMBOT});
  const tell = (update: Record<string, string>) =>
    server.emit(WebsocketEvents.AGENTS_POST_UPDATE, {post_id: post.id, ...update}, {channel_id: channel.id});
  const hasEnded = `[data-testid="agents.answer.${post.id}"]:has(${TEXT}):not(:has(${CURSOR}))`;
  const timing = await longestFrame(page, hasEnded, async () => {
    tell({control: 'start'});
    const start = Date.now();
    for (let piece = 1; piece <= PIECES; piece++) {
      tell({next: text.slice(0, Math.ceil((text.length * piece) / PIECES))});
      await delay(start + (piece * 1000) / PIECES_A_SECOND - Date.now());
    }
    tell({control: 'end'});
  });
  server.as('ai-bot').delete(post.id);
  return timing;
}
