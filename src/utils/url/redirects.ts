import {HEADER_X_TAVRINELLE_PREAUTH_SECRET} from '@/constants/headers';
import {followRedirects} from '@/platform/http';

import {logDebug} from '../log';
import {sanitizeUrl} from './rewrite';

export type RedirectResult = {url: string} | {error: unknown};

export async function getUrlAfterRedirect(url: string, {useHttp = false} = {}): Promise<RedirectResult> {
  try {
    const answer = await followRedirects(sanitizeUrl(url, useHttp));
    return {url: answer.url};
  } catch (error) {
    return {error};
  }
}

/** The address that a server redirects to. Any answer counts, whatever its status. */
export async function getServerUrlAfterRedirect(
  url: string,
  {preauthSecret, useHttp}: {preauthSecret?: string; useHttp?: boolean} = {},
): Promise<RedirectResult> {
  const serverUrl = sanitizeUrl(url, useHttp);
  // Over plain http anybody on the way could read the secret.
  const headers = preauthSecret && !useHttp ? {[HEADER_X_TAVRINELLE_PREAUTH_SECRET]: preauthSecret} : undefined;
  try {
    const {redirectUrls} = await followRedirects(serverUrl, headers);
    const lastUrl = redirectUrls.at(-1) ?? serverUrl;
    return {url: sanitizeUrl(lastUrl, useHttp && !/^https:/i.test(lastUrl))};
  } catch (error) {
    logDebug('getServerUrlAfterRedirect error', serverUrl, error);
    return {error};
  }
}
