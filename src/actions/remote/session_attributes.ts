import {type ActionResult, requestAction} from '@/actions/frame';
import type {SessionAttributeField} from '@/platform/http';

/** Which facts about the device the server wants with each request. */
export function fetchSessionAttributesManifest(
  serverUrl: string,
): Promise<ActionResult<{manifest: SessionAttributeField[]}>> {
  return requestAction(
    'fetchSessionAttributesManifest',
    serverUrl,
    async (client) => ({manifest: await client.getSessionAttributesManifest()}),
    {logoutCheck: 'off'},
  );
}
