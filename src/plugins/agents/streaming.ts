// What an agent is writing at this moment, by server and post. Nothing of it is stored.

import {EMPTY, throttle, timer} from 'rxjs';

import {CONTROL_SIGNALS, ToolCallStatus} from '@/constants/agent';
import {SECOND} from '@/constants/durations';
import {useObserved} from '@/database/hooks';
import type {AgentPostUpdate, Annotation, ToolCall} from '@/types/agent';
import {logDebug, logWarning} from '@/utils/log';
import {createServerStore} from '@/utils/store';
import {ensureString} from '@/utils/type_tests';

import {readAnnotations, readToolCalls} from './agent_post';

/** One turn of an agent: what it thought and wrote, and the tools that it then called. */
export type AgentRound = {
  id: string;
  text: string;
  reasoning: string;
  toolCalls: ToolCall[];
  annotations: Annotation[];
};

/** The text, reasoning, tool calls and annotations are those of the current round. */
export type StreamingState = Omit<AgentRound, 'id' | 'text'> & {
  message: string;
  generating: boolean;
  /** The agent has begun, and nothing has come yet. */
  precontent: boolean;
  isReasoningLoading: boolean;
  showReasoning: boolean;
  /** The rounds that ended during this stream. */
  rounds: AgentRound[];
  /** The user has stopped the agent: what still comes is ignored. */
  stopped: boolean;
  /** How often the agent has begun a continuation. */
  continueSeq: number;
  /** An edit of the post has come that is newer. It is still to be stored. */
  isOutdated?: boolean;
};

const PACE_MS = 100;

const EMPTY_ROUND = {
  message: '',
  reasoning: '',
  isReasoningLoading: false,
  showReasoning: false,
  toolCalls: [],
  annotations: [],
};

const INITIAL: StreamingState = {
  ...EMPTY_ROUND,
  generating: false,
  precontent: false,
  rounds: [],
  stopped: false,
  continueSeq: 0,
};

const FINAL_STATUSES: readonly number[] = [
  ToolCallStatus.Rejected,
  ToolCallStatus.Error,
  ToolCallStatus.Success,
  ToolCallStatus.AutoApproved,
];

const streams = createServerStore<StreamingState | undefined>(undefined);

/** By post: when the agent last said that it has ended. */
const endTimes = createServerStore(0);

/** Text that comes sooner after the end was sent before it. Later text means that the agent goes on. */
const LATE_MS = SECOND;

export const streamingStore = {
  getStreamingState: (serverUrl: string, postId: string) => streams.of(serverUrl, postId).get(),
  handleWebSocketMessage,

  /** Ignores what still comes, until the agent begins anew or says that it has ended. */
  markStopped(serverUrl: string, postId: string): void {
    change(
      serverUrl,
      postId,
      (state) => state && {...state, stopped: true, generating: false, isReasoningLoading: false},
    );
  },

  endStreaming(serverUrl: string, postId: string): void {
    change(serverUrl, postId, end);
  },

  /** Drops the streamed answer, so that the stored post shows. */
  removePost(serverUrl: string, postId: string): void {
    change(serverUrl, postId, () => undefined);
  },

  markOutdated(serverUrl: string, postId: string): void {
    change(serverUrl, postId, (state) => state && {...state, isOutdated: true});
  },

  /** The same once the edit is stored, unless the agent has begun anew since it came. */
  removeOutdated(serverUrl: string, postId: string): void {
    change(serverUrl, postId, (state) => (state?.isOutdated ? undefined : state));
  },

  removeServer: (serverUrl: string) => streams.removeServer(serverUrl),
};

export function isBusy(stream: StreamingState | undefined): boolean {
  return Boolean(stream && (stream.generating || stream.isReasoningLoading));
}

/**
 * Updates at a limited pace while the agent writes: it may send an event for each word, and drawing all would keep a
 * phone busy. A new beginning shows at once, or the buttons of the next question would show, go, and come back.
 */
export function useStreamingState(serverUrl: string, postId: string): StreamingState | undefined {
  return useObserved(
    () =>
      streams
        .of(serverUrl, postId)
        .observe()
        .pipe(
          throttle((state: StreamingState | undefined) => (isBusy(state) ? timer(PACE_MS) : EMPTY), {
            leading: true,
            trailing: true,
          }),
        ),
    [serverUrl, postId],
  );
}

function change(
  serverUrl: string,
  postId: string,
  next: (state: StreamingState | undefined) => StreamingState | undefined,
): void {
  const stream = streams.of(serverUrl, postId);
  const state = stream.get();
  const changed = next(state);
  if (changed !== state) {
    stream.set(changed);
  }
}

