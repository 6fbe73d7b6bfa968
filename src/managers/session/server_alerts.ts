import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

import {logout} from '@/actions/remote/session';
import {getServerDisplayName} from '@/database/queries/servers';
import {askYesOrNo} from '@/managers/alerts';
import {showAlert} from '@/platform/alerts';
import {getErrorMessage} from '@/utils/errors';
import {parseUrl, shownAddress} from '@/utils/url/parse';

const messages = defineMessages({
  accountText: {
    id: 'mobile.oauth.confirm_account.description',
    defaultMessage: 'This server does not say who has asked for this login. Go on only if the account is yours.',
  },
  alreadyConnected: {
    id: 'mobile.server_identifier.exists',
    defaultMessage: 'You are already connected to this server.',
  },
  connect: {id: 'server.plain_http.connect', defaultMessage: 'Connect anyway'},
  denied: {
    id: 'mobile.server_url.deeplink.emm.denied',
    defaultMessage:
      'This app is controlled by an EMM and the DeepLink server url does not match the EMM allowed server',
  },
  login: {id: 'servers.login', defaultMessage: 'Log in'},
  loginText: {
    id: 'magic_link.question.description',
    defaultMessage: 'The link that you have opened signs you in there. Go on only if you know this server.',
  },
  logout: {id: 'servers.logout', defaultMessage: 'Log out'},
  logoutText: {
    id: 'server.logout.alert_description',
    defaultMessage: 'All data of this server will be deleted from this device, including drafts and unsent messages.',
  },
  remove: {id: 'servers.remove', defaultMessage: 'Remove'},
  removeText: {
    id: 'server.remove.alert_description',
    defaultMessage:
      'This will remove it from your list of servers. All its data will be deleted from this device, including drafts and unsent messages.',
  },
  secretRefused: {
    id: 'mobile.server.preauth_secret.invalid',
    defaultMessage: 'Authentication secret is invalid. Try again or contact your admin.',
  },
  unreadable: {id: 'server.unreadable.title', defaultMessage: 'This server cannot be opened'},
  unreadableText: {
    id: 'server.unreadable.description',
    defaultMessage: 'Its data on this device cannot be read. Update the app, or close it and open it again.',
  },
  unreachable: {id: 'server.websocket.unreachable', defaultMessage: 'Server is unreachable.'},
});

/** Logs the user out of the server, if they confirm that they want to. */
export async function logOutAfterAsking(serverUrl: string, intl: IntlShape): Promise<void> {
  if (await alertServerLogout(await getServerDisplayName(serverUrl), intl)) {
    await logout(serverUrl, intl, {waitForAnswer: true});
  }
}

/** Asks before every logout that the user chooses, because it deletes what they have not sent. */
export function alertServerLogout(displayName: string, intl: IntlShape): Promise<boolean> {
  const question = intl.formatMessage(
    {id: 'server.logout.alert_title', defaultMessage: 'Are you sure you want to log out of {displayName}?'},
    {displayName},
  );
  return ask(intl, question, messages.logoutText, {yes: messages.logout, isDestructive: true});
}

export function alertServerRemove(displayName: string, intl: IntlShape): Promise<boolean> {
  const question = intl.formatMessage(
    {id: 'server.remove.alert_title', defaultMessage: 'Are you sure you want to remove {displayName}?'},
    {displayName},
  );
  return ask(intl, question, messages.removeText, {yes: messages.remove, isDestructive: true});
}

/** Tells why a ping has failed. */
export function pingFailureText(
  {error, isPreauthError}: {error: unknown; isPreauthError?: boolean},
  intl: IntlShape,
): string {
  return isPreauthError ? intl.formatMessage(messages.secretRefused) : getErrorMessage(error, intl);
}

export function alertServerError(intl: IntlShape, error: unknown): void {
  showAlert(intl.formatMessage(messages.unreachable), getErrorMessage(error, intl));
}

/** For a server whose database did not open at the start. */
export function alertServerUnreadable(intl: IntlShape): void {
  showAlert(intl.formatMessage(messages.unreadable), intl.formatMessage(messages.unreadableText));
}

export function alertServerAlreadyConnected(intl: IntlShape, displayName: string): void {
  showAlert('', alreadyConnectedText(intl, displayName));
}

/** Names the listed server, since another one may have taken its identifier. The user can then remove it. */
export function alreadyConnectedText(intl: IntlShape, displayName: string): string {
  const name = intl.formatMessage(
    {id: 'mobile.server_identifier.listed_as', defaultMessage: 'In your list it is called {displayName}.'},
    {displayName},
  );
  return `${intl.formatMessage(messages.alreadyConnected)} ${name}`;
}

/** For when the device's owner or the build only allows another server. */
export function alertServerDenied(intl: IntlShape): void {
  showAlert('', intl.formatMessage(messages.denied));
}

/** Asks, because anybody can send a link, and its server may look like another one. */
export function confirmSignInByLink(serverUrl: string, intl: IntlShape): Promise<boolean> {
  const question = intl.formatMessage(
    {id: 'magic_link.question.title', defaultMessage: 'Do you want to log in to {host}?'},
    {host: shownAddress(serverUrl)},
  );
  return ask(intl, question, messages.loginText, {yes: messages.login});
}

/** The session may belong to somebody else, who has made the user open the link and could read all that they write. */
export function confirmAccount(username: string, intl: IntlShape): Promise<boolean> {
  const question = intl.formatMessage(
    {id: 'mobile.oauth.confirm_account.title', defaultMessage: 'Is @{username} your account?'},
    {username},
  );
  return ask(intl, question, messages.accountText, {yes: messages.login});
}

/** Does not ask about a server on the same device. */
export async function confirmPlainHttp(serverUrl: string, intl: IntlShape): Promise<boolean> {
  const {protocol, hostname} = parseUrl(serverUrl);
  if (protocol !== 'http:' || /^(localhost|127(\.\d+){3}|\[::1\])$/.test(hostname)) {
    return true;
  }
  const title = intl.formatMessage({id: 'server.plain_http.title', defaultMessage: 'No secure connection'});
  const question = intl.formatMessage(
    {
      id: 'server.plain_http.description',
      defaultMessage:
        '{host} does not answer over https. Without it, others in the network can read your password and your messages.',
    },
    {host: shownAddress(serverUrl)},
  );
  return askYesOrNo(intl, {title, question, yes: messages.connect, isDestructive: true});
}

/** The question names a server or a person, and stands in the text: Android cuts a title after two lines. */
function ask(
  intl: IntlShape,
  question: string,
  explanation: MessageDescriptor,
  {yes, isDestructive}: {yes: MessageDescriptor; isDestructive?: boolean},
) {
  const text = `${question}\n\n${intl.formatMessage(explanation)}`;
  return askYesOrNo(intl, {title: yes, question: text, yes, isDestructive});
}
