// Node's own timers go on while a test replaces the global ones.
import {setTimeout as sleep} from 'node:timers/promises';

import {AGENT_ANALYSIS_SUMMARY, ToolApprovalStage} from '@/constants/agent';
import {DAY} from '@/constants/durations';
import type {Agent as ListedAgent, RawAiBot, RawAiThread} from '@/types/agent';

import {answer, summarize} from '../agents';
import {forbidden, found, invalid} from '../http/errors';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {readableChannel, readablePost} from '../state/access';
import {type Answer, decideTools, repeatAnswer, stopAnswer} from '../state/agent';
import {describeConversation, describeTool} from '../state/agent_view';
import {findDirectChannel, openDirectChannel} from '../state/channel';
import {isLive} from '../state/collections';
import {repliesTo} from '../state/post_view';
import {findUserByName} from '../state/user';

/** Rewriting a message takes as long as saying this many words. */
const REWRITING_BEATS = 30;

/** The agents' routes that belong to the server itself. */
export const agentRoutes = [
  route('GET /agents/status', ({state}) => ({available: state.agents.all().length > 0})),
  route('GET /agents', ({state}) => ({
    agents: state.agents.all().map(({id}, index): ListedAgent => ({
      id,
      username: state.users.require(id).username,
      displayName: state.users.require(id).first_name,
      service_type: 'practice',
      is_default: index === 0,
    })),
  })),
  route('POST /posts/rewrite', async ({state, body}) => {
    state.agents.require(body.field('agent_id').text());
    // The pace is in milliseconds per beat: at a pace of 100 the client waits 30 * 100 ms, which
    // is three seconds.
    await sleep(REWRITING_BEATS * state.agentPace);
    return {
      rewritten_text: rewrite(
        body.field('message').text(''),
        body.field('action').text(''),
        body.field('custom_prompt').text(''),
      ),
    };
  }),
];

