import type {ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {type CopyOffer, offerToCopy} from '@/components/bottom_sheet/copy_sheet';
import {PressableText} from '@/components/press/pressable_text';
import {useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {useTheme} from '@/theme/provider';
import {isCopyProtected} from '@/utils/copy_protection';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {isEmail} from '@/utils/text';
import {findOtherHost} from '@/utils/url/disguise';
import {openLink} from '@/utils/url/open_link';
import {isParsableUrl, isValidUrl} from '@/utils/url/parse';

import {textOf} from '../renderer/drawn_text';
import {getMarkdownTextStyles} from '../styles/styles';

type Props = {href: string; onLinkLongPress?: (url: string) => void; children: ReactNode};

/** Set on the link, not on the text in it, where it would replace the line through deleted words. */
const UNDERLINED = {textDecorationLine: 'underline'} as const;

const messages = defineMessages({
  copyEmail: {id: 'mobile.markdown.link.copy_email', defaultMessage: 'Copy Email Address'},
  copyUrl: {id: 'mobile.markdown.link.copy_url', defaultMessage: 'Copy URL'},
  disguised: {id: 'mobile.markdown.link.disguised', defaultMessage: 'This link leads elsewhere'},
  open: {id: 'mobile.markdown.link.open', defaultMessage: 'Open'},
});

export function MarkdownLink({href, onLinkLongPress = offerToCopyLink, children}: Props) {
  const openLink = useOpenLink();
  const open = usePreventDoubleTap(() => openLink(href, textOf(children)));
  return (
    <PressableText
      target={href}
      onPress={open}
      onLongPress={() => isCopyProtected() || onLinkLongPress(href)}
      style={[getMarkdownTextStyles(useTheme()).link, UNDERLINED]}
    >
      {children}
    </PressableText>
  );
}

/**
 * Follows an address: inside the app when it leads to something on the current server, else outside. It asks first when
 * `label`, by which somebody has called the link, names the address of another host.
 */
export function useOpenLink(): (url: string, label?: string) => Promise<void> {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  return async (url, label = '') => {
    const host = findOtherHost(label, url);
    const question = intl.formatMessage(
      {id: 'mobile.markdown.link.disguised_question', defaultMessage: 'Its text names another address. Open {host}?'},
      {host},
    );
    if (!host || (await askYesOrNo(intl, {title: messages.disguised, question, yes: messages.open}))) {
      await openLink(url, serverUrl, intl);
    }
  };
}

export function offerToCopyLink(href: string): void {
  offerToCopy(copyOfferOfLink(href));
}

export function copyOfferOfLink(href: string): CopyOffer {
  const text = href.replace(/^mailto:/, '');
  return {label: isEmail(text) ? messages.copyEmail : messages.copyUrl, text, isShown: true};
}

/** Writes a link's text in the usual form of an address. A text that is not an address stays as it is. */
export function parseLinkLiteral(literal: string): string {
  return isValidUrl(literal) && isParsableUrl(literal) ? new URL(literal).href : literal.replace(/^www\./i, 'www.');
}
