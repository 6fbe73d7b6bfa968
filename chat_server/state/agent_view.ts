// Turns an agent's answers into what the plugin sends to clients.

import type {ContentBlock, RawConversation, RawConversationTurn} from '@/types/agent';

import type {Answer, ToolRun, Turn} from './agent';
import type {ChatState} from './state';

/** Only the user who asked may see the tools' inputs and results, except in a direct conversation. */
export function isPrivate(state: ChatState, answer: Answer): boolean {
  // Only type 'D' is exempt, so a group conversation of type 'G' counts as private just like an
  // open channel.
  return state.channels.require(answer.request.channel_id).type !== 'D';
}

/** A tool as the plugin lists it. */
export function describeTool({id, name, input, result, status}: ToolRun, isRedacted: boolean) {
  const shown = {id, name, description: '', status};
  // A redacted tool keeps its id, name and status, so clients can still list it and ask about it.
  // The test is against undefined, so a tool that returned an empty string still shows a result.
  return isRedacted ? shown : {...shown, arguments: input, ...(result !== undefined && {result})};
}

export function describeConversation(state: ChatState, conversationId: string, viewerId: string): RawConversation {
  // At least one answer has to belong to the conversation, because its owner is read from the
  // first one.
  const answers = state.answers.all().filter((answer) => answer.conversationId === conversationId);
  // Redaction is decided for each answer by who asked for it, so one viewer may see full tools in
  // one answer and bare ones in the next.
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
    // Results leave the assistant's turn and follow it as a turn of role 'tool', tied to their
    // calls by tool_use_id. A turn whose tools have no results, or only hidden ones, gets no such
    // follower.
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

function blocksOf({reasoning, text, tools, sources}: Turn, isRedacted: boolean): ContentBlock[] {
  // A citation spans the whole text of its turn: for a text of 40 characters it runs from 0 to 40.
  const citations = sources.map((source) => ({...source, start_index: 0, end_index: text.length}));
  return [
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
}

/**
 * Indexed by a tool's numeric status, so the order has to match the values of ToolCallStatus.
 */
const STATUS_NAMES = ['pending', 'accepted', 'rejected', 'error', 'success', 'auto_approved'];

function textBlocks(text: string) {
  return text ? [{type: 'text' as const, text}] : [];
}
