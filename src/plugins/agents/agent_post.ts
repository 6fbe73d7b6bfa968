import {AGENT_POST_TYPES, type ApprovalStage, ToolApprovalStage, ToolCallStatus} from '@/constants/agent';
import {MAX_DRAWN_PARTS} from '@/constants/view';
import type {Annotation, ToolCall} from '@/types/agent';
import type {PostProps} from '@/types/post';
import {safeParseJSON} from '@/utils/json';
import {propsOf} from '@/utils/post';
import {ensureNumber, ensureString, isRecord, isString} from '@/utils/type_tests';

type PostLike = {props?: PostProps | null};

export function isAgentPost({type}: {type: string}): boolean {
  return type === AGENT_POST_TYPES.LLMBOT || type === AGENT_POST_TYPES.LLM_POSTBACK;
}

/** Whether it was this user who asked the agent. */
export function isPostRequester(post: PostLike, userId: string): boolean {
  return userId !== '' && propsOf(post).llm_requester_user_id === userId;
}

/** Whether the post leaves out what its tools were given. Only the user who asked the agent may fetch that. */
export function isToolCallRedacted(post: PostLike): boolean {
  return propsOf(post).pending_tool_call_redacted === 'true';
}

export function getToolApprovalStage(post: PostLike, toolCalls: readonly ToolCall[]): ApprovalStage {
  if (propsOf(post).pending_tool_result === 'true') {
    return ToolApprovalStage.Result;
  }
  const isWaiting = toolCalls.some(({status}) => status === ToolCallStatus.Pending);
  return isWaiting ? ToolApprovalStage.Call : ToolApprovalStage.Done;
}

/** Adds the arguments and results that only the user who asked may fetch. */
export function mergeToolCalls(toolCalls: readonly ToolCall[], privateCalls: readonly ToolCall[] = []): ToolCall[] {
  const rest = new Map(privateCalls.map((call) => [call.id, call]));
  const merged = toolCalls.map((call) => {
    const found = rest.get(call.id);
    rest.delete(call.id);
    return found ? {...call, arguments: found.arguments, result: found.result ?? call.result} : call;
  });
  return [...merged, ...rest.values()];
}

/** Reads tool calls from a list or its JSON text, up to a limit and without broken ones. Undefined if it is neither. */
export function readToolCalls(value: unknown): ToolCall[] | undefined {
  return readList(value, (entry) => {
    const {id, name, result, status} = entry;
    return isString(id)
      ? {
          id,
          name: ensureString(name),
          arguments: entry.arguments ?? undefined,
          result: isString(result) ? result : undefined,
          status: ensureNumber(status),
        }
      : undefined;
  });
}

/** Reads annotations as `readToolCalls` reads tool calls. */
export function readAnnotations(value: unknown): Annotation[] | undefined {
  return readList(value, ({url, title}) => ({url: ensureString(url), title: ensureString(title)}));
}

function readList<T>(value: unknown, read: (entry: Record<string, unknown>) => T | undefined): T[] | undefined {
  const list = safeParseJSON(value);
  return Array.isArray(list)
    ? list
        .slice(0, MAX_DRAWN_PARTS)
        .filter(isRecord)
        .flatMap((entry) => read(entry) ?? [])
    : undefined;
}
