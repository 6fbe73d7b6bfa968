import type {IntlShape} from 'react-intl';

import {probeServer} from '@/actions/remote/ping';
import {NetworkManager} from '@/client/network_manager';
import {getServerCredentials, setPreauthSecret, setServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerByDisplayName} from '@/database/queries/servers';
import {pingFailureText} from '@/managers/session/server_alerts';
import {WebsocketManager} from '@/managers/websocket/manager';
import {startDetached} from '@/utils/detached';
import {logWarning} from '@/utils/log';
import {getServerUrlAfterRedirect} from '@/utils/url/redirects';

import {type Refusal, secretOf, type ServerDraft} from '../server/draft';
import {serverMessages} from '../server/messages';

/** Stores a server's new name and secret, or else neither. A changed secret is tried first. */
export async function saveServer(draft: ServerDraft, intl: IntlShape): Promise<Refusal | undefined> {
  const {url, displayName} = draft;
  const namesake = await getServerByDisplayName(displayName);
  if (namesake?.lastActiveAt && namesake.url !== url) {
    return {field: 'displayName', message: intl.formatMessage(serverMessages.nameTaken)};
  }

  const secret = secretOf(draft);
  if (secret !== (await getServerCredentials(url))?.preauthSecret) {
    const message = await trySecret(url, secret, intl).catch(() =>
      intl.formatMessage({
        id: 'mobile.server.validation.error',
        defaultMessage: 'Unable to validate server. Please try again.',
      }),
    );
    if (message) {
      return {field: 'preauthSecret', message};
    }
    await adoptSecret(url, secret);
  }
  await DatabaseManager.updateServerDisplayName(url, displayName);
  return undefined;
}

/** Why the server cannot be used with that secret; nothing when it can. */
async function trySecret(url: string, preauthSecret: string | undefined, intl: IntlShape) {
  const found = await getServerUrlAfterRedirect(url, {preauthSecret, useHttp: url.startsWith('http://')});
  if ('error' in found) {
    return intl.formatMessage(serverMessages.unreachable);
  }
  const ping = await probeServer(found.url, {verifyPushProxy: true, preauthSecret});
  return 'error' in ping ? pingFailureText(ping, intl) : undefined;
}

async function adoptSecret(url: string, secret = '') {
  const token = (await getServerCredentials(url))?.token;
  if (!token) {
    // The next login reads it there.
    await setPreauthSecret(url, secret);
    return;
  }
  await setServerCredentials(url, token, secret);
  await NetworkManager.createClient(url, token, secret).catch((error: unknown) =>
    logWarning('Could not rebuild the client', error),
  );
  // The socket sends the secret whenever it connects, so it needs the new one, too.
  if (WebsocketManager.getClient(url)) {
    await WebsocketManager.createClient(url, token, secret);
    startDetached(WebsocketManager.initializeClient(url), 'Connecting with the new secret');
  }
}
