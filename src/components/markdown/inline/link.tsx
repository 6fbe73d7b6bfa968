import type {ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {openCopySheet} from '@/components/bottom_sheet/copy_sheet';
import {PressableText} from '@/components/pressable_text';
import {getConfigValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {isCopyProtected} from '@/utils/copy_protection';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {isEmail} from '@/utils/text';
import {openLink} from '@/utils/url/open_link';
import {isParsableUrl, isValidUrl} from '@/utils/url/parse';

type Props = {href: string; onLinkLongPress?: (url: string) => void; children: ReactNode};

const messages = defineMessages({
  copyEmail: {id: 'mobile.markdown.link.copy_email', defaultMessage: 'Copy Email Address'},
  copyUrl: {id: 'mobile.markdown.link.copy_url', defaultMessage: 'Copy URL'},
});

export function MarkdownLink({href, onLinkLongPress = offerToCopyLink, children}: Props) {
  const open = usePreventDoubleTap(useOpenLink());
  return (
    <PressableText onPress={() => open(href)} onLongPress={() => isCopyProtected() || onLinkLongPress(href)}>
      {children}
    </PressableText>
  );
}

/** Follows an address: inside the app when it leads to something on the current server, else outside. */
export function useOpenLink(): (url: string) => Promise<void> {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  return async (url) => openLink(url, serverUrl, (await getConfigValue(database, 'SiteURL')) ?? '', intl);
}

export function offerToCopyLink(href: string): void {
  const address = href.replace(/^mailto:/, '');
  openCopySheet(isEmail(address) ? messages.copyEmail : messages.copyUrl, address);
}

/** Writes a link's text in the usual form of an address. A text that is no address stays as it is. */
export function parseLinkLiteral(literal: string): string {
  return isValidUrl(literal) && isParsableUrl(literal) ? new URL(literal).href : literal.replace(/^www\./i, 'www.');
}
