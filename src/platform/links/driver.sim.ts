import {Emitter} from '@/platform/events';
import {sessionValue} from '@/platform/session_value';

import type {Links} from './index';

/** Plays the identity provider: gives the address that it redirects to, nothing when the user gives up, or throws. */
type SignOn = (url: string, redirectUrl: string) => string | undefined | Promise<string | undefined>;

const incoming = new Emitter<{link: [url: string]}>();
const initialLink = sessionValue<string>('initial link');
let nextOpenFailure: Error | undefined;
let nextSignOn: SignOn | undefined;

export const driver: Links = {
  initial: async () => initialLink.get(),
  onIncoming: (listener) => incoming.on('link', listener),
  async open(url) {
    const failure = nextOpenFailure;
    nextOpenFailure = undefined;
    if (failure) {
      throw failure;
    }
    control.opened.push(url);
  },
  async openAppSettings(section) {
    control.openedSettings.push(section ?? 'app');
  },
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
  openedSettings: [] as ('app' | 'notifications')[],
  deliver: (url: string) => incoming.emit('link', url),
  setInitial: initialLink.set,
  failNextOpen(error = new Error('No Activity found to handle Intent')) {
    nextOpenFailure = error;
  },
  answerNextSignIn(signOn: SignOn) {
    nextSignOn = signOn;
  },
  reset() {
    control.opened = [];
    control.openedSettings = [];
    initialLink.set(undefined);
    nextOpenFailure = undefined;
    nextSignOn = undefined;
  },
};
