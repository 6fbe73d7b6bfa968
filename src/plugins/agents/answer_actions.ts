import {type RemoteActionOptions, requestAction} from '@/actions/frame';
import type {Client} from '@/client/rest';
import {logError} from '@/utils/log';

import {readToolCalls} from './agent_post';

const OPTIONS: RemoteActionOptions = {log: logError, logoutCheck: 'off'};

export function stopGeneration(serverUrl: string, postId: string) {
  return agentAction('stopGeneration', serverUrl, (client) => client.stopGeneration(postId));
}

export function regenerateResponse(serverUrl: string, postId: string) {
  return agentAction('regenerateResponse', serverUrl, (client) => client.regenerateResponse(postId));
}

/** Lets the accepted tools run, and no others. */
export function submitToolApproval(serverUrl: string, postId: string, acceptedIds: string[]) {
  return agentAction('submitToolApproval', serverUrl, (client) => client.submitToolApproval(postId, acceptedIds));
}

/** Lets the agent use the results of the accepted tools in its next message, and no others. */
export function submitToolResult(serverUrl: string, postId: string, acceptedIds: string[]) {
  return agentAction('submitToolResult', serverUrl, (client) => client.submitToolResult(postId, acceptedIds), {
    log: logError,
    logoutCheck: 'awaited',
  });
}

export function loopInAgent(serverUrl: string, postId: string, botUsername: string) {
  return agentAction('loopInAgent', serverUrl, (client) => client.doLoopInAgent(postId, botUsername));
}

/** What the tools of a redacted post were given, and what they gave. Only the user who asked is told. */
export function fetchPrivateToolCalls(serverUrl: string, postId: string, kind: 'calls' | 'results') {
  return requestAction(
    'fetchPrivateToolCalls',
    serverUrl,
    async (client) => {
      const answer = await (kind === 'calls' ? client.getToolCallPrivate(postId) : client.getToolResultPrivate(postId));
      return {toolCalls: readToolCalls(answer) ?? []};
    },
    {log: logError},
  );
}

function agentAction(
  name: string,
  serverUrl: string,
  request: (client: Client) => Promise<void>,
  options: RemoteActionOptions = OPTIONS,
) {
  return requestAction(
    name,
    serverUrl,
    async (client) => {
      await request(client);
      return {};
    },
    options,
  );
}
