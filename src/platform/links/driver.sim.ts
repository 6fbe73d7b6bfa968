import {sessionValue} from '@/platform/session_value';
import {createSignal} from '@/platform/signal';

import type {Links} from './index';

/** Plays the identity provider: gives the address that it redirects to, nothing when the user gives up, or throws. */
type SignOn = (url: string, redirectUrl: string) => string | undefined | Promise<string | undefined>;

const incoming = createSignal<[url: string]>('incoming link');
const initialLink = sessionValue<string>('initial link');
let nextSignOn: SignOn | undefined;

export const driver: Links = {
  initial: async () => initialLink.get(),
  onIncoming: incoming.on,
  async open(url) {
    if (control.needsPress) {
      control.needsPress = false;
      return false;
    }
    control.opened.push(url);
    return true;
  },
  async openAppSettings(section) {
    control.openedSettings.push(section ?? 'app');
  },
  hasAppSettings: true,
  reachesStaffApp: true,
  signInRedirectUrl: (scheme) => `${scheme}callback`,
  async signIn(url, redirectUrl) {
    const signOn = nextSignOn;
    nextSignOn = undefined;
    await driver.open(url);
    return {url: await signOn?.(url, redirectUrl)};
  },
  finishSignInWindow: () => false,
};

export const control = {
  opened: [] as string[],

  /** The next address does not open, since no press has come right before it. */
  needsPress: false,
  openedSettings: [] as ('app' | 'notifications')[],
  deliver: incoming.emit,
  setInitial: initialLink.set,
  answerNextSignIn(signOn: SignOn) {
    nextSignOn = signOn;
  },
  reset() {
    control.opened = [];
    control.needsPress = false;
    control.openedSettings = [];
    initialLink.set(undefined);
    nextSignOn = undefined;
  },
};
