import {useEffect, useEffectEvent, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {saveLocationOf} from '@/components/files/offers';
import {useVideoStill} from '@/components/files/video_file';
import {galleryItemToFileInfo, galleryItemUris} from '@/components/gallery/items';
import {CachedImage} from '@/components/pictures/cached_image';
import {useServerUrl} from '@/database/server_context';
import {observeReturn} from '@/managers/websocket/outage';
import {getLocalFilePathFromFile} from '@/utils/file/cache';

import {FileNotice, type PageProps} from '../document_page';
import {useVideoPlace} from '../room_for_bars';
import {Player} from './player';

const messages = defineMessages({
  disabled: {
    id: 'mobile.downloader.disabled_description',
    defaultMessage: 'File downloads are disabled on this server. Please contact your System Admin for more details.',
  },
  download: {id: 'video.download', defaultMessage: 'Download video'},
  failed: {id: 'video.failed_description', defaultMessage: 'An error occurred while trying to play the video.'},
  mustDownload: {id: 'video.download_description', defaultMessage: 'This video must be downloaded to play it.'},
  onlyPdf: {
    id: 'mobile.document_preview.only_pdf_description',
    defaultMessage: 'Only PDF files can be previewed. Downloads are not allowed on this server.',
  },
});

type Props = PageProps & {
  isCurrent: boolean;
  startsAtOnce: boolean;
  hasBars: boolean;
  /** By item: how far each video has played, in seconds. */
  times: Map<string, number>;
};

/**
 * Only the current page has a player. A video that cannot be played from the server is tried again once downloaded.
 * When the server returns, what has failed is tried again, but only if nothing plays: that would be interrupted.
 */
export function VideoPage({isCurrent, startsAtOnce, hasBars, times, ...page}: Props) {
  const {item, toggleBars} = page;
  const serverUrl = useServerUrl();
  const file = galleryItemToFileInfo(item);
  const still = useVideoStill(file);
  const place = useVideoPlace(hasBars);
  const [failedUris, setFailedUris] = useState<string[]>([]);
  const downloaded = {...item, uri: getLocalFilePathFromFile(serverUrl, file)};
  const uris = [item, downloaded].flatMap((each) => galleryItemUris(serverUrl, each));
  const uri = uris.find((candidate) => !failedUris.includes(candidate));
  if (!uri) {
    const isRemote = uris.every((failed) => failed.startsWith('http'));
    return <VideoError {...page} isRemote={isRemote} onReturn={() => setFailedUris([])} />;
  }
  return (
    <>
      {still && <CachedImage source={{uri: still}} contentFit='contain' style={place} />}
      {isCurrent && (
        <Player
          key={uri}
          uri={uri}
          postProps={item.postProps}
          startsAtOnce={startsAtOnce}
          startTime={times.get(item.id)}
          onTime={(seconds) => times.set(item.id, seconds)}
          isFullscreen={!hasBars}
          onFullscreen={toggleBars}
          onError={() => setFailedUris([...failedUris, uri])}
        />
      )}
    </>
  );
}

/** Calls `onReturn` when the server is in reach again. */
function VideoError({isRemote, onReturn, ...page}: PageProps & {isRemote: boolean; onReturn: () => void}) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const tryAgain = useEffectEvent(onReturn);
  useEffect(() => {
    const waiting = observeReturn(serverUrl).subscribe(() => tryAgain());
    return () => waiting.unsubscribe();
  }, [serverUrl]);
  const {item, rules, onDownload} = page;
  if (!isRemote) {
    return <FileNotice {...page} note={messages.failed} />;
  }
  if (rules.enableSecureFilePreview) {
    return <FileNotice {...page} note={messages.onlyPdf} />;
  }
  if (!rules.canDownloadFiles || !saveLocationOf(serverUrl, galleryItemToFileInfo(item))) {
    return <FileNotice {...page} note={messages.disabled} />;
  }
  const button = {text: formatMessage(messages.download), onPress: () => onDownload('external')};
  return <FileNotice {...page} note={messages.mustDownload} button={button} />;
}
