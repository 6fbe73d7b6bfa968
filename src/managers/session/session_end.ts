type Forget = (serverUrl: string) => unknown;

/** By name, in the order of their entry. */
export const sessionEndSteps = new Map<string, Forget>();

/** Enters, from `start_up.ts`, what a feature must let go of when a server's session ends. Its failure stops nothing. */
export function onSessionEnd(name: string, forget: Forget): void {
  sessionEndSteps.set(name, forget);
}
