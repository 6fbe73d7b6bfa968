import type {RawPropertyField, RawPropertyValue} from '@/types/property';
import {safeArrayCast} from '@/utils/json';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';
import {pathSegment} from './path_segment';
import type {RequestGroupLabel} from './request_options';

type PropertyFieldSearch = {object_types: string[]; target_type: string; target_id?: string};

/** All methods return a list, even when the server answers null for an empty one. */
export class ClientProperties extends ClientBase {
  async getPropertyFields(
    groupName: string,
    objectType: string,
    targetType: string,
    targetId?: string,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawPropertyField[]> {
    const query = buildQueryString({target_type: targetType, target_id: targetId});
    const path = `${this.getPropertyGroupRoute(groupName)}/${pathSegment(objectType)}/fields${query}`;
    return safeArrayCast(await this.get<RawPropertyField[]>(path, {groupLabel}));
  }

  async searchPropertyFields(
    groupName: string,
    search: PropertyFieldSearch,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawPropertyField[]> {
    const path = `${this.getPropertyGroupRoute(groupName)}/fields/search`;
    return safeArrayCast(await this.post<RawPropertyField[]>(path, search, {onlyReads: true, groupLabel}));
  }

  async getPropertyValues(
    groupName: string,
    objectType: string,
    targetId: string,
    groupLabel?: RequestGroupLabel,
  ): Promise<RawPropertyValue[]> {
    const path = `${this.getPropertyGroupRoute(groupName)}/${pathSegment(objectType)}/values/${pathSegment(targetId)}`;
    return safeArrayCast(await this.get<RawPropertyValue[]>(path, {groupLabel}));
  }

  async getSystemPropertyValues(groupName: string, groupLabel?: RequestGroupLabel): Promise<RawPropertyValue[]> {
    const path = `${this.getPropertyGroupRoute(groupName)}/system/values`;
    return safeArrayCast(await this.get<RawPropertyValue[]>(path, {groupLabel}));
  }

  private getPropertyGroupRoute(groupName: string) {
    return `${this.urlVersion}/properties/groups/${pathSegment(groupName)}`;
  }
}
