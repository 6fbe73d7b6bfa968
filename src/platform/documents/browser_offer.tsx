import {useState} from 'react';
import {StyleSheet, useWindowDimensions} from 'react-native';

import type {AlertButton} from '@/platform/alerts';
import {setClipboardText} from '@/platform/clipboard';
import {Dialog} from '@/platform/dialog';
import {Picture, type PictureAddress, type PictureSize} from '@/platform/images';
import {createFact, useSignal} from '@/platform/signal';
import {startDetached} from '@/utils/detached';
import {getIntlShape} from '@/utils/intl';

/** What the dialog's title, buttons and margins take of the window's height. */
const DIALOG_FRAME = 180;

type Recording = {uri: string; isVideo: boolean};

/** What a phone would hand to another app: a text to copy, files to download, something to read, see or hear. */
type Offer = {
  title: string;
  text?: string;
  pdf?: string;
  picture?: PictureAddress;
  recording?: Recording;
  download?: () => void;
};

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
    <Dialog
      title={offer.title}
      message={offer.text}
      buttons={buttonsOf(offer)}
      onCancel={offer.close}
      isWide={Boolean(offer.pdf || offer.picture || offer.recording?.isVideo)}
    >
      {offer.picture && <PicturePreview key={offer.picture.uri} picture={offer.picture} label={offer.title} />}
      {offer.recording && <RecordingPlayer {...offer.recording} />}
      {offer.pdf && <PdfPreview address={offer.pdf} title={offer.title} />}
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

function useRoom() {
  return useWindowDimensions().height - DIALOG_FRAME;
}

function PicturePreview({picture, label}: {picture: PictureAddress; label: string}) {
  const [{width, height}, setSize] = useState<PictureSize>({width: 0, height: 0});
  const shape = {aspectRatio: width / height || 1, maxHeight: useRoom()};
  return (
    <Picture
      source={picture}
      contentFit='contain'
      accessibilityLabel={label}
      onLoad={setSize}
      style={[styles.wide, shape]}
    />
  );
}

function RecordingPlayer({uri, isVideo}: Recording) {
  const Player = isVideo ? 'video' : 'audio';
  return <Player src={uri} controls autoPlay style={{width: '100%', maxHeight: useRoom()}} />;
}

/** The browser's own viewer. The address has the type of a PDF, so it is never taken for a page. */
function PdfPreview({address, title}: {address: string; title: string}) {
  return <iframe src={address} title={title} style={{border: 0, height: useRoom()}} />;
}

const styles = StyleSheet.create({
  wide: {width: '100%'},
});
