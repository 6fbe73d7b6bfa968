import {useLayoutEffect, useMemo, useRef} from 'react';

import {ToolApprovalStage} from '@/constants/agent';
import {useServerUrl} from '@/database/server_context';
import type {Annotation} from '@/types/agent';
import {startDetached} from '@/utils/detached';

import {isPostRequester} from '../agent_post';
import {type ConversationState, refetchConversation, useConversation} from '../conversation';
import {buildRoundsFromTurns, deriveApprovalStageForPost} from '../rounds';
import {type AgentRound, isBusy, type StreamingState, streamingStore, useStreamingState} from '../streaming';
import {type AnswerProps, AnswerView} from './answer_view';

/** An answer that is kept in the plugin's conversation, not in the post. Adds what the agent is still writing. */
export function ConversationAnswer({conversationId, ...props}: AnswerProps & {conversationId: string}) {
  const {post, currentUserId, isDM} = props;
  const serverUrl = useServerUrl();
  const stream = useStreamingState(serverUrl, post.id);
  const state = useConversation(serverUrl, conversationId);
  const {conversation, loading, hasFailed} = state;
  const stored = useMemo(
    () => (conversation ? buildRoundsFromTurns(conversation, post.id) : []),
    [conversation, post.id],
  );
  useHandover(conversationId, {postId: post.id, stream, state, hasRounds: stored.length > 0});

  const live = stream ? roundsOf(stream) : [];
  const written = [...stored.filter((round) => !live.some((other) => isSame(other, round))), ...live];
  // Offline, or when the plugin has lost the answer, only the post's own text is known.
  const rounds = written.length > 0 || stream ? written : [textOnly(post.id, post.message)];
  const stage = conversation && live.length === 0 ? deriveApprovalStageForPost(conversation, post.id) : undefined;
  const isRequester = conversation
    ? conversation.user_id === currentUserId && currentUserId !== ''
    : isPostRequester(post, currentUserId);

  return (
    <AnswerView
      {...props}
      rounds={rounds.map((round, index) => ({
        ...round,
        stage: (index === rounds.length - 1 && !isBusy(stream) && stage) || ToolApprovalStage.Done,
        showArguments: isDM || round.toolCalls.some((call) => call.arguments !== undefined),
        showResults: isDM || round.toolCalls.some((call) => call.result !== undefined),
      }))}
      annotations={withoutRepeats(rounds.flatMap(({annotations}) => annotations))}
      stream={stream}
      isRequester={isRequester}
      hasFailedToLoad={hasFailed && !loading && !stream?.generating}
      onStopped={() => streamingStore.markStopped(serverUrl, post.id)}
      beforeRegenerate={() => streamingStore.removePost(serverUrl, post.id)}
    />
  );
}

type Handover = {postId: string; stream?: StreamingState; state: ConversationState; hasRounds: boolean};

/**
 * Fetches the conversation whenever the agent ends or begins a continuation. The streamed text stays until the
 * conversation holds it. This is a layout effect, or the text would be gone for one frame in between.
 */
function useHandover(conversationId: string, {postId, stream, state, hasRounds}: Handover): void {
  const serverUrl = useServerUrl();
  const generating = Boolean(stream?.generating);
  const continueSeq = stream?.continueSeq ?? 0;
  const before = useRef({generating, continueSeq});
  const isOver = stream !== undefined && !isBusy(stream) && hasRounds && !state.loading && !state.hasFailed;

  useLayoutEffect(() => {
    const hasEnded = before.current.generating && !generating;
    const hasContinued = continueSeq > before.current.continueSeq;
    before.current = {generating, continueSeq};
    if (hasEnded || hasContinued) {
      startDetached(refetchConversation(serverUrl, conversationId), 'Fetching a conversation');
    } else if (isOver) {
      streamingStore.removePost(serverUrl, postId);
    }
  }, [serverUrl, conversationId, postId, generating, continueSeq, isOver]);
}

function roundsOf(stream: StreamingState): AgentRound[] {
  const {rounds, message, reasoning, toolCalls, annotations, generating, precontent} = stream;
  const hasContent = message !== '' || reasoning !== '' || toolCalls.length > 0 || annotations.length > 0;
  return hasContent || (generating && !precontent)
    ? [...rounds, {id: 'live', text: message, reasoning, toolCalls, annotations}]
    : rounds;
}

/** The stored conversation may already hold a round, or its beginning, while that is still being streamed. */
function isSame(streamed: AgentRound, stored: AgentRound): boolean {
  return (
    (stored.text !== '' && streamed.text.startsWith(stored.text)) ||
    streamed.toolCalls.some(({id}) => stored.toolCalls.some((call) => call.id === id))
  );
}

function textOnly(id: string, text: string): AgentRound {
  return {id, text, reasoning: '', toolCalls: [], annotations: []};
}

/** Several rounds may have an annotation for the same page. */
function withoutRepeats(annotations: readonly Annotation[]): Annotation[] {
  const seen = new Set<string>();
  return annotations.filter(({url}) => {
    const isNew = !url || !seen.has(url);
    seen.add(url);
    return isNew;
  });
}
