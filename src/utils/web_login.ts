import {REDIRECT_URL_SCHEME, REDIRECT_URL_SCHEME_DEV} from '@/constants/sso';
import {links} from '@/platform/links';

import {isBetaApp} from './device';
import type {SsoType} from './login_options';
import type {createSamlChallenge} from './pkce';
import {buildQueryString} from './query_string';
import {parseUrl} from './url/parse';
import {sanitizeUrl} from './url/rewrite';

type WebCallback =
  | {kind: 'code'; loginCode: string}
  /** `isProven`: the state was repeated. If it was not, any website may have sent this, with a session of its own. */
  | {kind: 'session'; token: string; csrf: string; isProven: boolean}
  | {kind: 'otherServer' | 'failed'};

const LOGIN_PATHS: Record<SsoType, string> = {
  GITLAB: '/oauth/gitlab/mobile_login',
  GOOGLE: '/oauth/google/mobile_login',
  OFFICE365: '/oauth/office365/mobile_login',
  OPENID: '/oauth/openid/mobile_login',
  SAML: '/login/sso/saml',
};

export function getRedirectUrl(): string {
  return links.signInRedirectUrl(isBetaApp ? REDIRECT_URL_SCHEME_DEV : REDIRECT_URL_SCHEME);
}

export function buildLoginUrl(
  serverUrl: string,
  type: SsoType,
  challenge: ReturnType<typeof createSamlChallenge>,
): string {
  const query = buildQueryString({
    action: type === 'SAML' ? 'mobile' : undefined,
    redirect_to: getRedirectUrl(),
    state: challenge.state,
    code_challenge: challenge.codeChallenge,
    code_challenge_method: challenge.method,
  });
  return serverUrl + LOGIN_PATHS[type] + query;
}

/** Anybody can send a callback. Some servers omit their address or the state, but what is there must match. */
export function readCallback(url: string, serverUrl: string, state: string): WebCallback {
  const query = new URLSearchParams(parseUrl(url).search);
  if (sanitizeUrl(query.get('srv') || serverUrl) !== sanitizeUrl(serverUrl)) {
    return {kind: 'otherServer'};
  }
  if ((query.get('state') ?? state) !== state) {
    return {kind: 'failed'};
  }
  const [loginCode, token, csrf] = ['login_code', 'QXAUTHTOKEN', 'QXCSRF'].map((name) => query.get(name));
  if (loginCode) {
    return {kind: 'code', loginCode};
  }
  return token && csrf ? {kind: 'session', token, csrf, isProven: query.has('state')} : {kind: 'failed'};
}
