import type {IntlShape} from 'react-intl';

import {LOGIN_TYPE} from '@/constants/sso';
import type {ClientConfig} from '@/types/config';
import {getErrorMessage, getServerError, isServerError} from '@/utils/errors';
import {getLocaleFromLanguage} from '@/utils/locale';

/** What the server has told about the account behind a login id. */
export type Account = {loginType: string; isDeactivated: boolean};

const MFA_EXPECTED_ERRORS = [
  'mfa.validate_token.authenticate.app_error',
  'ent.mfa.validate_token.authenticate.app_error',
];

const INVALID_CREDENTIALS = 'api.user.login.invalid_credentials_email_username';

/** Names what the server takes as a login, as "Email, Username or AD/LDAP Username". */
export function getLoginIdLabel(config: ClientConfig, intl: IntlShape): string {
  const email = config.EnableSignInWithEmail === 'true';
  const username = intl.formatMessage({id: 'login.username', defaultMessage: 'Username'});
  const ways = [
    email && intl.formatMessage({id: 'login.email', defaultMessage: 'Email'}),
    config.EnableSignInWithUsername === 'true' && (email ? insidePhrase(username, intl.locale) : username),
    config.EnableLdap === 'true' &&
      (config.LdapLoginFieldName || intl.formatMessage({id: 'login.ldapUsername', defaultMessage: 'AD/LDAP Username'})),
  ].filter((way) => way !== false);
  const last = ways.pop() ?? '';
  return ways.length > 0
    ? `${ways.join(', ')} ${intl.formatMessage({id: 'login.or', defaultMessage: 'or'})} ${last}`
    : last;
}

/** Few languages keep a label's capital once it stands behind another word. */
function insidePhrase(label: string, locale: string): string {
  return /^(de|en)/.test(getLocaleFromLanguage(locale)) ? label : label[0].toLocaleLowerCase(locale) + label.slice(1);
}

/** Where guests sign in by a link, the server is asked first whether this account has a password at all. */
export function asksForPassword(config: ClientConfig, account?: Account): boolean {
  if (config.EnableGuestMagicLink !== 'true') {
    return true;
  }
  return account !== undefined && account.loginType !== LOGIN_TYPE.MAGIC_LINK && !account.isDeactivated;
}

export function getButtonDisabled(loginId: string, password: string, config: ClientConfig, account?: Account): boolean {
  return !loginId || Boolean(account?.isDeactivated) || (asksForPassword(config, account) && !password);
}

export function offersPasswordReset(config: ClientConfig): boolean {
  const keepsPasswords = config.EnableSignInWithEmail === 'true' || config.EnableSignInWithUsername === 'true';
  return keepsPasswords && config.PasswordEnableForgotLink !== 'false';
}

export function isMFAError(error: unknown): boolean {
  return MFA_EXPECTED_ERRORS.includes(getServerError(error) ?? '');
}

export function getLoginErrorMessage(error: unknown, intl: IntlShape): string {
  if (isServerError(error) && (error.server_error_id === INVALID_CREDENTIALS || !error.message)) {
    return intl.formatMessage({
      id: 'login.invalid_credentials',
      defaultMessage: 'The email and password combination is incorrect',
    });
  }
  return getErrorMessage(error, intl);
}
