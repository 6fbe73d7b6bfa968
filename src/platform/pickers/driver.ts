import {getDocumentAsync} from 'expo-document-picker';
import {
  getPendingResultAsync,
  type ImagePickerAsset,
  launchCameraAsync,
  launchImageLibraryAsync,
} from 'expo-image-picker';
import {Asset} from 'expo-media-library';

import {nameOf} from '@/platform/files/paths';
import {logWarning} from '@/utils/log';

import type {PickedFile, PickersDriver} from './index';

export const driver: PickersDriver = {
  async openCamera(mode) {
    const {assets} = await launchCameraAsync({quality: 0.8, mediaTypes: [mode === 'video' ? 'videos' : 'images']});
    // To its end, since the caller deletes the original.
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

  async takeInterrupted() {
    const result = await getPendingResultAsync();
    return result && 'assets' in result ? (result.assets?.map(fromMedia) ?? []) : [];
  },
};

/** Without it the photo can be sent all the same. */
async function saveToLibrary(uri: string) {
  await Asset.create(uri).catch((error: unknown) => logWarning('Saving to the photo library failed', error));
}

function fromMedia({uri, fileName, fileSize, mimeType, width, height}: ImagePickerAsset): PickedFile {
  return {uri, fileName: fileName ?? nameOf(uri), fileSize, type: mimeType, width, height};
}
