import type {AppCallRequest} from '@/types/app';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';
import type {RequestGroupLabel} from './request_options';

const USER_AGENT = 'mobile';

export class ClientApps extends ClientBase {
  /** `trackAsSubmit` is true for submissions, and false for fetching a form or looking up its values. */
  async executeAppCall(call: AppCallRequest, trackAsSubmit: boolean): Promise<unknown> {
    const context = {...call.context, user_agent: USER_AGENT, track_as_submit: trackAsSubmit};
    return this.post(`${this.getAppsProxyRoute()}/api/v1/call`, {...call, context});
  }

  async getAppsBindings(
    userId: string,
    channelId: string,
    teamId: string,
    groupLabel?: RequestGroupLabel,
  ): Promise<unknown> {
    const query = buildQueryString({user_id: userId, channel_id: channelId, team_id: teamId, user_agent: USER_AGENT});
    const bindings = await this.get(`${this.getAppsProxyRoute()}/api/v1/bindings${query}`, {groupLabel});
    return bindings ?? [];
  }
}
