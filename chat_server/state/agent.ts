import {AGENT_POST_TYPES, type ApprovalStage, CONTROL_SIGNALS, ToolApprovalStage} from '@/constants/agent';
import type {RawPost} from '@/types/post';

import {ApiError} from '../http/errors';
import {store, tell, Voice} from './agent_voice';
import {newId} from './ids';
import {createPost} from './post';
import type {ChatState} from './state';

/** The id is that of the agent's user. */
export type Agent = {
  id: string;
  /** When this is off, each post itself carries all that it shows, as with older versions of the plugin. */
  keepsConversations: boolean;
};

export type Source = {url: string; title: string};
export type ToolRun = {id: string; name: string; input: Record<string, unknown>; result?: string; status: number};
export type Turn = {id: string; reasoning: string; text: string; tools: ToolRun[]; sources: Source[]};

/** Who asked what, and where the answer goes. The message is empty if the user pressed a button. */
type Request = Pick<RawPost, 'channel_id' | 'root_id' | 'user_id' | 'message'>;

/** What an agent does to answer. It ends early when the user stops it. */
export type Performance = (voice: Voice) => Promise<void>;

export type Answer = {
  /** The id of the agent's post. */
  id: string;
  request: Request;
  agentId: string;
  conversationId: string;
  perform: Performance;
  turns: Turn[];
  /** The turns that clients can fetch. What the agent is saying right now reaches them only by events. */
  storedTurns: Turn[];
  stage: ApprovalStage;
  running: AbortController;
  /** Set while the answer waits for the user's decision. Takes the ids of the tools that they accept. */
  decide?: (acceptedIds: string[]) => void;
};

/** Creates the post of the agent's answer. `perform` then fills it. */
export function startAnswer(state: ChatState, agent: Agent, request: Request, perform: Performance): RawPost {
  // A conversation belongs to one user: others who ask in the thread begin their own.
  const earlier = state.answers
    .all()
    .filter(({agentId, request: {user_id: userId}}) => agentId === agent.id && userId === request.user_id)
    .find(({id, request: {root_id: rootId}}) => (rootId || id) === request.root_id);
  const conversationId = earlier?.conversationId ?? newId();
  const post = createPost(state, {
    channel_id: request.channel_id,
    root_id: request.root_id,
    user_id: agent.id,
    type: AGENT_POST_TYPES.LLMBOT,
    props: {
      from_bot: 'true',
      llm_requester_user_id: request.user_id,
      ...(agent.keepsConversations && {conversation_id: conversationId}),
    },
  });
  const answer = state.answers.save({
    id: post.id,
    request,
    agentId: agent.id,
    conversationId,
    perform,
    turns: [],
    storedTurns: [],
    stage: ToolApprovalStage.Done,
    running: new AbortController(),
  });
  play(state, answer).catch(fallSilent);
  return post;
}

export function stopAnswer(answer: Answer): void {
  answer.running.abort();
}

/** Forgets what the agent has said, and lets it answer again. */
export function repeatAnswer(state: ChatState, answer: Answer): void {
  answer.running.abort();
  Object.assign(answer, {turns: [], stage: ToolApprovalStage.Done, running: new AbortController(), decide: undefined});
  store(state, answer);
  play(state, answer).catch(fallSilent);
}

export function decideTools(answer: Answer, stage: ApprovalStage, acceptedIds: string[]): void {
  if (answer.stage !== stage || !answer.decide) {
    throw new ApiError(409, 'agents.nothing_to_decide', 'These tools wait for no decision.');
  }
  answer.decide(acceptedIds);
}

/** Ignores an error: the server has stopped, or the channel is gone. */
function fallSilent(): void {}

async function play(state: ChatState, answer: Answer): Promise<void> {
  const {signal} = answer.running;
  const voice = new Voice(state, answer);
  const giveUp = (error: Error) => voice.write(` Sorry! ${error.message}`);
  tell(state, answer, {control: CONTROL_SIGNALS.START});
  // The second `catch` is for an agent that was stopped: it cannot write its apology either.
  await answer
    .perform(voice)
    .catch(giveUp)
    .catch(() => {});
  // If the answer has been started again meanwhile, the new run finishes it.
  if (answer.running.signal === signal) {
    answer.stage = ToolApprovalStage.Done;
    answer.decide = undefined;
    tell(state, answer, {control: signal.aborted ? CONTROL_SIGNALS.CANCEL : CONTROL_SIGNALS.END});
    store(state, answer);
  }
}
