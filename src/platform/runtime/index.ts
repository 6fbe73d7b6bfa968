import type {Listen} from '@/platform/signal';

import {driver} from './driver';

export type AppInfo = {
  version?: string;
  build?: string;
  /** The version of the JavaScript bundle, if the installed package has one apart from its own. */
  scriptBundle?: string;
  applicationId: string;
  displayName: string;
  updateChannel?: string;
};

/** Either makes the other tab give way, or waits for it to go until the signal ends that. */
export type Claim = {takeOver?: boolean; signal?: AbortSignal};

export interface RuntimeDriver {
  appInfo: AppInfo;
  /** In a browser, the origin of the page. The user's server usually has the same one. */
  pageOrigin?: string;
  setGlobalErrorHandler: (handle: (error: unknown, isFatal: boolean) => void) => void;
  reloadApp: (reason: string) => void;
  exitApp: () => void;
  holdSplash: () => void;
  hideSplash: () => void;
  /** Lets a browser keep all files of the app, so that it starts and every screen opens without a network. */
  keepAppForOffline: () => Promise<void>;
  /** By family name. */
  loadFonts: (files: Record<string, number>) => Promise<void>;
  /** The newest version of the emoji standard that shows. Of later ones there would be empty boxes. */
  newestEmoji: () => number;
  /** False for a page that came over plain http from another machine: a browser gives it no storage. */
  hasSecureContext: () => boolean;
  /** False while the app is open in another tab, since two cannot open one database. */
  claimApp: (claim?: Claim) => Promise<boolean>;
  /** Tells that another tab takes over. That tab goes on as soon as this page has gone. */
  onClaimLost: Listen<[]>;
}

export const {
  appInfo,
  pageOrigin,
  setGlobalErrorHandler,
  reloadApp,
  exitApp,
  holdSplash,
  hideSplash,
  keepAppForOffline,
  loadFonts,
  newestEmoji,
  hasSecureContext,
  claimApp,
  onClaimLost,
} = driver;
