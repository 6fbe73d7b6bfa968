import {DeepLink} from '@/constants/deep_links';
import {parseDeepLink} from '@/utils/deep_links';

import type {Links} from './index';

const CALLBACK_PATH = '/callback';
const SIGN_ON_CHANNEL = 'sign-on';
const GIVE_UP_AFTER = 2000;

// The staff app answers by a link to the phone app, which can never reach this page.
const STAFF_APP_SCHEME = 'vesk-staff:';
// In a page that is built for journeys, the simulated phone has the staff app.
const staffPhone: Links | undefined =
  process.env.EXPO_PUBLIC_TEST_DEVICE === '1' ? require('./driver.sim').driver : undefined;

// The router clears the address when it starts, so it is read before.
const startAddress = location.href;

export const driver: Links = {
  /** A copied link to a channel or message, opened in the browser. Any other address of the page means its start. */
  initial: async () => (parseDeepLink(startAddress).type === DeepLink.Invalid ? undefined : startAddress),

  /** The end of a sign-on in a tab of its own, or in a window that seemed given up, arrives as on a phone. */
  onIncoming(listener) {
    const answers = staffPhone?.onIncoming(listener);
    const channel = new BroadcastChannel(SIGN_ON_CHANNEL);
    channel.onmessage = ({data}: MessageEvent<string>) => listener(data);
    return {
      remove() {
        answers?.remove();
        channel.close();
      },
    };
  },

  async open(url) {
    if (url.startsWith(STAFF_APP_SCHEME)) {
      if (staffPhone) {
        return staffPhone.open(url);
      }
      throw new Error('The staff app cannot be used from a browser.');
    }
    if (/^https?:/i.test(url)) {
      const tab = window.open(url, '_blank');
      if (tab) {
        tab.opener = null;
      }
      return Boolean(tab);
    }
    Object.assign(document.createElement('a'), {href: url, target: '_blank', rel: 'noopener noreferrer'}).click();
    return true;
  },
  hasAppSettings: false,
  openAppSettings: () => Promise.reject(new Error("A page cannot open the browser's settings.")),
  reachesStaffApp: Boolean(staffPhone),
  signInRedirectUrl: () => location.origin + CALLBACK_PATH,
  signIn,
  finishSignInWindow() {
    if (location.pathname !== CALLBACK_PATH) {
      return false;
    }
    new BroadcastChannel(SIGN_ON_CHANNEL).postMessage(location.href);

    // The address holds what signs the user in.
    history.replaceState(null, '', '/');
    window.close();
    return true;
  },
};

/**
 * The page's headers cut it off from the window that it opens, which therefore has no opener and counts as closed from
 * the start. That window reports on a channel; when ours has the focus back and nothing comes, the user has given up.
 */
async function signIn(url: string, redirectUrl: string): Promise<{url?: string}> {
  if (!window.open(url, '_blank', 'popup,width=520,height=720')) {
    throw new Error('The browser has blocked the sign-in window. Allow pop-ups for this page and try again.');
  }
  const channel = new BroadcastChannel(SIGN_ON_CHANNEL);
  const listening = new AbortController();
  let giveUp: ReturnType<typeof setTimeout> | undefined;
  try {
    return await new Promise((resolve) => {
      channel.onmessage = ({data}: MessageEvent<string>) => data.startsWith(redirectUrl) && resolve({url: data});
      window.addEventListener('focus', () => (giveUp = setTimeout(() => resolve({}), GIVE_UP_AFTER)), {
        signal: listening.signal,
      });
      window.addEventListener('blur', () => clearTimeout(giveUp), {signal: listening.signal});
    });
  } finally {
    clearTimeout(giveUp);
    listening.abort();
    channel.close();
  }
}
