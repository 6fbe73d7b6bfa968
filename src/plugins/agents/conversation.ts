import {useEffect} from 'react';

import {requestAction} from '@/actions/frame';
import type {RawConversation} from '@/types/agent';
import {startDetached} from '@/utils/detached';
import {logError} from '@/utils/log';
import {type NewestRun, newestRun} from '@/utils/newest_run';
import {perServer} from '@/utils/per_server';
import {createServerStore} from '@/utils/store';

export type ConversationState = {
  /** The last version that was fetched. It stays while a newer one is fetched, and after that has failed. */
  conversation?: RawConversation;
  loading: boolean;
  hasFailed?: boolean;
};

const INITIAL: ConversationState = {loading: false};

const conversations = createServerStore(INITIAL);

/** By server: counts the times without events, after each of which all conversations may be out of date. */
const outages = createServerStore(0);

/** The latest fetch of each conversation. When the session ends, running ones are cancelled and store nothing. */
const fetches = perServer(
  () => new Map<string, NewestRun>(),
  (runs) => runs.forEach((run) => run.cancel()),
);

/** An answer's conversation, fetched when it is first shown. */
export function useConversation(serverUrl: string, conversationId: string): ConversationState {
  const outage = outages.of(serverUrl).useValue();
  useEffect(() => {
    if (!fetches.get(serverUrl).has(conversationId)) {
      startDetached(refetchConversation(serverUrl, conversationId), 'Fetching a conversation');
    }
  }, [serverUrl, conversationId, outage]);
  return conversations.of(serverUrl, conversationId).useValue();
}

/** Of several fetches the one that began last counts. */
export async function refetchConversation(serverUrl: string, conversationId: string): Promise<void> {
  const runs = fetches.get(serverUrl);
  const run = runs.get(conversationId) ?? newestRun();
  runs.set(conversationId, run);
  const isNewest = run.begin();
  const state = conversations.of(serverUrl, conversationId);
  state.set({conversation: state.get().conversation, loading: true});
  const result = await requestAction(
    'refetchConversation',
    serverUrl,
    async (client) => ({conversation: await client.getConversation(conversationId)}),
    {log: logError},
  );
  if (!isNewest()) {
    return;
  }
  if ('error' in result) {
    // The next view that shows the conversation tries again.
    runs.delete(conversationId);
    state.set({conversation: state.get().conversation, loading: false, hasFailed: true});
  } else {
    state.set({...result, loading: false});
  }
}

/** For a gap in the events. Conversations on screen are fetched anew at once, the others when they show again. */
export function outdateConversations(serverUrl: string): void {
  fetches.remove(serverUrl);
  const outage = outages.of(serverUrl);
  outage.set(outage.get() + 1);
}
