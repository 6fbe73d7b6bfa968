// Turns a conversation from the plugin into the rounds that make up one answer in it.

import {type ApprovalStage, ToolApprovalStage, ToolCallStatus} from '@/constants/agent';
import type {Annotation, ContentBlock, RawConversation, RawConversationTurn, ToolCall} from '@/types/agent';
import {safeArrayCast} from '@/utils/json';
import {ensureString, isRecord, isString, secureGetFromRecord} from '@/utils/type_tests';

import {readAnnotations} from './agent_post';
import type {AgentRound} from './streaming';

const STATUSES = {
  pending: ToolCallStatus.Pending,
  accepted: ToolCallStatus.Accepted,
  rejected: ToolCallStatus.Rejected,
  error: ToolCallStatus.Error,
  success: ToolCallStatus.Success,
  auto_approved: ToolCallStatus.AutoApproved,
};

type BlockOf<Type extends ContentBlock['type']> = Extract<ContentBlock, {type: Type}>;

/** The agent's turns that make up the answer of this post, oldest first. */
export function buildRoundsFromTurns(conversation: RawConversation, postId: string): AgentRound[] {
  const results = new Map(
    turnsOf(conversation)
      .flatMap((turn) => blocksOf(turn, 'tool_result'))
      .map(({tool_use_id: id, content}) => [id, isString(content) ? content : undefined]),
  );
  return collectResponseTurns(conversation, postId)
    .filter(({role}) => role === 'assistant')
    .map((turn) => ({
      id: turn.id,
      text: blocksOf(turn, 'text')
        .map(({text}) => ensureString(text))
        .join(''),
      reasoning: blocksOf(turn, 'thinking')
        .map(({text}) => ensureString(text))
        .join('\n'),
      toolCalls: blocksOf(turn, 'tool_use').map((use) => toToolCall(use, results.get(use.id))),
      annotations: blocksOf(turn, 'text').flatMap(toAnnotations),
    }));
}

/** What the user who asked the agent still has to decide about this answer. */
export function deriveApprovalStageForPost(conversation: RawConversation, postId: string): ApprovalStage {
  const latest = turnsOf(conversation).findLast((turn) => isAnswer(turn, postId));
  return Object.values(ToolApprovalStage).find((stage) => stage === latest?.approval_state) ?? ToolApprovalStage.Done;
}

/** The turns from the answer's last one back to the question, or to the answer of another post. */
function collectResponseTurns(conversation: RawConversation, postId: string): RawConversationTurn[] {
  const turns = turnsOf(conversation);
  const last = turns.findLastIndex((turn) => isAnswer(turn, postId));
  const isForeign = (turn: RawConversationTurn) =>
    turn.role === 'user' || Boolean(turn.post_id && turn.post_id !== postId);
  const before = turns.slice(0, Math.max(last, 0)).findLastIndex(isForeign);
  return turns.slice(before + 1, last + 1);
}

function isAnswer({post_id: id, role}: RawConversationTurn, postId: string): boolean {
  return id === postId && role === 'assistant';
}

function turnsOf(conversation: RawConversation): RawConversationTurn[] {
  return safeArrayCast(conversation.turns)
    .filter(isRecord)
    .sort((a, b) => a.sequence - b.sequence);
}

function blocksOf<Type extends ContentBlock['type']>(turn: RawConversationTurn, type: Type): BlockOf<Type>[] {
  return safeArrayCast(turn.content)
    .filter(isRecord)
    .filter((block): block is BlockOf<Type> => block.type === type);
}

function toToolCall({id, name, input, status}: BlockOf<'tool_use'>, result?: string): ToolCall {
  return {
    id: ensureString(id),
    name: ensureString(name),
    arguments: input ?? undefined,
    result,
    status: secureGetFromRecord(STATUSES, status ?? '') ?? ToolCallStatus.Pending,
  };
}

function toAnnotations({citations}: BlockOf<'text'>): Annotation[] {
  return readAnnotations(citations) ?? [];
}
