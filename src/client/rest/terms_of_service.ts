import {ClientBase, type StatusAnswer} from './base';

export class ClientTos extends ClientBase {
  async getTermsOfService(): Promise<{id: string; text: string}> {
    return this.get(`${this.urlVersion}/terms_of_service`);
  }

  async updateMyTermsOfServiceStatus(termsOfServiceId: string, accepted: boolean): Promise<StatusAnswer> {
    return this.post(`${this.getUserRoute('me')}/terms_of_service`, {termsOfServiceId, accepted});
  }
}