function handleWebSocketMessage(serverUrl: string, update: AgentPostUpdate): void {
  const {post_id: postId, control} = update;
  if (!postId) {
    return;
  }
  const endedAt = endTimes.of(serverUrl, postId);
  if (control === CONTROL_SIGNALS.END || control === CONTROL_SIGNALS.CANCEL) {
    endedAt.set(Date.now());
  } else if (control === CONTROL_SIGNALS.START || control === CONTROL_SIGNALS.CONTINUE) {
    endedAt.set(0);
  }
  const isLate = Boolean(update.next || update.reasoning) && Date.now() - endedAt.get() < LATE_MS;
  if (!isLate) {
    change(serverUrl, postId, (state) => applyUpdate(state, update));
  }
}

function applyUpdate(state: StreamingState | undefined, update: AgentPostUpdate): StreamingState | undefined {
  const {control, tool_call: toolCalls, annotations} = update;
  const [next, reasoning] = [ensureString(update.next), ensureString(update.reasoning)];
  switch (control) {
    case CONTROL_SIGNALS.START:
      return start(state?.isOutdated ? undefined : state);
    case CONTROL_SIGNALS.END:
    case CONTROL_SIGNALS.CANCEL:
      return end(state);
    case CONTROL_SIGNALS.CONTINUE:
      return {...INITIAL, generating: true, precontent: true, continueSeq: (state?.continueSeq ?? 0) + 1};
  }
  if (state?.stopped) {
    logDebug('An event of a stopped agent is ignored', control);
    return state;
  }
  const current = state ?? INITIAL;
  if (control === CONTROL_SIGNALS.REASONING_SUMMARY && reasoning) {
    return {
      ...current,
      reasoning,
      isReasoningLoading: true,
      showReasoning: true,
      generating: false,
      precontent: false,
    };
  }
  if (control === CONTROL_SIGNALS.REASONING_SUMMARY_DONE) {
    // Between its reasoning and its first word the agent is still at work, perhaps with tools.
    const generating = current.generating || current.isReasoningLoading;
    return reasoning
      ? {...current, reasoning, isReasoningLoading: false, showReasoning: true, generating}
      : state && {...state, isReasoningLoading: false, generating};
  }
  if (control === CONTROL_SIGNALS.TOOL_CALL && toolCalls) {
    return takeToolCalls(state, toolCalls);
  }
  if (control === CONTROL_SIGNALS.ANNOTATIONS && annotations) {
    const list = readAnnotations(annotations);
    if (!list) {
      logWarning('An agent sent annotations that are no list, of the length', annotations.length);
      return state;
    }
    return {...current, annotations: list, precontent: false};
  }
  return next ? {...current, message: next, generating: true, precontent: false} : state;
}

/** The start may be sent again after a reconnection. What has come before it stays. */
function start(state: StreamingState = INITIAL): StreamingState {
  const {message, reasoning, toolCalls, annotations, rounds} = state;
  const hasContent =
    message !== '' || reasoning !== '' || [toolCalls, annotations, rounds].some((list) => list.length > 0);
  return {...state, generating: true, stopped: false, precontent: !hasContent};
}

function end(state: StreamingState | undefined): StreamingState | undefined {
  return state && {...state, generating: false, precontent: false, isReasoningLoading: false, stopped: false};
}

function takeToolCalls(state: StreamingState | undefined, text: string): StreamingState | undefined {
  const incoming = readToolCalls(text);
  if (!incoming) {
    // Logs only the length, because what tools are given is private.
    logWarning('An agent sent tool calls that are no list, of the length', text.length);
    return state;
  }
  const current = state ?? INITIAL;
  // Two events may report the end of the same tool call. The second must not open a round of its own.
  const isClosed = ({id}: ToolCall) => current.rounds.some(({toolCalls}) => toolCalls.some((call) => call.id === id));
  const late = incoming.filter(isClosed);
  const rounds = late.length === 0 ? current.rounds : current.rounds.map((round) => updateRound(round, late));
  const toolCalls = mergeToolCallsById(
    current.toolCalls,
    incoming.filter((call) => !isClosed(call)),
  );
  const isResolved = toolCalls.length > 0 && toolCalls.every(({status}) => FINAL_STATUSES.includes(status));
  if (!isResolved) {
    return {...current, rounds, toolCalls, precontent: false};
  }
  const {message, reasoning, annotations} = current;
  const closed = {id: `live-${rounds.length}`, text: message, reasoning, toolCalls, annotations};
  return {...current, ...EMPTY_ROUND, precontent: false, rounds: [...rounds, closed]};
}

function updateRound(round: AgentRound, late: readonly ToolCall[]): AgentRound {
  const calls = new Map(late.map((call) => [call.id, call]));
  return {...round, toolCalls: round.toolCalls.map((call) => calls.get(call.id) ?? call)};
}

/** Replaces the calls that came before by their new state, and appends the new ones. */
function mergeToolCallsById(existing: readonly ToolCall[], incoming: readonly ToolCall[]): ToolCall[] {
  return [...new Map([...existing, ...incoming].map((call) => [call.id, call])).values()];
}
