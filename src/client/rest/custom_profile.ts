import type {CustomProfileValues, RawCustomProfileField} from '@/types/custom_profile';

import {ClientBase} from './base';

export class ClientCustomAttributes extends ClientBase {
  async getCustomProfileAttributeFields(): Promise<RawCustomProfileField[]> {
    return this.getList(`${this.getCustomProfileAttributesRoute()}/fields`);
  }

  async getCustomProfileAttributeValues(userId: string): Promise<CustomProfileValues | null> {
    return this.get(this.getUserCustomProfileAttributesRoute(userId));
  }

  /** Changes the current user's values. */
  async updateCustomProfileAttributeValues(values: CustomProfileValues): Promise<CustomProfileValues> {
    return this.patch(`${this.getCustomProfileAttributesRoute()}/values`, values);
  }
}
