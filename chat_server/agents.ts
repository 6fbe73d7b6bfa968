import {AGENT_POST_TYPES} from '@/constants/agent';
import {WebsocketEvents} from '@/constants/websocket';
import type {RawChannel} from '@/types/channel';
import type {RawPost} from '@/types/post';

import {channelsOf, isConversation} from './state/access';
import {type Agent, type Performance, type Source, startAnswer} from './state/agent';
import type {Voice} from './state/agent_voice';
import {isLive} from './state/collections';
import type {ServerEvent} from './state/events';
import {wordsOf} from './state/mention';
import {createPost} from './state/post';
import {findWords, parseSearch} from './state/search';
import type {ChatState} from './state/state';

const MAX_SOURCES = 3;

/** Words of a question that say nothing about its subject. The search leaves them out. */
const SMALL_WORDS = new Set(
  'a about an and any are can did do does find for give how i in is it me of on or our please search show tell that the there to us was we were what whats when where who why with you'.split(
    ' ',
  ),
);

/** What an agent does when a message matches the pattern. The first match counts. */
const TALENTS: [words: RegExp, (state: ChatState, question: RawPost) => Performance][] = [
  [/\b(fail|error)\b/i, () => fail],
  [/\b(silent|silence)\b/i, () => (voice) => voice.write('One moment, I will just').then(() => voice.fallSilent())],
  [/\b(tasks?|todo|remind)\b/i, (_, {message}) => addTasks(message)],
  [
    /\breport\b/i,
    (_, {message}) =>
      (voice) =>
        voice.write(longReport(Number(/\d{1,2}/.exec(message)?.[0] ?? 12))),
  ],
  [/\b(help|hello|hi|hey)\b/i, () => (voice) => voice.write(HELP)],
];

export const HELP = [
  'I find things in your messages, and say where. You could ask me:',
  '- What is new about the **tablet**?',
  '- Add a **task**: test the search (I ask before I do it)',
  '- Write a **report** of 12 weeks',
  '- **Fail**, please',
  '',
  'In a channel, mention me.',
].join('\n');

/** Lets the agents answer whoever writes to them or mentions them, until the returned function is called. */
export function startAgents(state: ChatState): () => void {
  function listen({name, audience}: ServerEvent): void {
    const post =
      name === WebsocketEvents.POSTED ? state.postsInChannel.of(audience.channel_id ?? '').at(-1) : undefined;
    if (post && !post.type && !state.users.get(post.user_id)?.is_bot) {
      const called = state.agents.all().filter((agent) => isCalled(state, agent, post));
      called.forEach((agent) => answer(state, agent, post));
      if (called.length === 0) {
        remind(state, post);
      }
    }
  }

  state.listeners.add(listen);
  return () => {
    state.listeners.delete(listen);
    state.answers.all().forEach(({running}) => running.abort());
  };
}

/** Answers a message, whether or not it mentions the agent. */
export function answer(state: ChatState, agent: Agent, question: RawPost) {
  const talent = TALENTS.find(([words]) => words.test(question.message))?.[1] ?? search;
  return startAnswer(state, agent, {...question, root_id: question.root_id || question.id}, talent(state, question));
}

/** `question` may be empty. Its words choose among the messages between `since` and `until`. */
type Analysis = {channel: RawChannel; since: number; until: number; question: string};

/** Tells the user, in their direct channel with the agent, what was said in another channel. */
export function summarize(
  state: ChatState,
  agent: Agent,
  {channel, since, until, question, ...place}: Analysis & {channel_id: string; user_id: string},
): RawPost {
  const words = contentWords(question).join(' ');
  const wanted = words && parseSearch(words, {isAnyEnough: true});
  const said = state.postsInChannel
    .of(channel.id)
    .filter((post) => isLive(post) && !post.type && post.message && post.create_at >= since && post.create_at <= until)
    .filter((post) => !wanted || findWords(wanted, post.message));
  return startAnswer(state, agent, {...place, root_id: '', message: ''}, async (voice) => {
    await voice.think(`There are ${said.length} messages. The newest matter most.`);
    await voice.write(`### ${channel.display_name}\n`);
    await (said.length > 0
      ? quote(state, voice, said.slice(-MAX_SOURCES))
      : voice.write(wanted ? `Nobody wrote about ${words}.` : 'Nothing was written in this time.'));
  });
}

function isCalled(state: ChatState, {id}: Agent, post: RawPost): boolean {
  return isConversation(state.channels.require(post.channel_id))
    ? state.channelMembers.has(post.channel_id, id)
    : wordsOf(post.message).has(`@${state.users.require(id).username}`);
}

/**
 * Tells somebody who goes on in an agent's thread that the agent answers only when it is mentioned. Each thread gets
 * this once.
 */
