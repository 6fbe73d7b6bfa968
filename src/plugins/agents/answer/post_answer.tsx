import {useEffect, useState} from 'react';

import {ToolApprovalStage} from '@/constants/agent';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {useServerUrl} from '@/database/server_context';
import {showSnackBar} from '@/managers/snack_bar';
import type {ToolCall} from '@/types/agent';
import {startDetached} from '@/utils/detached';
import {propsOf} from '@/utils/post';
import {ensureString} from '@/utils/type_tests';

import {
  getToolApprovalStage,
  isPostRequester,
  isToolCallRedacted,
  mergeToolCalls,
  readAnnotations,
  readToolCalls,
} from '../agent_post';
import {fetchPrivateToolCalls} from '../answer_actions';
import {type StreamingState, streamingStore, useStreamingState} from '../streaming';
import {type AnswerProps, AnswerView} from './answer_view';

/** An answer whose text is stored in the post itself, or will be once the agent has ended. */
export function PostAnswer(props: AnswerProps) {
  const {post, currentUserId, isDM} = props;
  const serverUrl = useServerUrl();
  const stream = useStreamingState(serverUrl, post.id);
  const {text, reasoning, toolCalls, annotations} = stream ? joinRounds(stream) : readPost(post);
  const isRequester = isPostRequester(post, currentUserId);
  const stage = getToolApprovalStage(post, toolCalls);
  const isRedacted = isToolCallRedacted(post);
  const asked = isRedacted && isRequester && stage !== ToolApprovalStage.Done ? stage : undefined;
  const privateCalls = usePrivateToolCalls(post.id, asked, toolCalls);
  const isShown = isDM || (isRequester && (!isRedacted || privateCalls !== undefined));
  const round = {
    id: post.id,
    text,
    reasoning,
    toolCalls: mergeToolCalls(toolCalls, privateCalls),
    annotations,
    stage,
    showArguments: isShown,
    showResults: isShown,
  };
  return (
    <AnswerView
      {...props}
      rounds={[round]}
      annotations={annotations}
      stream={stream}
      isRequester={isRequester}
      // An agent that has died would never say that it has ended.
      onStopped={() => streamingStore.endStreaming(serverUrl, post.id)}
    />
  );
}

function readPost(post: AnswerProps['post']) {
  const {reasoning_summary: reasoning, pending_tool_call: toolCalls, annotations} = propsOf(post);
  return {
    text: post.message,
    reasoning: ensureString(reasoning),
    toolCalls: readToolCalls(toolCalls) ?? [],
    annotations: readAnnotations(annotations) ?? [],
  };
}

/** Of the rounds that have ended, only the tool calls and annotations still show. */
function joinRounds({message, reasoning, rounds, toolCalls, annotations}: StreamingState) {
  return {
    text: message,
    reasoning,
    toolCalls: [...rounds.flatMap((round) => round.toolCalls), ...toolCalls],
    annotations: [...rounds.flatMap((round) => round.annotations), ...annotations],
  };
}

/**
 * The arguments and results that a redacted post leaves out. They are fetched when `stage` says that the user has to
 * decide about them, and kept until the post has other tool calls.
 */
function usePrivateToolCalls(
  postId: string,
  stage: 'call' | 'result' | undefined,
  toolCalls: readonly ToolCall[],
): ToolCall[] | undefined {
  const serverUrl = useServerUrl();
  const tools = toolCalls.map(({id}) => id).join();
  const [fetched, setFetched] = useState<{tools: string; toolCalls: ToolCall[]}>();

  useEffect(() => {
    let isWanted = stage !== undefined && tools !== '';
    async function load(kind: 'calls' | 'results') {
      const result = await fetchPrivateToolCalls(serverUrl, postId, kind);
      if (!isWanted) {
        return;
      }
      if ('error' in result) {
        showSnackBar({barType: SNACK_BAR_TYPE.AGENT_FETCH_PRIVATE_ERROR});
      } else {
        setFetched({tools, toolCalls: result.toolCalls});
      }
    }
    if (isWanted) {
      startDetached(load(stage === ToolApprovalStage.Result ? 'results' : 'calls'), 'Fetching private tool data');
    }
    return () => {
      isWanted = false;
    };
  }, [serverUrl, postId, stage, tools]);

  return fetched?.tools === tools ? fetched.toolCalls : undefined;
}
