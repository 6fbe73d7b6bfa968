// Node's own timers, which a test's fake ones leave alone.
import {setTimeout as sleep} from 'node:timers/promises';

import {
  AGENT_POST_TYPES,
  type ApprovalStage,
  CONTROL_SIGNALS,
  ToolApprovalStage,
  ToolCallStatus,
} from '@/constants/agents';
import {WebsocketEvents} from '@/constants/websocket';
import type {AgentPostUpdate, ContentBlock, RawConversation, RawConversationTurn} from '@/types/agent';
import type {PostProps, RawPost} from '@/types/post';

import {ApiError} from '../http/errors';
import {publish} from './events';
import {newId} from './ids';
import {createPost, updatePost} from './post';
import type {ChatState} from './state';

/** The id is that of the agent's user. */
export type Agent = {
  id: string;
  /** Off, its posts carry all that they show, as those of older plugins do. */
  keepsConversations: boolean;
};

export type Source = {url: string; title: string};
type ToolRun = {id: string; name: string; input: Record<string, unknown>; result?: string; status: number};
type Turn = {id: string; reasoning: string; text: string; tools: ToolRun[]; sources: Source[]};

/** Who asked what, and where the answer goes. The message is empty where a button asked. */
type Request = Pick<RawPost, 'channel_id' | 'root_id' | 'user_id' | 'message'>;

/** What an agent does to answer. It ends early when the user stops it. */
export type Performance = (voice: Voice) => Promise<void>;

export type Answer = {
  /** That of the agent's post. */
  id: string;
  request: Request;
  agentId: string;
  conversationId: string;
  perform: Performance;
  turns: Turn[];
  /** Those that can be fetched. What the agent is saying comes by events alone. */
  storedTurns: Turn[];
  stage: ApprovalStage;
  running: AbortController;
  /** Takes the ids of the tools that the user has accepted, while the answer waits for them. */
  decide?: (acceptedIds: string[]) => void;
};

/** Posts the agent's answer, which then writes itself. */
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

/** What was said is forgotten, and said anew. */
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

/** What the tools were given and gave is told only to the user who asked, except in a direct conversation. */
function isPrivate(state: ChatState, answer: Answer): boolean {
  return state.channels.require(answer.request.channel_id).type !== 'D';
}

/** A tool as the plugin lists it. */
export function describeTool({id, name, input, result, status}: ToolRun, isRedacted: boolean) {
  const shown = {id, name, description: '', status};
  return isRedacted ? shown : {...shown, arguments: input, ...(result !== undefined && {result})};
}

export function describeConversation(state: ChatState, conversationId: string, viewerId: string): RawConversation {
  const answers = state.answers.all().filter((answer) => answer.conversationId === conversationId);
  const turns = answers.flatMap((answer) =>
    turnsOf(answer, isPrivate(state, answer) && answer.request.user_id !== viewerId),
  );
  return {
    user_id: answers[0].request.user_id,
    turns: turns.map((turn, index) => ({...turn, sequence: index + 1})),
  };
}

function turnsOf(answer: Answer, isRedacted: boolean): Omit<RawConversationTurn, 'sequence'>[] {
  const {request, storedTurns: turns, stage} = answer;
  const asked = {id: `${answer.id}q`, role: 'user', content: textBlocks(request.message)};
  const said = turns.flatMap((turn) => {
    const results = turn.tools.flatMap(({id, result}): ContentBlock[] =>
      result === undefined || isRedacted ? [] : [{type: 'tool_result', tool_use_id: id, content: result}],
    );
    const spoken = {
      id: turn.id,
      role: 'assistant',
      post_id: answer.id,
      content: blocksOf(turn, isRedacted),
      ...(turn === turns.at(-1) && {approval_state: stage}),
    };
    return results.length > 0 ? [spoken, {id: `${turn.id}r`, role: 'tool', content: results}] : [spoken];
  });
  return [asked, ...said];
}

