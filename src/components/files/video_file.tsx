import {useEffect, useState} from 'react';
import {StyleSheet, useWindowDimensions, View} from 'react-native';

import {CachedImage} from '@/components/pictures/cached_image';
import {pictureHeaders} from '@/components/pictures/cached_image/picture_headers';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useServerUrl} from '@/database/server_context';
import {files} from '@/platform/files';
import {makeVideoStill} from '@/platform/media';
import type {FileInfo} from '@/types/file';
import {fileExists, getLocalFilePathFromFile} from '@/utils/file/cache';
import {calculateDimensions} from '@/utils/images';
import {logDebug} from '@/utils/log';

import {fileDisplayUri} from './display_uri';
import {MOST_OF_WINDOW} from './image_file';

const STILL_TIME_MS = 1000;
const USUAL_SIZE = {width: 1280, height: 720};

type Props = {file: FileInfo; isSingleImage?: boolean; wrapperWidth: number};

/** The thumbnail of a video: a play sign on a still or, where none can be made, on black. */
export function VideoFile({file, isSingleImage, wrapperWidth}: Props) {
  const window = useWindowDimensions();
  const uri = useVideoStill(file);
  const [{width, height}, setSize] = useState(USUAL_SIZE);
  const ownSize = calculateDimensions(
    height,
    width,
    wrapperWidth,
    MOST_OF_WINDOW * Math.max(window.width, window.height),
  );
  return (
    <View style={[styles.frame, isSingleImage ? ownSize : styles.square]}>
      {uri && <CachedImage source={{uri}} contentFit='cover' onLoad={setSize} style={StyleSheet.absoluteFill} />}
      <View style={styles.sign}>
        <VimbraIcon name='play' size={32} color='#FFF' />
      </View>
    </View>
  );
}

/** The address of the video's still, which is made once and kept in this device's cache. */
export function useVideoStill(file: FileInfo): string | undefined {
  const serverUrl = useServerUrl();
  const source = fileDisplayUri(serverUrl, file);
  const destination = getLocalFilePathFromFile(serverUrl, {
    ...file,
    id: file.id ?? file.clientId,
    name: 'still.jpg',
    extension: 'jpg',
  });
  const [made, setMade] = useState<string>();

  useEffect(() => {
    if (!fileExists(destination)) {
      makeVideoStill({source, headers: pictureHeaders(serverUrl, source), timeMs: STILL_TIME_MS, destination}).then(
        () => setMade(destination),
        (error: unknown) => logDebug('error on making a still', error),
      );
    }
  }, [serverUrl, source, destination]);
  return made === destination || fileExists(destination) ? files.displayUri(destination) : undefined;
}

const styles = StyleSheet.create({
  frame: {alignItems: 'center', justifyContent: 'center', borderRadius: 5, overflow: 'hidden', backgroundColor: '#000'},
  square: {width: '100%', aspectRatio: 1},
  sign: {padding: 4, borderRadius: 20, backgroundColor: 'rgba(0, 0, 0, 0.4)'},
});
