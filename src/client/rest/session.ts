import {SECOND} from '@/constants/durations';
import {HEADER_CACHE_CONTROL} from '@/constants/headers';
import type {SessionAttributeField} from '@/platform/http';
import type {RawSession} from '@/types/session';
import type {RawUser} from '@/types/user';

import {ClientBase, type StatusAnswer} from './base';
import type {RequestGroupLabel} from './request_options';

const NO_STORE = {headers: {[HEADER_CACHE_CONTROL]: 'no-store'}};
/** While a logout waits, nothing shows that the user is still logged in, and they may leave the device to others. */
const LOGOUT_TIME_LIMIT = 10 * SECOND;

/** Signing in returns the user. The session's token comes in a header, which the client stores by itself. */
export class ClientSessions extends ClientBase {
  /** `token` is the code of the second factor. */
  async login(
    loginId: string,
    password: string,
    token = '',
    deviceId = '',
    voipDeviceId = '',
    ldapOnly = false,
  ): Promise<RawUser> {
    const body = {
      device_id: deviceId,
      voip_device_id: voipDeviceId,
      login_id: loginId,
      password,
      token,
      ldap_only: ldapOnly ? 'true' : undefined,
    };
    return this.openSession(`${this.getUsersRoute()}/login`, body);
  }

  async loginById(id: string, password: string, token = '', deviceId = '', voipDeviceId = ''): Promise<RawUser> {
    const body = {device_id: deviceId, voip_device_id: voipDeviceId, id, password, token};
    return this.openSession(`${this.getUsersRoute()}/login`, body);
  }

  async loginByMagicLinkLogin(magicLinkToken: string, deviceId = '', voipDeviceId = ''): Promise<RawUser> {
    const body = {magic_link_token: magicLinkToken, device_id: deviceId, voip_device_id: voipDeviceId};
    return this.openSession(`${this.getUsersRoute()}/login`, body);
  }

  async loginByIntune(accessToken: string, deviceId = '', voipDeviceId = ''): Promise<RawUser> {
    const body = {device_id: deviceId, voip_device_id: voipDeviceId, access_token: accessToken};
    return this.openSession('/oauth/intune', body);
  }

  /** A proxy, or a browser at another origin, may keep the token back. Then nobody is signed in. */
  private async openSession(url: string, body: object): Promise<RawUser> {
    const user: RawUser = await this.post(url, body, NO_STORE);
    if (!this.hasToken) {
      throw this.invalidResponse(url, new Error('The answer to the sign-in has no token'));
    }
    return user;
  }

  async exchangeSsoLoginCode(
    loginCode: string,
    codeVerifier: string,
    state: string,
  ): Promise<{token?: string; csrf?: string}> {
    const body = {login_code: loginCode, code_verifier: codeVerifier, state};
    return this.post(`${this.getUsersRoute()}/login/sso/code-exchange`, body, NO_STORE);
  }

  async getUserLoginType(
    loginId: string,
    deviceId?: string,
  ): Promise<{auth_service: string; is_deactivated?: boolean}> {
    return this.post(`${this.getUsersRoute()}/login/type`, {login_id: loginId, device_id: deviceId});
  }

  async checkUserMfa(loginId: string): Promise<{mfa_required: boolean}> {
    return this.post(`${this.getUsersRoute()}/mfa`, {login_id: loginId}, NO_STORE);
  }

  async sendPasswordResetEmail(email: string): Promise<StatusAnswer> {
    return this.post(`${this.getUsersRoute()}/password/reset/send`, {email});
  }

  async logout(): Promise<StatusAnswer> {
    return this.post(`${this.getUsersRoute()}/logout`, undefined, {timeoutInterval: LOGOUT_TIME_LIMIT});
  }

  async getSessions(userId: string): Promise<RawSession[]> {
    return this.getList(`${this.getUserRoute(userId)}/sessions`, NO_STORE);
  }

  async setExtraSessionProps(
    deviceId: string,
    notificationsDisabled: boolean,
    mobileVersion = '',
    voipDeviceId?: string,
    groupLabel?: RequestGroupLabel,
  ): Promise<StatusAnswer> {
    const body = {
      device_id: deviceId,
      device_notification_disabled: String(notificationsDisabled),
      mobile_version: mobileVersion,
      voip_device_id: voipDeviceId || undefined,
    };
    return this.put(`${this.getUsersRoute()}/sessions/device`, body, {groupLabel});
  }

  async getSessionAttributesManifest(): Promise<SessionAttributeField[]> {
    return this.getList(`${this.getUsersRoute()}/sessions/attributes/manifest`);
  }
}
