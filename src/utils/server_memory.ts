import {logError} from './log';

type Forget = (serverUrl: string) => void;

const memories: Forget[] = [];

/**
 * Registers how a module forgets the values that it keeps of a server. Prefer `perServer` and `createServerStore`,
 * which register themselves.
 */
export function onServerForgotten(forget: Forget): void {
  memories.push(forget);
}

/** Ends all that the app's memory holds of a server, for a session that has ended. */
export function forgetServer(serverUrl: string): void {
  for (const forget of memories) {
    try {
      forget(serverUrl);
    } catch (error) {
      logError('forgetServer', error);
    }
  }
}
