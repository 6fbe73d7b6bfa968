import {getDocumentAsync} from 'expo-document-picker';
import {type ImagePickerAsset, launchCameraAsync, launchImageLibraryAsync} from 'expo-image-picker';
import {Asset} from 'expo-media-library';

import {files} from '@/platform/files';
import {nameOf} from '@/platform/files/paths';
import {logWarning} from '@/utils/log';

import type {PickedFile, PickersDriver} from './index';

/** The library makes an empty file here, which the camera fills. If the app is ended meanwhile, the file stays. */
const CAMERA_FOLDER = 'ImagePicker';

export const driver: PickersDriver = {
  async openCamera(mode) {
    files.deleteCacheFolder(CAMERA_FOLDER);
    const {assets} = await launchCameraAsync({quality: 0.8, mediaTypes: [mode === 'video' ? 'videos' : 'images']});
    // Waits until the photos are saved, because the caller deletes the originals.
    await Promise.all(assets?.map(({uri}) => saveToLibrary(uri)) ?? []);
    return assets?.map(fromMedia) ?? [];
  },

  async openLibrary(selectionLimit) {
    const {assets} = await launchImageLibraryAsync({
      quality: 1,
      mediaTypes: ['images', 'videos'],
      allowsMultipleSelection: selectionLimit !== 1,
      selectionLimit,
    });
    return assets?.map(fromMedia) ?? [];
  },

  async pickDocuments({type, multiple}) {
    // The caller keeps a copy of its own.
    const {assets} = await getDocumentAsync({type, multiple, copyToCacheDirectory: false});
    return assets?.map(({uri, name, size, mimeType}) => ({uri, fileName: name, fileSize: size, type: mimeType})) ?? [];
  },

  /** The library's own `getPendingResultAsync` knows nothing of a process that was ended. */
  async takeInterrupted() {
    const folder = `${files.cacheDir}/${CAMERA_FOLDER}`;
    const taken = files.list(folder).flatMap((name) => {
      const {uri, size} = files.info(`${folder}/${name}`);
      return size > 0 ? {uri, fileName: name, fileSize: size} : [];
    });
    await Promise.all(taken.map(({uri}) => saveToLibrary(uri)));
    return taken;
  },
};

/** A failure is only logged, because the photo can be sent all the same. */
async function saveToLibrary(uri: string) {
  await Asset.create(uri).catch((error: unknown) => logWarning('Saving to the photo library failed', error));
}

/** Without a size: the library tells that of a photo before it was compressed. */
function fromMedia({uri, fileName, mimeType, width, height}: ImagePickerAsset): PickedFile {
  return {uri, fileName: fileName ?? nameOf(uri), type: mimeType, width, height};
}
