// Node's own timers go on while a test replaces the global ones.
import {setTimeout as sleep} from 'node:timers/promises';

import {type ApprovalStage, CONTROL_SIGNALS, ToolApprovalStage, ToolCallStatus} from '@/constants/agent';
import {WebsocketEvents} from '@/constants/websocket';
import type {AgentPostUpdate} from '@/types/agent';
import type {PostProps} from '@/types/post';

import type {Answer, Source, ToolRun, Turn} from './agent';
import {describeTool, isPrivate} from './agent_view';
import {publish} from './events';
import {newId} from './ids';
import {updatePost} from './post';
import type {ChatState} from './state';

/** How an agent speaks. Each method resolves once it has been said, and rejects when the user has stopped the agent. */
export class Voice {
  private readonly state: ChatState;
  private readonly answer: Answer;
  private readonly signal: AbortSignal;

  constructor(state: ChatState, answer: Answer) {
    this.state = state;
    this.answer = answer;
    // The signal is taken once, when the voice is made, so a voice belongs to one run of the
    // answer.
    this.signal = answer.running.signal;
  }

  async think(text: string): Promise<void> {
    // Reasoning starts a turn of its own, unless the last turn is still empty and can be used.
    const turn = this.newTurn();
    await this.spell(text, (reasoning) => {
      turn.reasoning = reasoning;
      this.tell({control: CONTROL_SIGNALS.REASONING_SUMMARY, reasoning});
    });
    this.tell({control: CONTROL_SIGNALS.REASONING_SUMMARY_DONE, reasoning: text});
  }

  async write(text: string, sources: Source[] = []): Promise<void> {
    const turn = this.openTurn();
    // Text written earlier in the same turn is kept. After 'One. ', writing 'Two.' sends 'One.
    // Two.', since clients get the full text of the turn and not the new piece.
    const before = turn.text;
    await this.spell(text, (written) => {
      turn.text = before + written;
      this.tell({next: turn.text});
    });
    // Annotations wait until the text is complete, because end_index is its final length. A source
    // may bring its own start_index and end_index, which win over the defaults, but index is
    // always the position in the list.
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
    // The turn holds this very object, so the later Object.assign also changes what tellTools
    // reads from the turn.
    this.openTurn().tools.push(tool);
    this.tellTools();
    await this.pause(10);
    Object.assign(tool, {status: ToolCallStatus.AutoApproved, result: work()});
    this.tellTools();
    // What the agent says next belongs after the tool, so it must not be added to the turn that
    // called it.
    this.newTurn();
  }

  /**
   * Runs the tools that the user accepts, and returns the results that may be used. Where others read along, the user
   * has to accept each result too.
   */
  async use(calls: {name: string; input: Record<string, unknown>; work: () => string}[]): Promise<string[]> {
    // Each tool is kept beside its work, because the work is a function and has no place in a turn
    // that gets cloned and sent.
    const runs = calls.map(({name, input, work}) => ({
      work,
      tool: {id: newId(), name, input, status: ToolCallStatus.Pending} as ToolRun,
    }));
    this.openTurn().tools.push(...runs.map(({tool}) => tool));
    this.tellTools();
    // Nothing runs before this resolves with the ids that the user accepted. An id that is missing
    // from the list counts as rejected.
    const accepted = await this.ask(ToolApprovalStage.Call);
    for (const {tool, work} of runs) {
      if (accepted.includes(tool.id)) {
        Object.assign(tool, {status: ToolCallStatus.Success, result: work()});
      } else {
        tool.status = ToolCallStatus.Rejected;
      }
    }
    // Rejected tools have no result and drop out here, so the user is not asked about them again.
    const done = runs.filter(({tool}) => tool.result !== undefined);
    this.tellTools();
    // The second question is asked only outside direct conversations and only if something ran.
    // Otherwise the accepted calls also decide which results may be used. With calls a and b
    // accepted and only a's result shared, the caller gets a's result alone.
    const shared =
      done.length > 0 && isPrivate(this.state, this.answer) ? await this.ask(ToolApprovalStage.Result) : accepted;
    this.newTurn();
    return done.flatMap(({tool}) => (shared.includes(tool.id) ? (tool.result ?? []) : []));
  }

  async pause(beats: number): Promise<void> {
    // The pace is in milliseconds: at a pace of 20, ten beats last 200. Stopping the agent rejects
    // the sleep at once, and ref: false keeps a waiting agent from holding the process open.
    await sleep(this.state.agentPace * beats, undefined, {signal: this.signal, ref: false});
  }

