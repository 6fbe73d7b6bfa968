import {defineMessage} from 'react-intl';

import {HEADER_REQUESTED_WITH, HEADER_USER_AGENT} from '@/constants/headers';
import {LocalConfig} from '@/constants/local_config';
import type {ServerCredential} from '@/database/credentials';
import {device} from '@/platform/device';
import {getManagedConfig} from '@/platform/device_gates';
import {createHttpClient, getCSRFFromCookie, type HttpConfig} from '@/platform/http';
import {appInfo} from '@/platform/runtime';
import {DEFAULT_LOCALE} from '@/utils/locale';
import {logDebug, logError} from '@/utils/log';
import {createServerStore} from '@/utils/store';

import {clientErrorEventHandler} from './certificate_errors';
import {Client} from './rest';
import {ClientError} from './rest/error';
import {socketClients} from './websocket/registry';

const NO_SERVER = defineMessage({
  id: 'apps.error.network.no_server',
  defaultMessage: 'Can’t find this server. Check spelling and URL format.',
});

/** Owns the REST client of each server. */
class NetworkManagerSingleton {
  /** The last client of each server is the current one. Those that it replaced may still have requests running. */
  private readonly clients = new Map<string, Client[]>();
  private readonly languages = createServerStore(DEFAULT_LOCALE);

  async init(credentials: Omit<ServerCredential, 'userId'>[]): Promise<void> {
    logDebug('NetworkManager: Initializing');
    for (const {serverUrl, token, preauthSecret} of credentials) {
      try {
        await this.createClient(serverUrl, token, preauthSecret);
      } catch (error) {
        logError('NetworkManager init error', error);
      }
    }
  }

  /** Replaces the server's client, if it has one. Stores no credentials. */
  async createClient(serverUrl: string, token?: string, preauthSecret?: string): Promise<Client> {
    const client = await this.makeClient(serverUrl, token, preauthSecret);
    this.clients.set(serverUrl, [...(this.clients.get(serverUrl) ?? []), client]);
    return client;
  }

  /** Makes a client without keeping it, so that a server can be asked something without disturbing its session. */
  async makeClient(serverUrl: string, token?: string, preauthSecret?: string): Promise<Client> {
    try {
      const apiClient = createHttpClient(serverUrl, buildConfig());
      const client = new Client(apiClient, token, await getCSRFFromCookie(serverUrl), preauthSecret);
      client.setAcceptLanguage(this.languages.of(serverUrl).get());
      return client;
    } catch (details) {
      throw new ClientError(serverUrl, {message: NO_SERVER.defaultMessage, intl: NO_SERVER, url: serverUrl, details});
    }
  }

  findClient(serverUrl: string): Client | undefined {
    return this.clients.get(serverUrl)?.at(-1);
  }

  /** Throws when the server has no client. */
  getClient(serverUrl: string): Client {
    const client = this.findClient(serverUrl);
    if (!client) {
      throw new Error(`${serverUrl} client not found`);
    }
    return client;
  }

  /** Sets the language of the server's own texts, such as its error messages. It holds for later clients too. */
  setLanguage(serverUrl: string, locale: string): void {
    this.languages.of(serverUrl).set(locale);
    this.findClient(serverUrl)?.setAcceptLanguage(locale);
  }

  /** Drops the server's client and cancels every request to it. */
  invalidateClient(serverUrl: string): void {
    this.clients.get(serverUrl)?.forEach((client) => client.invalidate());
    this.clients.delete(serverUrl);
  }
}

export const NetworkManager = new NetworkManagerSingleton();

function buildConfig(): HttpConfig {
  const managed = getManagedConfig() ?? {};
  return {
    headers: {
      [HEADER_USER_AGENT]: userAgent(),
      [HEADER_REQUESTED_WITH]: 'XMLHttpRequest',
      ...LocalConfig.CustomRequestHeaders,
    },
    requestTimeout: timeLimitOf(managed.timeout),
    resourceTimeout: timeLimitOf(managed.timeoutVPN),
    waitForConnectivity: managed.useVPN === 'true',
    onError: clientErrorEventHandler,
    onSilence: (serverUrl) => socketClients.get(serverUrl)?.probe(),
  };
}

function userAgent(): string {
  const {version = '', build = ''} = appInfo;
  const {osName, osVersion = '', model = ''} = device;

  // Any other character in a header would make every request fail, and makers name their devices freely.
  return `Tavrinelle Mobile/${version}+${build} (${osName}; ${osVersion}; ${model})`.replace(/[^ -~]/g, '');
}

function timeLimitOf(setting = ''): number | undefined {
  const ms = parseInt(setting, 10);
  return ms > 0 ? ms : undefined;
}
