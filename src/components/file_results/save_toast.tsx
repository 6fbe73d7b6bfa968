import {useRef, useState} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {updateLocalFilePath} from '@/actions/local/file';
import {ensureLocalFile} from '@/actions/remote/local_file';
import {useServerUrl} from '@/database/server_context';
import {documents} from '@/platform/documents';
import type {Transfer} from '@/platform/http';
import {appInfo} from '@/platform/runtime';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {startDetached} from '@/utils/detached';
import {isImage} from '@/utils/file/kinds';
import {hasWriteStoragePermission} from '@/utils/file/permission';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {logDebug} from '@/utils/log';

import {ProgressBar} from '../progress_bar';
import {Toast} from '../toast';
import {TouchFeedback} from '../touch_feedback';
import {VimbraIcon} from '../vimbra_icon';
import {saveLocationOf} from './offers';

const OUTCOME_MS = 3500;
const WHITE = '#FFF';

const outcomes = defineMessages({
  downloadFailed: {id: 'download.error', defaultMessage: 'Unable to download the file. Try again later'},
  imageSaved: {id: 'gallery.image_saved', defaultMessage: 'Image saved'},
  saveFailed: {id: 'gallery.save_failed', defaultMessage: 'Unable to save the file'},
  videoSaved: {id: 'gallery.video_saved', defaultMessage: 'Video saved'},
});

type Outcome = keyof typeof outcomes;
type Props = {file: FileInfo; onDone: () => void};

/** Downloads the file and hands it to the user, telling how far it is and how it ended. */
export function SaveToast(props: Props) {
  const intl = useIntl();
  const {progress, outcome, cancel} = useSaving(props);
  if (outcome) {
    const hasFailed = outcome === 'downloadFailed' || outcome === 'saveFailed';
    return (
      <Toast
        animatedStyle={styles.place}
        style={hasFailed ? styles.failed : styles.saved}
        iconName={hasFailed ? 'alert-circle-outline' : 'check'}
        message={intl.formatMessage(outcomes[outcome])}
        textStyle={styles.text}
      />
    );
  }
  return (
    <Toast animatedStyle={styles.place} style={styles.running}>
      <View style={styles.progress}>
        <Text style={[styles.title, styles.text]}>
          {intl.formatMessage({id: 'gallery.downloading', defaultMessage: 'Downloading...'})}
        </Text>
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

/** When the toast has gone its download still ends up in the cache, but nothing is saved. */
function useSaving({file, onDone}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const timer = useLatestTimer();
  const run = useNewestRun();
  const download = useRef<Transfer<string>>(undefined);
  const [progress, setProgress] = useState(0);
  const [outcome, setOutcome] = useState<Outcome>();

  async function downloadAndSave(isWanted: () => boolean) {
    download.current = ensureLocalFile(serverUrl, file).progress((fraction) => setProgress(fraction));
    const result = await download.current.then(
      (path) => (isWanted() ? save(intl, serverUrl, file, path) : undefined),
      () => 'downloadFailed' as const,
    );
    if (isWanted()) {
      setOutcome(result);
      timer.start(result ? OUTCOME_MS : 0, onDone);
    }
  }
  useDidMount(() => startDetached(downloadAndSave(run.begin()), 'Saving a file'));

  function cancel() {
    run.cancel();
    download.current?.cancel();
    onDone();
  }
  return {progress, outcome, cancel};
}

/** No outcome where the device has spoken to the user itself. */
async function save(intl: IntlShape, serverUrl: string, file: FileInfo, path: string): Promise<Outcome | undefined> {
  try {
    if (!(await hasWriteStoragePermission(intl))) {
      return undefined;
    }
    if (saveLocationOf(serverUrl, file) === 'FilesApp') {
      await documents.saveFile(path);
      return undefined;
    }
    await documents.saveToPhotos(path, {type: isImage(file) ? 'photo' : 'video', album: appInfo.displayName});
    await updateLocalFilePath(serverUrl, file.id ?? '', path);
    return isImage(file) ? 'imageSaved' : 'videoSaved';
  } catch (error) {
    logDebug('error on saving a file', error);
    return 'saveFailed';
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