/** The agents plugin's own routes. */
export const agentPluginRoutes = [
  route('GET /ai_bots', ({state, me}) => ({
    bots: state.agents.all().map(({id}): RawAiBot => {
      const {username, first_name: displayName, last_picture_update: lastIconUpdate = 0} = state.users.require(id);
      return {
        id,
        displayName,
        username,
        lastIconUpdate,
        dmChannelId: findDirectChannel(state, id, me.id)?.id ?? '',
        channelAccessLevel: 0,
        channelIds: null,
        userAccessLevel: 0,
        userIds: null,
        teamIds: null,
      };
    }),
    searchEnabled: false,
    allowUnsafeLinks: false,
  })),
  route('GET /ai_threads', ({state, me}) => {
    // A thread is a live post that starts a conversation in the asker's direct channel with an
    // agent and has at least one reply. A question without a reply is therefore left out.
    const threads = state.agents.all().flatMap(({id}) => {
      return state.postsInChannel
        .of(findDirectChannel(state, id, me.id)?.id ?? '')
        .filter((post) => !post.root_id && isLive(post) && repliesTo(state, post.id).length > 0)
        .map((post): RawAiThread => ({
          id: post.id,
          message: post.message,
          title: post.message.slice(0, 40),
          channel_id: post.channel_id,
          reply_count: repliesTo(state, post.id).length,
          update_at: post.update_at,
        }));
    });
    // The threads are still grouped by agent here, so they are sorted together, the latest change
    // first.
    return threads.sort((a, b) => Number(b.update_at) - Number(a.update_at));
  }),
  route('GET /conversations/:conversationId', (context) => {
    const {state, me, params} = context;
    // The conversation is reached through its answer, whose id is also the id of a post. Reading
    // that post serves as the check that the asker may see the conversation, so it has to come
    // before the description.
    const answered = state.answers.requireWhere(({conversationId}) => conversationId === params.conversationId);
    readablePost(context, answered.id);
    return describeConversation(state, params.conversationId, me.id);
  }),
  route('POST /channel/:channelId/analyze', (context) => {
    const {state, me, body, params, query} = context;
    const channel = readableChannel(context, params.channelId);
    if (body.field('analysis_type').text() !== AGENT_ANALYSIS_SUMMARY) {
      throw invalid('analysis_type');
    }
    const user = found(findUserByName(state, query.text('botUsername')), 'agent');
    // Two channels are in play: the one to be summarized, which the asker must be able to read,
    // and the direct channel with the agent, where the summary is posted. The reply names the post
    // in the latter, so that the client can go there.
    const direct = openDirectChannel(state, me, user);
    const viewedAt = body.field('unreads_only').flag()
      ? state.channelMembers.get(channel.id, me.id)?.last_viewed_at
      : 0;
    // The start is the first of these that gives a time: the date in the request, the last visit
    // if just the unread posts are wanted, or a number of days back. An empty date parses to NaN
    // and falls through, so a request with nothing but 7 days starts at now - 7 * DAY. With none
    // of them the start is 0, and without an end date the range stays open.
    const days = body.field('days').number(0);
    const post = summarize(state, state.agents.require(user.id), {
      channel,
      channel_id: direct.id,
      user_id: me.id,
      since: Date.parse(body.field('since').text('')) || viewedAt || (days && Date.now() - days * DAY),
      until: Date.parse(body.field('until').text('')) || Infinity,
      question: body.field('prompt').text(''),
    });
    return {postid: post.id, channelid: post.channel_id};
  }),

  route('POST /post/:postId/stop', (context) => {
    stopAnswer(ownAnswer(context));
    return OK;
  }),
  route('POST /post/:postId/regenerate', (context) => {
    repeatAnswer(context.state, ownAnswer(context));
    return OK;
  }),
  route('POST /post/:postId/tool_call', (context) => {
    // This route and the next read the same field and differ just in the stage that the decision
    // is for.
    decideTools(ownAnswer(context), ToolApprovalStage.Call, context.body.field('accepted_tool_ids').texts());
    return OK;
  }),
  route('POST /post/:postId/tool_result', (context) => {
    decideTools(ownAnswer(context), ToolApprovalStage.Result, context.body.field('accepted_tool_ids').texts());
    return OK;
  }),
  route('GET /post/:postId/tool_call_private', privateTools),
  route('GET /post/:postId/tool_result_private', privateTools),
  route('POST /post/:postId/loop_in_agent', (context) => {
    const {state, params, query} = context;
    const user = found(findUserByName(state, query.text('botUsername')), 'agent');
    // Unlike the routes above, this one takes any post that the asker may read, because the post
    // is a question to the agent and not yet an answer that belongs to somebody.
    answer(state, state.agents.require(user.id), readablePost(context, params.postId));
    return OK;
  }),
];

type PostContext = Context<'postId'>;

function privateTools(context: PostContext) {
  // An answer can consist of several turns, each with its own tools; the client gets them as one
  // flat list in the order of the turns.
  const tools = ownAnswer(context).turns.flatMap((turn) => turn.tools);
  return tools.map((tool) => describeTool(tool, false));
}

/** Finds an answer that the asker may stop, repeat or decide about: only one to their own question. */
function ownAnswer(context: PostContext): Answer {
  const {state, me, params} = context;
  readablePost(context, params.postId);
  const answered = state.answers.require(params.postId);
  // Being able to read the channel is not enough: in a shared channel, others can see the answer
  // too, but the one who asked is the one who decides about it.
  if (answered.request.user_id !== me.id) {
    throw forbidden();
  }
  return answered;
}

/** The practice agent cannot really write, but each action changes the text in its own way. */
function rewrite(message: string, action: string, prompt: string): string {
  // Line breaks count as white space too, so a text of several paragraphs becomes a single line
  // before any action is applied.
  const tidy = message.trim().replace(/\s+/g, ' ');
  switch (action) {
    case 'shorten':
      // The split looks behind for the mark and so leaves it in place: "It works. Thanks!" becomes
      // "It works.". A text without such a mark comes back whole.
      return tidy.split(/(?<=[.!?])\s/)[0];
    case 'elaborate':
      return `${tidy} Please tell me if you need to know more about it.`;
    case 'custom':
      return tidy ? `${tidy} (${prompt})` : `Here is a text about this: ${prompt}`;
    default:
      // A full stop is added unless the text has an end mark or is empty: "see you  soon" becomes
      // "See you soon.", while "" stays "".
      return tidy.charAt(0).toUpperCase() + tidy.slice(1) + (/[.!?]$/.test(tidy) || !tidy ? '' : '.');
  }
}