function blocksOf({reasoning, text, tools, sources}: Turn, isRedacted: boolean): ContentBlock[] | null {
  const citations = sources.map((source) => ({...source, start_index: 0, end_index: text.length}));
  const blocks: ContentBlock[] = [
    ...(reasoning ? [{type: 'thinking' as const, text: reasoning, signature: ''}] : []),
    ...textBlocks(text).map((block) => ({...block, ...(citations.length > 0 && {citations})})),
    ...tools.map(({id, name, input, status}) => ({
      type: 'tool_use' as const,
      id,
      name,
      ...(!isRedacted && {input}),
      status: STATUS_NAMES[status],
    })),
  ];
  return blocks.length > 0 ? blocks : null;
}

const STATUS_NAMES = ['pending', 'accepted', 'rejected', 'error', 'success', 'auto_approved'];

function textBlocks(text: string) {
  return text ? [{type: 'text' as const, text}] : [];
}

/** The server has stopped, or the channel is gone. */
function fallSilent(): void {}

async function play(state: ChatState, answer: Answer): Promise<void> {
  const {signal} = answer.running;
  const voice = new Voice(state, answer);
  const giveUp = (error: Error) => voice.write(` Sorry! ${error.message}`);
  tell(state, answer, {control: CONTROL_SIGNALS.START});
  // Who has been stopped cannot say sorry either.
  await answer
    .perform(voice)
    .catch(giveUp)
    .catch(() => {});
  // A repetition has begun meanwhile, and speaks for itself.
  if (answer.running.signal === signal) {
    answer.stage = ToolApprovalStage.Done;
    answer.decide = undefined;
    tell(state, answer, {control: signal.aborted ? CONTROL_SIGNALS.CANCEL : CONTROL_SIGNALS.END});
    store(state, answer);
  }
}

/** How an agent speaks. Each method resolves once it has been said, and rejects when the user has stopped the agent. */
export class Voice {
  private readonly state: ChatState;
  private readonly answer: Answer;
  private readonly signal: AbortSignal;

  constructor(state: ChatState, answer: Answer) {
    this.state = state;
    this.answer = answer;
    this.signal = answer.running.signal;
  }

  async think(text: string): Promise<void> {
    const turn = this.newTurn();
    await this.spell(text, (reasoning) => {
      turn.reasoning = reasoning;
      this.tell({control: CONTROL_SIGNALS.REASONING_SUMMARY, reasoning});
    });
    this.tell({control: CONTROL_SIGNALS.REASONING_SUMMARY_DONE, reasoning: text});
  }

  async write(text: string, sources: Source[] = []): Promise<void> {
    const turn = this.openTurn();
    const before = turn.text;
    await this.spell(text, (written) => {
      turn.text = before + written;
      this.tell({next: turn.text});
    });
    if (sources.length > 0) {
      turn.sources = sources;
      const annotations = sources.map((source, index) => ({
        type: 'url_citation',
        start_index: 0,
        end_index: turn.text.length,
        ...source,
        index,
      }));
      this.tell({control: CONTROL_SIGNALS.ANNOTATIONS, annotations: JSON.stringify(annotations)});
    }
  }

  /** Runs a harmless tool without asking. */
  async look(name: string, input: Record<string, unknown>, work: () => string): Promise<void> {
    const tool: ToolRun = {id: newId(), name, input, status: ToolCallStatus.Accepted};
    this.openTurn().tools.push(tool);
    this.tellTools();
    await this.pause(10);
    Object.assign(tool, {status: ToolCallStatus.AutoApproved, result: work()});
    this.tellTools();
    this.newTurn();
  }

  /**
   * Runs those of the tools that the user accepts. Gives the results that may be used: where others read along, the user
   * decides about these too.
   */
  async use(calls: {name: string; input: Record<string, unknown>; work: () => string}[]): Promise<string[]> {
    const runs = calls.map(({name, input, work}) => ({
      work,
      tool: {id: newId(), name, input, status: ToolCallStatus.Pending} as ToolRun,
    }));
    this.openTurn().tools.push(...runs.map(({tool}) => tool));
    this.tellTools();
    const accepted = await this.ask(ToolApprovalStage.Call);
    for (const {tool, work} of runs) {
      if (accepted.includes(tool.id)) {
        Object.assign(tool, {status: ToolCallStatus.Success, result: work()});
      } else {
        tool.status = ToolCallStatus.Rejected;
      }
    }
    const done = runs.filter(({tool}) => tool.result !== undefined);
    this.tellTools();
    const shared =
      done.length > 0 && isPrivate(this.state, this.answer) ? await this.ask(ToolApprovalStage.Result) : accepted;
    this.newTurn();
    return done.flatMap(({tool}) => (shared.includes(tool.id) ? (tool.result ?? []) : []));
  }

