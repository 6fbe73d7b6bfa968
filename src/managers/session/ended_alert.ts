import {defineMessages, type IntlShape} from 'react-intl';

import {getAllServers, getServerDisplayName, isActiveServer} from '@/database/queries/servers';
import {type AlertButton, showAlert} from '@/platform/alerts';
import {appState} from '@/platform/app_state';
import {notifications} from '@/platform/notifications';
import {shareEntry} from '@/platform/share_entry';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isTyping} from '@/utils/hands';
import {getIntlShape} from '@/utils/intl';

import {loginToServer} from './server_screens';
import {switchToServerAndLogin} from './switching';

const messages = defineMessages({
  later: {id: 'mobile.session_expired.later', defaultMessage: 'Not now'},
  login: {id: 'servers.login', defaultMessage: 'Log in'},
  title: {id: 'mobile.session_expired.title', defaultMessage: 'Session Expired'},
});

export function endedSessionTexts(intl: IntlShape, displayName: string) {
  const description = intl.formatMessage(
    {
      id: 'mobile.session_expired.description',
      defaultMessage: 'Your session on {displayName} has ended. Log in again to see your messages.',
    },
    {displayName},
  );
  return {title: intl.formatMessage(messages.title), description};
}

/**
 * Shows why the user is signed out, and leaves the server beneath that alert. Without the alert, what they are typing
 * would go on in the composer of the next server. If there is no other server, the form for a new sign-in lies beneath.
 * Whoever is writing on another server, whose pages stay, finishes the sentence first.
 */
export async function leaveEndedSession(serverUrl: string, leave: () => Promise<void>): Promise<void> {
  const intl = getIntlShape();
  const displayName = await getServerDisplayName(serverUrl);
  const {title, description} = endedSessionTexts(intl, displayName);
  if (appState.current() !== 'active') {
    // The user sees the alert only when they open the app, and until then no message comes any more.
    notifications.post({title, body: description, payload: {}});
  }
  const choice: AlertButton[] = [
    {text: intl.formatMessage(messages.later), style: 'cancel'},
    {
      text: intl.formatMessage(messages.login),
      onPress: () =>
        startDetached(
          leaving.then(() => openSignIn(serverUrl, displayName, intl)),
          'Opening the sign-in',
        ),
    },
  ];
  const hasOtherServer = (await getAllServers()).some(({url, lastActiveAt}) => url !== serverUrl && lastActiveAt > 0);
  // An open share would cover the sign-in, and can go to the other server.
  const offersSignIn = hasOtherServer && !shareEntry.isOpen();
  const opens = isTyping() && !(await isActiveServer(serverUrl)) ? 'unasked' : 'atOnce';
  showAlert(title, description, offersSignIn ? choice : undefined, {cancelable: true, opens});
  const leaving = leave();
  await leaving;
}

function openSignIn(serverUrl: string, displayName: string, intl: IntlShape) {
  return switchToServerAndLogin(serverUrl, intl, (settings) => {
    if (settings) {
      loginToServer(EphemeralStore.getTheme(), serverUrl, displayName, settings.config);
    }
  });
}
