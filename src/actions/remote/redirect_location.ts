import {type ActionResult, remoteAction} from '@/actions/frame';
import {setSystemValue} from '@/actions/local/system';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {getExpandedLinks} from '@/database/queries/system';
import {inOrder} from '@/utils/in_order';

// The results are stored in one value, which each write reads first. So the links of one message must take turns.
const inTurn = inOrder();

/** Asks the server where a shortened link leads, and remembers it. */
export function getRedirectLocation(
  serverUrl: string,
  link: string,
): Promise<ActionResult<{expandedLink?: {location?: string}}>> {
  return remoteAction('getRedirectLocation', serverUrl, async ({client, database}) => {
    const expandedLink = await client.getRedirectLocation(link);
    const location = expandedLink?.location;
    if (location) {
      await inTurn([serverUrl], async () => {
        const links = {...(await getExpandedLinks(database)), [link]: location};
        return setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.EXPANDED_LINKS, links);
      });
    }
    return {expandedLink};
  });
}
