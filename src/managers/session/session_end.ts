type Act = (serverUrl: string) => unknown;

/** By name, in the order of their entry. */
export const sessionEndSteps = new Map<string, Act>();
export const dataGoneSteps = new Map<string, Act>();

/**
 * Enters, from `start_up.ts`, what a feature must do when a server's session ends, such as leaving a call. Its failure
 * stops nothing. What `perServer` and `createServerStore` keep is forgotten afterwards without an entry.
 */
export function onSessionEnd(name: string, act: Act): void {
  sessionEndSteps.set(name, act);
}

/** The same for what has to wait until the server's messages have left the device. */
export function onDataGone(name: string, act: Act): void {
  dataGoneSteps.set(name, act);
}
