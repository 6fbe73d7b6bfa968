import {Sso} from '@/constants/sso';
import type {VESK_STAFF_SSO} from '@/constants/staff_login';
import type {ClientConfig} from '@/types/config';

const SSO_TYPES = [Sso.SAML, Sso.GITLAB, Sso.GOOGLE, Sso.OFFICE365, Sso.OPENID] as const;

export type SsoType = (typeof SSO_TYPES)[number];
export type SignOnType = SsoType | typeof VESK_STAFF_SSO;
type SsoOptions = Record<SsoType, {enabled: boolean; text?: string}>;
type LoginOptions = {ssoOptions: SsoOptions; enabledSSOs: SsoType[]; numberSSOs: number; hasLoginForm: boolean};

export function loginOptions(config: ClientConfig): LoginOptions {
  const isOn = (setting: string) => config[setting] === 'true';
  const ssoOptions = {
    [Sso.SAML]: {enabled: isOn('EnableSaml'), text: config.SamlLoginButtonText},
    [Sso.GITLAB]: {enabled: isOn('EnableSignUpWithGitLab')},
    [Sso.GOOGLE]: {enabled: isOn('EnableSignUpWithGoogle')},
    [Sso.OFFICE365]: {enabled: isOn('EnableSignUpWithOffice365')},
    [Sso.OPENID]: {enabled: isOn('EnableSignUpWithOpenId'), text: config.OpenIdButtonText},
  };
  const enabledSSOs = SSO_TYPES.filter((type) => ssoOptions[type].enabled);
  const hasLoginForm = ['EnableSignInWithEmail', 'EnableSignInWithUsername', 'EnableLdap'].some(isOn);
  return {ssoOptions, enabledSSOs, numberSSOs: enabledSSOs.length, hasLoginForm};
}
