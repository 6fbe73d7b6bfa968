import {General} from '@/constants/general';
import type {RawPost} from '@/types/post';

import {ClientBase} from './base';

export class ClientNPS extends ClientBase {
  /** Makes the feedback bot write to the current user. */
  async npsGiveFeedbackAction(): Promise<RawPost> {
    return this.post(`${this.getPluginRoute(General.NPS_PLUGIN_ID)}/api/v1/give_feedback`);
  }
}
