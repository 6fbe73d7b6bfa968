import {useRef, useState} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {updateLocalFilePath} from '@/actions/local/file';
import {ensureLocalFile, ensureLocalProfileImage} from '@/actions/remote/local_file';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {Toast} from '@/components/snack_bar/toast';
import {ProgressBar} from '@/components/states/progress_bar';
import {GALLERY_FOOTER_HEIGHT} from '@/constants/gallery';
import {useServerUrl} from '@/database/server_context';
import {useAnnouncement} from '@/platform/announcer';
import {documents} from '@/platform/documents';
import type {Transfer} from '@/platform/http';
import {appInfo} from '@/platform/runtime';
import {typography} from '@/theme/typography';
import type {GalleryItem} from '@/types/gallery';
import {isStorageFull} from '@/utils/database_errors';
import {startDetached} from '@/utils/detached';
import {STORAGE_FULL} from '@/utils/errors';
import {hasWriteStoragePermission} from '@/utils/file/permission';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {logDebug} from '@/utils/log';

import {galleryItemToFileInfo} from '../gallery/items';
import {VimbraIcon} from '../vimbra_icon';
import {saveLocationOf} from './offers';
import {openLocalFile} from './open_file';

const OUTCOME_MS = 3500;
const WHITE = '#FFF';

const titles = defineMessages({
  downloading: {id: 'gallery.downloading', defaultMessage: 'Downloading...'},
  external: {id: 'gallery.downloading', defaultMessage: 'Downloading...'},
  opening: {id: 'gallery.opening', defaultMessage: 'Opening...'},
  sharing: {id: 'gallery.preparing', defaultMessage: 'Preparing...'},
});

const failures = defineMessages({
  downloadFailed: {id: 'download.error', defaultMessage: 'Unable to download the file. Try again later'},
  saveFailed: {id: 'gallery.save_failed', defaultMessage: 'Unable to save the file'},
  storageFull: STORAGE_FULL,
});

const successes = defineMessages({
  imageSaved: {id: 'gallery.image_saved', defaultMessage: 'Image saved'},
  videoSaved: {id: 'gallery.video_saved', defaultMessage: 'Video saved'},
});

const outcomes = {...failures, ...successes};

type Outcome = keyof typeof outcomes;
/** 'external' only downloads the file, without saving, opening or sharing it. */
export type DownloadAction = keyof typeof titles;

type Props = {
  action: DownloadAction;
  item: GalleryItem;
  enableSecureFilePreview: boolean;
  /** The toast stands above the gallery's footer. */
  galleryView?: boolean;
  onDone: () => void;
};

/** Downloads the file and saves, opens or shares it, telling how far it is and how it ended. */
export function DownloadWithAction(props: Props) {
  const intl = useIntl();
  const {progress, outcome, cancel} = useDownload(props);
  const insets = useSafeAreaInsets();
  const title = intl.formatMessage(titles[props.action]);
  useAnnouncement(!outcome && title);
  const place = [styles.place, props.galleryView && {bottom: insets.bottom + GALLERY_FOOTER_HEIGHT + 8}];
  if (outcome) {
    const hasFailed = outcome in failures;
    return (
      <Toast
        animatedStyle={place}
        style={hasFailed ? styles.failed : styles.saved}
        iconName={hasFailed ? 'alert-circle-outline' : 'check'}
        message={intl.formatMessage(outcomes[outcome])}
      />
    );
  }
  return (
    <Toast animatedStyle={place} style={styles.running}>
      <View style={styles.progress}>
        <Text style={[styles.title, styles.text]}>{title}</Text>
        <ProgressBar progress={progress} color={WHITE} containerStyle={styles.bar} />
      </View>
      <TouchFeedback
        onPress={cancel}
        hitSlop={10}
        accessibilityLabel={intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'})}
      >
        <VimbraIcon name='close' color={WHITE} />
      </TouchFeedback>
    </Toast>
  );
}

/** If the toast is removed, the download still ends up in the cache, but nothing is done with it. */
function useDownload({action, item, enableSecureFilePreview, onDone}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const timer = useLatestTimer();
  const run = useNewestRun();
  const download = useRef<Transfer<string>>(undefined);
  const [progress, setProgress] = useState(0);
  const [outcome, setOutcome] = useState<Outcome>();
  const file = galleryItemToFileInfo(item);

  async function handOver(path: string): Promise<Outcome | undefined> {
    if (action === 'downloading') {
      return save(intl, serverUrl, item, path);
    }
    if (action === 'sharing') {
      startDetached(documents.shareFile(path), 'Sharing a file');
    } else if (action === 'opening') {
      startDetached(openLocalFile(intl, file, path, enableSecureFilePreview), 'Opening a file');
    } else {
      await updateLocalFilePath(serverUrl, item.id, path);
    }
    return undefined;
  }

  async function downloadAndAct(isWanted: () => boolean) {
    download.current =
      item.type === 'avatar' ? ensureLocalProfileImage(serverUrl, item) : ensureLocalFile(serverUrl, file);
    const result = await download.current
      .progress((fraction) => setProgress(fraction))
      .then(
        (path) => (isWanted() ? handOver(path) : undefined),
        (error: unknown) => (isStorageFull(error) ? 'storageFull' : 'downloadFailed'),
      );
    if (isWanted()) {
      setOutcome(result);
      timer.start(result ? OUTCOME_MS : 0, onDone);
    }
  }
  useDidMount(() => startDetached(downloadAndAct(run.begin()), 'Downloading a file'));

  function cancel() {
    run.cancel();
    download.current?.cancel();
    onDone();
  }
  return {progress, outcome, cancel};
}

/** Resolves to no outcome if the system has already told the user. */
async function save(intl: IntlShape, serverUrl: string, item: GalleryItem, path: string): Promise<Outcome | undefined> {
  try {
    if (!(await hasWriteStoragePermission(intl))) {
      return undefined;
    }
    if (saveLocationOf(serverUrl, galleryItemToFileInfo(item)) === 'FilesApp') {
      await documents.saveFile(path);
      return undefined;
    }
    await documents.saveToPhotos(path, appInfo.displayName);
    if (item.type !== 'avatar') {
      await updateLocalFilePath(serverUrl, item.id, path);
    }
    return item.type === 'video' ? 'videoSaved' : 'imageSaved';
  } catch (error) {
    logDebug('error on saving a file', error);
    return isStorageFull(error) ? 'storageFull' : 'saveFailed';
  }
}

const styles = StyleSheet.create({
  place: {position: 'absolute', bottom: 16, opacity: 1},
  running: {gap: 16, backgroundColor: '#3F4350'},
  failed: {backgroundColor: '#D24B4E'},
  saved: {backgroundColor: '#3DB887'},
  progress: {flex: 1},
  title: typography('Body', 75, 'SemiBold'),
  text: {color: WHITE},
  bar: {paddingVertical: 5},
});
