type Act = (serverUrl: string) => unknown;

/** The steps by name, in the order in which they were added. */
export const sessionEndSteps = new Map<string, Act>();
export const dataGoneSteps = new Map<string, Act>();

/**
 * Adds what a feature must do when a server's session ends, such as leaving a call. Called in `start_up.ts`. A failure
 * does not stop the other steps, and if the app is closed halfway, its next start takes all of them again. Values in
 * `perServer` and `createServerStore` need no step: they are cleared anyway.
 */
export function onSessionEnd(name: string, act: Act): void {
  sessionEndSteps.set(name, act);
}

/** Adds a step that has to wait until the server's messages have been deleted from the device. */
export function onDataGone(name: string, act: Act): void {
  dataGoneSteps.set(name, act);
}
