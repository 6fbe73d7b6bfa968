import {defineMessages, type MessageDescriptor} from 'react-intl';

import {requestAction} from '@/actions/frame';
import {SECOND} from '@/constants/durations';
import {logError, logWarning} from '@/utils/log';
import {newestRun} from '@/utils/newest_run';
import {withTimeLimit} from '@/utils/promises';
import {onServerForgotten} from '@/utils/server_memory';
import {createStore} from '@/utils/store';
import {isString} from '@/utils/type_tests';

type RewriteRequest = {
  message: string;
  /** What to do with the message, such as "shorten". */
  action: string;
  customPrompt: string;
  agentId: string;
};

const TIME_LIMIT = 30 * SECOND;

const errors = defineMessages({
  failed: {
    id: 'ai_rewrite.error.failed',
    defaultMessage: 'An error occurred while rewriting your message. Please try again.',
  },
  invalid: {
    id: 'ai_rewrite.error.invalid',
    defaultMessage: 'Received an invalid response from AI. Please try again.',
  },
  timedOut: {id: 'ai_rewrite.error.timed_out', defaultMessage: 'The AI request timed out. Please try again.'},
});

/** The server whose agent rewrites at present, or an empty text. */
const rewritingServer = createStore('');
const run = newestRun();

onServerForgotten((serverUrl) => {
  if (rewritingServer.get() === serverUrl) {
    cancelRewrite();
  }
});

/** One message at a time is rewritten, whichever page asked for it; that page may close meanwhile. */
export function useRewrite() {
  return {isProcessing: rewritingServer.useValue() !== '', startRewrite, cancelRewrite};
}

/** Calls one of the two functions at the end, unless it is cancelled. `onError` is given what to tell the user. */
async function startRewrite(
  serverUrl: string,
  request: RewriteRequest,
  onSuccess: (text: string) => void,
  onError: (message: MessageDescriptor) => void,
): Promise<void> {
  if (rewritingServer.get()) {
    logWarning('[useRewrite] Rewrite already in progress');
    return;
  }
  rewritingServer.set(serverUrl);
  const isWanted = run.begin();
  const outcome = await rewrite(serverUrl, request);
  if (!isWanted()) {
    return;
  }
  rewritingServer.set('');
  if ('error' in outcome) {
    onError(outcome.error);
  } else {
    onSuccess(outcome.text);
  }
}

function cancelRewrite(): void {
  run.cancel();
  rewritingServer.set('');
}

async function rewrite(
  serverUrl: string,
  request: RewriteRequest,
): Promise<{text: string} | {error: MessageDescriptor}> {
  const answer = requestAction(
    'rewriteMessage',
    serverUrl,
    async (client) => {
      const {message, action, customPrompt, agentId} = request;
      return {text: await client.getRewrittenMessage(message, action, customPrompt, agentId)};
    },
    {log: logError, logoutCheck: 'off'},
  );
  const result = await withTimeLimit(answer, TIME_LIMIT).catch(() => undefined);
  if (!result || 'error' in result) {
    return {error: result ? errors.failed : errors.timedOut};
  }
  const {text} = result;
  return isString(text) && text.trim() ? {text: unquote(text)} : {error: errors.invalid};
}

/** Some agents answer with a JSON text, in which a line break is written "\n". */
function unquote(text: string): string {
  if (!text.startsWith('"') || !text.endsWith('"')) {
    return text;
  }
  try {
    return String(JSON.parse(text));
  } catch {
    return text;
  }
}
