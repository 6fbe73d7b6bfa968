import {StyleSheet, View} from 'react-native';

import {waitingUploads} from '@/actions/remote/waiting_files';
import {ProgressBar} from '@/components/states/progress_bar';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';

/** Dims a file that is uploading, with a bar at its lower edge. */
export function UploadProgress({progress}: {progress: number}) {
  return (
    <View style={styles.cover}>
      <ProgressBar progress={progress} color={useTheme().buttonBg} containerStyle={styles.bar} />
    </View>
  );
}

/**
 * Like `UploadProgress`, for a file whose message is in the list already. Shows nothing unless the file is uploading.
 */
export function PostedUploadProgress({fileId = ''}: {fileId?: string}) {
  const progress = waitingUploads.of(useServerUrl(), fileId).useValue();
  return progress === undefined ? null : <UploadProgress progress={progress} />;
}

const styles = StyleSheet.create({
  cover: {
    position: 'absolute',
    inset: -1,
    justifyContent: 'flex-end',
    borderRadius: 4,
    backgroundColor: 'rgba(0, 0, 0, 0.1)',
    pointerEvents: 'none',
  },
  bar: {paddingVertical: 0},
});
