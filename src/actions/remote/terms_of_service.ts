import {type ActionResult, remoteAction, requestAction} from '@/actions/frame';
import {getCurrentUser} from '@/database/queries/user';

export type Terms = {id: string; text: string};

export function fetchTermsOfService(serverUrl: string): Promise<ActionResult<{terms?: Terms}>> {
  return requestAction('fetchTermsOfService', serverUrl, async (client) => ({terms: await client.getTermsOfService()}));
}

export function updateTermsOfServiceStatus(serverUrl: string, id: string, accepted: boolean): Promise<ActionResult> {
  return remoteAction('updateTermsOfServiceStatus', serverUrl, async ({client, database}) => {
    await client.updateMyTermsOfServiceStatus(id, accepted);
    const user = await getCurrentUser(database);
    await user?.update((row) => {
      row.termsOfServiceId = accepted ? id : '';
      row.termsOfServiceCreateAt = accepted ? Date.now() : 0;
    });
    return {};
  });
}
