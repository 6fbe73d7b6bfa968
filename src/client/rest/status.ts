import type {RawUserStatus, UserCustomStatus} from '@/types/user';

import {ClientBase, type StatusAnswer} from './base';
import type {RequestGroupLabel} from './request_options';

export class ClientStatuses extends ClientBase {
  async getStatusesByIds(userIds: readonly string[]): Promise<RawUserStatus[]> {
    return this.lookUp(`${this.getUsersRoute()}/status/ids`, userIds);
  }

  async getStatus(userId: string, groupLabel?: RequestGroupLabel): Promise<RawUserStatus> {
    return this.get(`${this.getUserRoute(userId)}/status`, {groupLabel});
  }

  async updateStatus(status: RawUserStatus): Promise<RawUserStatus> {
    return this.put(`${this.getUserRoute(status.user_id)}/status`, status);
  }

  async updateCustomStatus(customStatus: UserCustomStatus): Promise<StatusAnswer> {
    return this.put(`${this.getUserRoute('me')}/status/custom`, customStatus);
  }

  async unsetCustomStatus(): Promise<StatusAnswer> {
    return this.delete(`${this.getUserRoute('me')}/status/custom`);
  }

  async removeRecentCustomStatus(customStatus: UserCustomStatus): Promise<StatusAnswer> {
    return this.post(`${this.getUserRoute('me')}/status/custom/recent/delete`, customStatus);
  }
}