function remind(state: ChatState, post: RawPost): void {
  const thread = state.repliesInThread.of(post.root_id);
  const spoken = thread.find(({type}) => type === AGENT_POST_TYPES.LLMBOT);
  const agent = state.users.get(spoken?.user_id ?? '');
  if (!agent || thread.some(({type}) => type === AGENT_POST_TYPES.AGENT_MENTION_REMINDER)) {
    return;
  }
  createPost(state, {
    channel_id: post.channel_id,
    root_id: post.root_id,
    user_id: agent.id,
    type: AGENT_POST_TYPES.AGENT_MENTION_REMINDER,
    message: `Mention @${agent.username} to get an answer.`,
    props: {
      from_bot: 'true',
      bot_username: agent.username,
      bot_display_name: agent.first_name,
      target_post_id: post.id,
    },
  });
}

const fail: Performance = async (voice) => {
  await voice.think('They want to see me fail. That is easy.');
  await voice.write('The first part went well, and then');
  throw new Error('The service behind me did not answer. Please try again later.');
};

function addTasks(message: string): Performance {
  const title = /:\s*(.+)/.exec(message)?.[1] ?? 'Have a look at this';
  return async (voice) => {
    await voice.think('This changes something, so they should agree first.');
    await voice.write('I can do that. May I?');
    const results = await voice.use([
      {name: 'create_task', input: {title, priority: 'normal'}, work: () => JSON.stringify({id: 17, title})},
      {name: 'set_reminder', input: {in_hours: 24}, work: () => 'You will be reminded tomorrow.'},
    ]);
    await voice.write(
      results.length > 0
        ? `Done. This is what I got back:\n${results.map((result) => `- ${result}`).join('\n')}`
        : 'As you like. There is nothing that I could tell you about it.',
    );
  };
}

/** Looks for the question's words in what the asker may read. */
function search(state: ChatState, question: RawPost): Performance {
  const names = state.agents.all().map(({id}) => `@${state.users.require(id).username}`);
  const words = contentWords(question.message).filter((word) => !names.includes(word));
  return async (voice) => {
    if (words.length === 0) {
      await voice.write(HELP);
      return;
    }
    await voice.think(`They ask about ${words.join(', ')}. I should look into the messages.`);
    let found: RawPost[] = [];
    await voice.look('search_messages', {query: words.join(' ')}, () => {
      found = findPosts(state, question, words);
      return JSON.stringify(found.map(({id, message}) => ({id, message})));
    });
    if (found.length === 0) {
      await voice.write(`I have found nothing about ${words.map((word) => `**${word}**`).join(', ')}.\n\n${HELP}`);
      return;
    }
    await voice.write('This is what your colleagues say:\n\n');
    await quote(state, voice, found);
  };
}

const contentWords = (text: string) => [...wordsOf(text)].filter((word) => !SMALL_WORDS.has(word));

function quote(state: ChatState, voice: Voice, posts: RawPost[]): Promise<void> {
  const sources = posts.map((post) => sourceOf(state, post));
  const lines = posts.map(({user_id: userId, message}, index) => {
    const [line] = message.replace(/^#+ /, '').split('\n');
    return `- **${state.users.require(userId).first_name}** wrote: ${line} [](${sources[index].url}?view=citation)`;
  });
  return voice.write(lines.join('\n'), sources);
}

function findPosts(state: ChatState, question: RawPost, words: string[]): RawPost[] {
  const wanted = parseSearch(words.join(' '), {isAnyEnough: true});
  return channelsOf(state, question.user_id)
    .flatMap(({id}) => state.postsInChannel.of(id))
    .filter((post) => isLive(post) && !post.type && post.id !== question.id && !state.agents.get(post.user_id))
    .map((post) => ({post, hits: findWords(wanted, post.message)?.length ?? 0}))
    .filter(({hits}) => hits > 0)
    .sort((a, b) => b.hits - a.hits || b.post.create_at - a.post.create_at)
    .slice(0, MAX_SOURCES)
    .map(({post}) => post);
}

function sourceOf(state: ChatState, post: RawPost): Source {
  const channel = state.channels.require(post.channel_id);
  const team = state.teams.get(channel.team_id) ?? state.teams.all()[0];
  const author = state.users.require(post.user_id).first_name;
  const place = isConversation(channel) ? 'in a direct message' : `in ${channel.display_name}`;
  return {url: `${state.config.SiteURL}/${team.name}/pl/${post.id}`, title: `${author} ${place}`};
}

/** Each section has about 125 words, a table and a piece of code. */
export function longReport(sections: number): string {
  return Array.from({length: sections}, (_, index) => sectionOf(index + 1)).join('\n\n');
}

function sectionOf(number: number): string {
  const sentence = `In week ${number} the team looked at **${number * 7} reports** and answered each of them within a day.`;
  return [
    `## Week ${number}`,
    Array(4).fill(sentence).join(' '),
    [
      '| Area | Reports | Open |',
      '|---|---:|---:|',
      `| Search | ${number * 3} | 1 |`,
      `| Calls | ${number * 4} | 2 |`,
    ].join('\n'),
    [
      '```ts',
      `export function week${number}() {`,
      `  return reports.filter((report) => report.week === ${number});`,
      '}',
      '```',
    ].join('\n'),
    ['1. Thank everybody who wrote', '2. Look at what is still open', '3. Tell support what has changed'].join('\n'),
  ].join('\n\n');
}
