import {DeepLink} from '@/constants/deep_links';
import {parseDeepLink} from '@/utils/deep_links';
import {parseUrl, safeDecodeURIComponent} from '@/utils/url/parse';

import {replaceNodes, type InlineEntity, type MdDocument} from '../parser/tree';

/** Turns links with which an agent cites a post or channel of this server into nodes of their own. */
export function processInlineEntities(root: MdDocument, serverUrl?: string): void {
  replaceNodes(root, (node) => {
    const entity = node.type === 'link' ? parseCitationUrl(node.href, serverUrl) : undefined;
    return entity && [{type: 'inline_entity_link', ...entity}];
  });
}

function parseCitationUrl(linkUrl: string, serverUrl?: string): InlineEntity | undefined {
  const decoded = safeDecodeURIComponent(linkUrl);
  const {search} = parseUrl(decoded);
  if (!search || new URLSearchParams(search).get('view') !== 'citation') {
    return undefined;
  }
  // This checks the address as written, which is what gets opened: "%2F" can hide its true host from the decoded one.
  if (serverUrl && !isOnServer(linkUrl, serverUrl)) {
    return undefined;
  }

  const link = parseDeepLink(decoded);
  switch (link.type) {
    case DeepLink.Permalink:
      return {entityType: 'POST', entityId: link.data.postId, linkUrl};
    case DeepLink.Channel:
      return {entityType: 'CHANNEL', entityId: link.data.channelName, linkUrl};
    default:
      return undefined;
  }
}

/** The port counts only where the server's address names one. */
function isOnServer(url: string, serverUrl: string): boolean {
  const {host, hostname} = parseUrl(url.toLowerCase());
  return [host, hostname].includes(parseUrl(serverUrl.toLowerCase()).host);
}
