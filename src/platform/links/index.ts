import type {Subscription} from '@/platform/types';
import {logError} from '@/utils/log';

import {driver} from './driver';

export interface Links {
  /** The link that launched the app. */
  initial(): Promise<string | undefined>;
  onIncoming(listener: (url: string) => void): Subscription;

  /**
   * Opens the address, whatever it is: go through `tryOpenURL`. Rejects with the system's text. False when a browser
   * refuses because no press came before it: Safari wants one right before, others within some seconds.
   */
  open(url: string): Promise<boolean>;
  openAppSettings(section?: 'notifications'): Promise<void>;
  /** False in a browser: it shows a page's permissions beside the address, where no link leads. */
  hasAppSettings: boolean;

  /** Whether the staff app could answer a sign-in that is started here. */
  reachesStaffApp: boolean;

  /** Where a web sign-on must end: "callback" under the app's scheme, or in a browser under the page's own origin. */
  signInRedirectUrl(scheme: string): string;

  /** No `url` when the user gave up. */
  signIn(url: string, redirectUrl: string): Promise<{url?: string}>;

  /**
   * Asked before anything starts. True in the browser window where a sign-on has just ended:
   * it has told the app's window and closes itself, so no second app must start there.
   */
  finishSignInWindow(): boolean;
}

let awaitedRedirect: string | undefined;

export const links: Links = {
  ...driver,
  onIncoming: (listener) =>
    driver.onIncoming((url) => {
      // A sign-on's redirect also arrives as a link, and the sign-in would run twice.
      if (awaitedRedirect && url.startsWith(awaitedRedirect)) {
        return;
      }
      try {
        listener(url);
      } catch (error) {
        logError('A listener for incoming links failed', error);
      }
    }),
  async signIn(url, redirectUrl) {
    awaitedRedirect = redirectUrl;
    try {
      return await driver.signIn(url, redirectUrl);
    } finally {
      awaitedRedirect = undefined;
    }
  },
};
