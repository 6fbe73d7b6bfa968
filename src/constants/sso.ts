import {LocalConfig} from './local_config';

/** How a user signs in, as the server tells it. */
export const LOGIN_TYPE = {
  MAGIC_LINK: 'magic_link',
  EMAIL_PASSWORD: '',
} as const;

export const REDIRECT_URL_SCHEME = LocalConfig.AuthUrlScheme;
export const REDIRECT_URL_SCHEME_DEV = LocalConfig.AuthUrlSchemeDev;

export const Sso = {
  SAML: 'SAML',
  GITLAB: 'GITLAB',
  GOOGLE: 'GOOGLE',
  OFFICE365: 'OFFICE365',
  OPENID: 'OPENID',
  ...LOGIN_TYPE,
  REDIRECT_URL_SCHEME,
  REDIRECT_URL_SCHEME_DEV,
} as const;
