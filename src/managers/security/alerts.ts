import type {MessageDescriptor} from 'react-intl';

import {DEFAULT_VENDOR} from '@/constants/device_gates';
import {getServerCredentials} from '@/database/credentials';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getActiveServerUrl, queryAllActiveServers} from '@/database/queries/servers';
import {askUser} from '@/managers/alerts';
import {logOutAfterAsking} from '@/managers/session/server_alerts';
import type {AlertButton} from '@/platform/alerts';
import {openSecuritySettings} from '@/platform/device_gates';
import {getIntlShape} from '@/utils/intl';
import {logError} from '@/utils/log';
import {declareSlot} from '@/utils/slot';

import {messages} from './messages';
import {leaveApp} from './presence';

/** The user's answer to an alert. It comes after the action of the pressed button has finished. */
export type Answer = 'retry' | 'dismiss';

type Choice = {label: MessageDescriptor; style?: AlertButton['style']; act?: () => unknown};
type SecurityAlert = {
  title?: MessageDescriptor;
  message: MessageDescriptor;

  /** The organisation that blocks or asks. */
  name?: string;
  locale?: string;
};

/** A slot, because switching runs the gates, which show these alerts. */
export const switchToServer = declareSlot('switchToServer', async (_serverUrl: string): Promise<void> => {});

const EXIT: Choice = {label: messages.exit, style: 'destructive', act: leaveApp};
const RETRY: Choice = {label: messages.retry, style: 'default'};

export async function showDeviceNotTrustedAlert(serverUrl: string, name?: string): Promise<Answer> {
  return showSecurityAlert({message: messages.jailbreak, name}, await buildSecurityAlertOptions(serverUrl));
}

/** For a rule of the device's owner. The only way out is to leave the app. */
export function alertDeviceIsNotTrusted(vendor: string): Promise<Answer> {
  return showSecurityAlert({message: messages.jailbreak_emm, name: vendor}, [EXIT]);
}

/** Without a server, the rule comes from the device's owner. Then both buttons close the app. */
export async function showNotSecuredAlert(serverUrl: string | undefined, name?: string): Promise<Answer> {
  const message = name ? messages.not_secured_vendor_android : messages.not_secured_android;
  async function goToSettings() {
    openSecuritySettings();
    if (!serverUrl) {
      await leaveApp();
    }
  }
  const waysOut = serverUrl ? await buildSecurityAlertOptions(serverUrl) : [EXIT];
  return showSecurityAlert({message, name}, [{label: messages.androidSettings, act: goToSettings}, ...waysOut]);
}

export async function showBiometricFailureAlert(serverUrl: string, name?: string): Promise<Answer> {
  const choices = await buildSecurityAlertOptions(serverUrl, {canRetry: true});
  return showSecurityAlert({message: messages.biometric_failed, name}, choices);
}

/** Without a server, the gate belongs to the whole device, so switching to another server is not offered. */
export async function showAuthenticationInterruptedAlert(
  serverUrl: string | undefined,
  name?: string,
): Promise<Answer> {
  const [other] = serverUrl ? await getOtherServerUrls(serverUrl) : [];
  const choices = [...(other ? [switchTo(other)] : []), EXIT, RETRY];
  return showSecurityAlert({message: messages.auth_interrupted_message, name}, choices);
}

/** The buttons that lead away from a blocked server. */
export async function buildSecurityAlertOptions(serverUrl: string, {canRetry = false} = {}): Promise<Choice[]> {
  const [credentials, others, activeUrl] = await Promise.all([
    getServerCredentials(serverUrl),
    getOtherServerUrls(serverUrl),
    getActiveServerUrl().catch(() => ''),
  ]);
  const choices: Choice[] = canRetry ? [RETRY] : [];
  if (credentials) {
    choices.push({
      label: messages.logout,
      style: 'destructive',
      act: () => logOutAfterAsking(serverUrl, getIntlShape()),
    });
  }
  if (others.length === 1 && others[0] === activeUrl) {
    choices.push({label: messages.okay, style: 'cancel'});
  } else if (others.length > 0) {
    choices.push(switchTo(others[0]));
  }
  return choices.length > 0 ? choices : [EXIT];
}

export async function showSecurityAlert(
  {title = messages.blocked_by, message, name, locale}: SecurityAlert,
  choices: Choice[],
): Promise<Answer> {
  const vendor = name || DEFAULT_VENDOR;
  const format = (text: MessageDescriptor) => getIntlShape(locale).formatMessage(text, {vendor, organization: vendor});
  const [first, ...rest] = choices.map((choice) => ({text: format(choice.label), style: choice.style, choice}));
  const {choice} = await askUser(format(title), format(message), [first, ...rest]);
  try {
    await choice.act?.();
  } catch (error) {
    logError('The answer to a security alert failed', error);
  }
  return choice === RETRY ? 'retry' : 'dismiss';
}

function switchTo(serverUrl: string): Choice {
  return {label: messages.switchServer, style: 'cancel', act: () => switchToServer(serverUrl)};
}

/** The servers that can be shown, the most recently active one first. */
async function getOtherServerUrls(serverUrl: string): Promise<string[]> {
  const servers = await queryAllActiveServers()
    ?.fetch()
    .catch(() => undefined);
  return (servers ?? []).map(({url}) => url).filter((url) => url !== serverUrl && findServerDatabase(url));
}
