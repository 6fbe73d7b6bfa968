import type {RawPreference} from '@/types/preference';

import {ClientBase, type StatusAnswer} from './base';
import type {RequestGroupLabel} from './request_options';
import {isList} from './shapes';

export class ClientPreferences extends ClientBase {
  async getMyPreferences(groupLabel?: RequestGroupLabel): Promise<RawPreference[]> {
    return this.getList(this.getPreferencesRoute('me'), {groupLabel, shape: isList});
  }

  async savePreferences(
    userId: string,
    preferences: readonly RawPreference[],
    groupLabel?: RequestGroupLabel,
  ): Promise<StatusAnswer> {
    return this.put(this.getPreferencesRoute(userId), preferences, {groupLabel});
  }

  async deletePreferences(userId: string, preferences: readonly RawPreference[]): Promise<StatusAnswer> {
    return this.post(`${this.getPreferencesRoute(userId)}/delete`, preferences);
  }
}
