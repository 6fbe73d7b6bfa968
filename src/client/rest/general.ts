import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {HttpAnswer} from '@/platform/http';
import type {ClientConfig, ClientLicense} from '@/types/config';
import type {PerformanceReport} from '@/types/performance';
import type {
  ChannelRetentionPolicy,
  GlobalRetentionPolicy,
  RetentionPolicyPage,
  TeamRetentionPolicy,
} from '@/types/retention';
import type {RawRole} from '@/types/role';
import {buildQueryString} from '@/utils/query_string';
import {isRecord} from '@/utils/type_tests';

import {ClientBase, type StatusAnswer} from './base';
import {ClientError} from './error';
import type {RequestGroupLabel} from './request_options';
import {isConfig, isList} from './shapes';

export class ClientGeneral extends ClientBase {
  /** Returns the whole answer, since its status and headers matter as much as its data. */
  async ping(deviceId?: string, timeoutInterval?: number, groupLabel?: RequestGroupLabel): Promise<HttpAnswer> {
    const device = deviceId ? `&device_id=${encodeURIComponent(deviceId).replaceAll('%3A', ':')}` : '';
    const path = `${this.urlVersion}/system/ping?time=${Date.now()}${device}`;
    return this.doFetch(path, {method: 'get', timeoutInterval, groupLabel}, false);
  }

  async getClientConfigOld(groupLabel?: RequestGroupLabel): Promise<ClientConfig> {
    return this.get(`${this.urlVersion}/config/client?format=old`, {groupLabel, shape: isConfig});
  }

  async getClientLicenseOld(groupLabel?: RequestGroupLabel): Promise<ClientLicense> {
    return this.get(`${this.urlVersion}/license/client?format=old`, {groupLabel, shape: isRecord});
  }

  async getTimezones(): Promise<string[]> {
    return this.getList(this.getTimezonesRoute());
  }

  async getGlobalDataRetentionPolicy(groupLabel?: RequestGroupLabel): Promise<GlobalRetentionPolicy> {
    return this.get(`${this.getGlobalDataRetentionRoute()}/policy`, {groupLabel});
  }

  async getTeamDataRetentionPolicies(
    userId: string,
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    groupLabel?: RequestGroupLabel,
  ): Promise<RetentionPolicyPage<TeamRetentionPolicy>> {
    const query = buildQueryString({page, per_page: perPage});
    return this.get(`${this.getGranularDataRetentionRoute(userId)}/team_policies${query}`, {groupLabel});
  }

  async getChannelDataRetentionPolicies(
    userId: string,
    page = 0,
    perPage = PER_PAGE_DEFAULT,
    groupLabel?: RequestGroupLabel,
  ): Promise<RetentionPolicyPage<ChannelRetentionPolicy>> {
    const query = buildQueryString({page, per_page: perPage});
    return this.get(`${this.getGranularDataRetentionRoute(userId)}/channel_policies${query}`, {groupLabel});
  }

  async getRolesByNames(roleNames: readonly string[], groupLabel?: RequestGroupLabel): Promise<RawRole[]> {
    return this.lookUp(`${this.getRolesRoute()}/names`, roleNames, {groupLabel, shape: isList});
  }

  async getRedirectLocation(url: string): Promise<{location?: string} | undefined> {
    return url ? this.get(`${this.getRedirectLocationRoute()}${buildQueryString({url})}`) : undefined;
  }

  async sendPerformanceReport(report: PerformanceReport): Promise<StatusAnswer> {
    return this.post(this.getPerformanceRoute(), report);
  }

  async logClientError(message: string, level = 'ERROR'): Promise<unknown> {
    const url = `${this.urlVersion}/logs`;
    if (!this.enableLogging) {
      throw new ClientError(this.getBaseRoute(), {message: 'Logging disabled.', url});
    }
    return this.post(url, {message, level});
  }
}