  async pause(beats: number): Promise<void> {
    await sleep(this.state.agentPace * beats, undefined, {signal: this.signal, ref: false});
  }

  /** Says nothing any more, like an agent whose service has died. */
  async fallSilent(): Promise<void> {
    await new Promise((_, reject) => {
      this.signal.addEventListener('abort', reject);
    });
  }

  private async ask(stage: ApprovalStage): Promise<string[]> {
    const {answer, state, signal} = this;
    answer.stage = stage;
    const decision = new Promise<string[]>((resolve, reject) => {
      answer.decide = resolve;
      signal.addEventListener('abort', reject);
    });
    this.tell({control: CONTROL_SIGNALS.END});
    store(state, answer);
    const ids = await decision;
    answer.decide = undefined;
    answer.stage = ToolApprovalStage.Done;
    store(state, answer);
    const keepsConversations = state.agents.require(answer.agentId).keepsConversations;
    this.tell({control: keepsConversations ? CONTROL_SIGNALS.CONTINUE : CONTROL_SIGNALS.START});
    return ids;
  }

  private async spell(text: string, say: (sofar: string) => void): Promise<void> {
    for (const {index, 0: word} of text.matchAll(/\S+\s*/g)) {
      await this.pause(1);
      say(text.slice(0, index + word.length));
    }
  }

  private openTurn(): Turn {
    return this.answer.turns.at(-1) ?? this.newTurn();
  }

  private newTurn(): Turn {
    const last = this.answer.turns.at(-1);
    if (last && !last.text && !last.reasoning && last.tools.length === 0) {
      return last;
    }
    const turn = {id: newId(), reasoning: '', text: '', tools: [], sources: []};
    this.answer.turns.push(turn);
    return turn;
  }

  private tellTools(): void {
    const isRedacted = isPrivate(this.state, this.answer);
    const tools = this.openTurn().tools.map((tool) => describeTool(tool, isRedacted));
    this.tell({control: CONTROL_SIGNALS.TOOL_CALL, tool_call: JSON.stringify(tools)});
  }

  private tell(update: AgentPostUpdate): void {
    this.signal.throwIfAborted();
    tell(this.state, this.answer, update);
  }
}

function tell(state: ChatState, {id, request}: Answer, update: AgentPostUpdate): void {
  publish(state, WebsocketEvents.AGENTS_POST_UPDATE, {post_id: id, ...update}, {channel_id: request.channel_id});
}

/** From now on whoever opens the channel sees what has been said so far. */
function store(state: ChatState, answer: Answer): void {
  const post = state.posts.require(answer.id);
  answer.storedTurns = structuredClone(answer.turns);
  const {conversation_id, from_bot, llm_requester_user_id} = post.props;
  const message = answer.turns.findLast(({text}) => text)?.text ?? '';
  const props: PostProps = {from_bot, llm_requester_user_id};
  if (conversation_id) {
    updatePost(state, post, {message, props: {...props, conversation_id}});
    const audience = {channel_id: post.channel_id};
    publish(state, WebsocketEvents.AGENTS_CONVERSATION_UPDATED, {conversation_id}, audience);
    return;
  }
  const tools = answer.turns.flatMap((turn) => turn.tools);
  const sources = answer.turns.flatMap((turn) => turn.sources);
  const isRedacted = isPrivate(state, answer);
  updatePost(state, post, {
    message,
    props: {
      ...props,
      ...(answer.turns[0]?.reasoning && {reasoning_summary: answer.turns[0].reasoning}),
      ...(tools.length > 0 && {pending_tool_call: JSON.stringify(tools.map((tool) => describeTool(tool, isRedacted)))}),
      ...(tools.length > 0 && isRedacted && {pending_tool_call_redacted: 'true'}),
      ...(answer.stage === ToolApprovalStage.Result && {pending_tool_result: 'true'}),
      ...(sources.length > 0 && {annotations: JSON.stringify(sources)}),
    },
  });
}
