import {CSRF_COOKIE} from '@/constants/headers';

import type {HttpHeaders} from './types';

const CSRF_VALUE = new RegExp(`(?:^|,\\s*)${CSRF_COOKIE}=([^;,]*)`);

/**
 * Cookies are never sent. Only this token is needed, and kept until the app ends. In a browser, a page cannot read any
 * cookie.
 */
const csrfTokens = new Map<string, string>();

export function rememberCookies(serverUrl: string, headers: HttpHeaders): void {
  const token = headers['set-cookie']?.match(CSRF_VALUE)?.[1];
  if (token !== undefined) {
    csrfTokens.set(serverUrl, token);
  }
}

export async function getCSRFFromCookie(serverUrl: string): Promise<string | undefined> {
  return csrfTokens.get(serverUrl) || undefined;
}

export async function clearCookiesForServer(serverUrl: string): Promise<void> {
  csrfTokens.delete(serverUrl);
}
