import {VESK_PLUGIN_ID} from '@/constants/plugins';

import {ClientBase} from './base';

export class ClientVesk extends ClientBase {
  async refreshBadgeCount(): Promise<unknown> {
    return this.post(`${this.getPluginRoute(VESK_PLUGIN_ID)}/api/v1/badge_count/refresh`);
  }

  async getReadOnlyChannels(): Promise<{channel_names?: string[] | null; can_post?: boolean}> {
    return this.get(`${this.getPluginRoute(VESK_PLUGIN_ID)}/api/v1/readonly-channels`);
  }
}
