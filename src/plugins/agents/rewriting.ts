import {useEffect} from 'react';
import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

import {requestAction} from '@/actions/frame';
import {buildDraftKey, type DraftPlace} from '@/actions/local/draft_change';
import {changeText, withText} from '@/actions/local/draft_text';
import {SECOND} from '@/constants/durations';
import {showAlert} from '@/platform/alerts';
import type {RewriteRequest} from '@/types/agent';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {logError} from '@/utils/log';
import {type MarkedText, rewriteMarkedText} from '@/utils/marked_text';
import {perServer} from '@/utils/per_server';
import {withTimeLimit} from '@/utils/promises';
import {createServerStore} from '@/utils/store';
import {isString} from '@/utils/type_tests';

/** What an agent rewrites: a draft, or the text of a post that is being edited. */
export type Rewritable = DraftPlace & {editedPostId?: string};

type Rewriting = {
  isRunning: boolean;
  /** Kept for "Undo" until the next rewriting. */
  result?: {before: MarkedText; after: string};
};

/** Puts a new text into an open field, and gives back the previous one. */
type Replace = (text: string) => MarkedText;

const TIME_LIMIT = 30 * SECOND;

const messages = defineMessages({
  failed: {
    id: 'ai_rewrite.error.failed',
    defaultMessage: 'An error occurred while rewriting your message. Please try again.',
  },
  invalid: {
    id: 'ai_rewrite.error.invalid',
    defaultMessage: 'Received an invalid response from AI. Please try again.',
  },
  ok: {id: 'ai_rewrite.error.ok', defaultMessage: 'OK'},
  timedOut: {id: 'ai_rewrite.error.timed_out', defaultMessage: 'The AI request timed out. Please try again.'},
  title: {id: 'ai_rewrite.error.title', defaultMessage: 'AI Rewrite Error'},
});

const rewritings = createServerStore<Rewriting>({isRunning: false});
const openFields = perServer(() => new Map<string, Replace>());

export function useRewriting(text: Rewritable): Rewriting {
  return storeOf(text).useValue();
}

/** While this field is open, the agent's text is put into it instead of the stored draft. */
export function useRewritableField(text: Rewritable, replace: Replace): void {
  const {serverUrl} = text;
  const id = idOf(text);
  const latest = useLatestCallback(replace);
  useEffect(() => {
    const fields = openFields.get(serverUrl);
    fields.set(id, latest);
    return () => {
      // The next field for the same text may have opened before this one has gone.
      if (fields.get(id) === latest) {
        fields.delete(id);
      }
    };
  }, [serverUrl, id, latest]);
}

/** Replaces the text by the agent's, even after its field has closed. A failure shows an alert and changes nothing. */
export async function startRewriting(text: Rewritable, request: RewriteRequest, intl: IntlShape): Promise<void> {
  const store = storeOf(text);
  if (store.get().isRunning) {
    return;
  }
  const rewriting = {isRunning: true};
  store.set(rewriting);
  const answer = await rewriteMessage(text.serverUrl, request);
  if (store.get() !== rewriting) {
    return;
  }
  if ('error' in answer) {
    store.set({isRunning: false});
    showAlert(intl.formatMessage(messages.title), intl.formatMessage(answer.error), [
      {text: intl.formatMessage(messages.ok)},
    ]);
    return;
  }
  const replace = openFields.get(text.serverUrl).get(idOf(text));
  const before = replace ? replace(answer.text) : await replaceStored(text, request, answer.text);
  store.set({isRunning: false, result: before && {before, after: answer.text}});
}

/** Whatever the agent still answers is ignored. */
export function stopRewriting(text: Rewritable): void {
  storeOf(text).set({isRunning: false});
}

function storeOf(text: Rewritable) {
  return rewritings.of(text.serverUrl, idOf(text));
}

function idOf(text: Rewritable): string {
  return text.editedPostId ?? buildDraftKey(text);
}

/** For a closed field. A draft that was sent or deleted meanwhile does not come back, nor does the edit of a post. */
async function replaceStored(
  text: Rewritable,
  {message}: RewriteRequest,
  after: string,
): Promise<MarkedText | undefined> {
  if (text.editedPostId) {
    return undefined;
  }
  return withText(text, (held) => {
    const before = held.marked.get();
    if (!before.text && message) {
      return undefined;
    }
    changeText(held, () => rewriteMarkedText(before, after));
    return before;
  });
}

async function rewriteMessage(
  serverUrl: string,
  request: RewriteRequest,
): Promise<{text: string} | {error: MessageDescriptor}> {
  const answer = requestAction(
    'rewriteMessage',
    serverUrl,
    async (client) => ({text: await client.getRewrittenMessage(request)}),
    {log: logError, logoutCheck: 'off'},
  );
  const result = await withTimeLimit(answer, TIME_LIMIT).catch(() => undefined);
  if (!result || 'error' in result) {
    return {error: result ? messages.failed : messages.timedOut};
  }
  const text = isString(result.text) ? unquote(result.text) : '';
  return text.trim() ? {text} : {error: messages.invalid};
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
