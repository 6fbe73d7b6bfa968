import {useState} from 'react';
import {StyleSheet} from 'react-native';

import type {AlertButton} from '@/platform/alerts';
import {setClipboardText} from '@/platform/clipboard';
import {Dialog} from '@/platform/dialog';
import {SecurePdfView} from '@/platform/pdf';
import {createFact, useSignal} from '@/platform/signal';
import {startDetached} from '@/utils/detached';
import {getIntlShape} from '@/utils/intl';

/** What a phone would hand to another app: a text to copy, files to download, a document to read. */
type Offer = {title: string; text?: string; pdf?: string; download?: () => void};

type OpenOffer = Offer & {close: () => void};

const openOffer = createFact<OpenOffer | undefined>('offer', undefined);

/** Settles when the dialog has closed. */
export function showOffer(offer: Offer): Promise<void> {
  openOffer.get()?.close();
  return new Promise((resolve) => {
    const close = () => {
      openOffer.set(undefined);
      resolve();
    };
    openOffer.set({...offer, close});
  });
}

export function OfferHost() {
  const offer = useSignal(openOffer.onChange, openOffer.get);
  if (!offer) {
    return null;
  }
  return (
    <Dialog title={offer.title} message={offer.text} buttons={buttonsOf(offer)} onCancel={offer.close}>
      {offer.pdf && <PdfPreview key={offer.pdf} path={offer.pdf} />}
    </Dialog>
  );
}

function buttonsOf({text, download, close}: OpenOffer): AlertButton[] {
  const intl = getIntlShape();
  const buttons: AlertButton[] = [
    {text: intl.formatMessage({id: 'channel_info.close', defaultMessage: 'Close'}), onPress: close},
  ];
  if (text) {
    buttons.push({
      text: intl.formatMessage({id: 'report_a_problem.metadata.copy', defaultMessage: 'Copy'}),
      onPress: () => startDetached(setClipboardText(text).then(close), 'Copying'),
    });
  }
  if (download) {
    buttons.push({
      text: intl.formatMessage({id: 'screen.search.results.file_options.download', defaultMessage: 'Download'}),
      onPress: download,
    });
  }
  return buttons;
}

/** A document that cannot be shown here, or has a password, can still be downloaded. */
function PdfPreview({path}: {path: string}) {
  const [canShow, setCanShow] = useState(true);
  const giveUp = () => setCanShow(false);
  const ignore = () => {};
  return (
    canShow && (
      <SecurePdfView
        source={path}
        allowLinks={false}
        style={styles.pdf}
        onLoadError={giveUp}
        onPasswordRequired={giveUp}
        onPasswordFailed={giveUp}
        onPasswordFailureLimitReached={giveUp}
        onLoad={ignore}
        onTap={ignore}
        onLinkPressed={ignore}
        onLinkPressedDisabled={ignore}
      />
    )
  );
}

const styles = StyleSheet.create({
  pdf: {height: 480},
});
