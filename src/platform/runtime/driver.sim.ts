import type {RuntimeDriver} from '.';
import {CONFIGURED_APP} from './configured_app';

type Recorded = {reloads: string[]; hasExited: boolean; isSplashHeld: boolean};

const untouched = (): Recorded => ({reloads: [], hasExited: false, isSplashHeld: false});
let recorded = untouched();
let handleError: ((error: unknown, isFatal: boolean) => void) | undefined;

export const driver: RuntimeDriver = {
  appInfo: CONFIGURED_APP,
  setGlobalErrorHandler(handle) {
    handleError = handle;
  },
  reloadApp: (reason) => recorded.reloads.push(reason),
  exitApp() {
    recorded.hasExited = true;
  },
  holdSplash() {
    recorded.isSplashHeld = true;
  },
  hideSplash() {
    recorded.isSplashHeld = false;
  },
  keepAppForOffline: async () => {},
  loadFonts: async () => {},
  newestEmoji: () => Infinity,
  hasSecureContext: () => true,
  claimApp: async () => true,
  onClaimLost: () => ({remove() {}}),
};

export const control = {
  recorded: () => recorded,
  /** An error that nobody caught. */
  raise: (error: unknown, isFatal: boolean) => handleError?.(error, isFatal),
  reset() {
    recorded = untouched();
  },
};