  /** Says nothing any more, like an agent whose service has died. */
  async fallSilent(): Promise<void> {
    // This promise has no way to resolve. It ends only by rejecting when the user stops the agent.
    await new Promise((_, reject) => {
      this.signal.addEventListener('abort', reject);
    });
  }

  private async ask(stage: ApprovalStage): Promise<string[]> {
    const {answer, state, signal} = this;
    // The stage is set before the answer is stored, because store reads it to mark a post that
    // waits for results. The resolver is also in place before clients hear END, so a quick
    // decision finds it.
    answer.stage = stage;
    const decision = new Promise<string[]>((resolve, reject) => {
      answer.decide = resolve;
      // Stopping the agent while it waits for a decision rejects the promise, and the caller goes
      // no further.
      signal.addEventListener('abort', reject);
    });
    this.tell({control: CONTROL_SIGNALS.END});
    store(state, answer);
    const ids = await decision;
    // Clearing the resolver and storing the Done stage comes before the agent goes on, so that the
    // stored answer no longer waits for a decision.
    answer.decide = undefined;
    answer.stage = ToolApprovalStage.Done;
    store(state, answer);
    const keepsConversations = state.agents.require(answer.agentId).keepsConversations;
    this.tell({control: keepsConversations ? CONTROL_SIGNALS.CONTINUE : CONTROL_SIGNALS.START});
    return ids;
  }

  private async spell(text: string, say: (sofar: string) => void): Promise<void> {
    // Words are sent with the white space behind them, and each call passes everything so far. 'Go
    // on now' is said as 'Go ', 'Go on ' and 'Go on now'. An empty text says nothing.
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
    // An empty last turn is used again, so calls that each begin or close a turn don't leave blank
    // ones between them.
    if (last && !last.text && !last.reasoning && last.tools.length === 0) {
      return last;
    }
    const turn = {id: newId(), reasoning: '', text: '', tools: [], sources: []};
    this.answer.turns.push(turn);
    return turn;
  }

  private tellTools(): void {
    // The whole channel gets the same event, so outside direct conversations even the user who
    // asked gets the redacted list here. It holds the tools of the last turn only.
    const isRedacted = isPrivate(this.state, this.answer);
    const tools = this.openTurn().tools.map((tool) => describeTool(tool, isRedacted));
    this.tell({control: CONTROL_SIGNALS.TOOL_CALL, tool_call: JSON.stringify(tools)});
  }

  private tell(update: AgentPostUpdate): void {
    // Checked before publishing, so a stopped agent sends no further update even if it was not
    // pausing at that moment.
    this.signal.throwIfAborted();
    tell(this.state, this.answer, update);
  }
}

export function tell(state: ChatState, {id, request}: Answer, update: AgentPostUpdate): void {
  publish(state, WebsocketEvents.AGENTS_POST_UPDATE, {post_id: id, ...update}, {channel_id: request.channel_id});
}

/** Stores what the agent has said so far, so that whoever opens the channel later sees it. */
export function store(state: ChatState, answer: Answer): void {
  const post = state.posts.require(answer.id);
  // The copy is deep because turns and their tools are changed in place. What the agent says
  // afterwards stays out of storedTurns until the next call.
  answer.storedTurns = structuredClone(answer.turns);
  const {conversation_id, from_bot, llm_requester_user_id} = post.props;
  // The post shows the last turn that has text, so a tool call at the end does not blank the
  // message.
  const message = answer.turns.findLast(({text}) => text)?.text ?? '';
  const props: PostProps = {from_bot, llm_requester_user_id};
  // With a conversation id, the post carries only the message and that id, and an event tells
  // clients that the conversation has changed. Without one, the reasoning, tools and sources have
  // to go into the props below.
  if (conversation_id) {
    updatePost(state, post, {message, props: {...props, conversation_id}});
    const audience = {channel_id: post.channel_id};
    publish(state, WebsocketEvents.AGENTS_CONVERSATION_UPDATED, {conversation_id}, audience);
    return;
  }
  const tools = answer.turns.flatMap((turn) => turn.tools);
  const sources = answer.turns.flatMap((turn) => turn.sources);
  const isRedacted = isPrivate(state, answer);
  // These props are put together afresh each time from the current stage and turns, so a mark such
  // as pending_tool_result is left out once its stage has passed.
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
