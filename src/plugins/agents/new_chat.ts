import {createStore} from '@/utils/store';

const count = createStore(0);

/** Ends the conversation that the chat shows, wherever the user asks for a new one. */
export function startNewChat(): void {
  count.set(count.get() + 1);
}

/** Changes with every new conversation. */
export const useChatNumber = count.useValue;
