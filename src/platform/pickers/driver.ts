import {getDocumentAsync} from 'expo-document-picker';
import {type ImagePickerAsset, launchCameraAsync, launchImageLibraryAsync} from 'expo-image-picker';
import {Asset} from 'expo-media-library';

import {nameOf} from '@/platform/files/paths';
import {startDetached} from '@/utils/detached';

import type {PickedFile, PickersDriver} from './index';

export const driver: PickersDriver = {
  async openCamera({quality, mediaType, saveToPhotos}) {
    const {assets} = await launchCameraAsync({quality, mediaTypes: [mediaType === 'video' ? 'videos' : 'images']});
    if (saveToPhotos) {
      assets?.forEach(({uri}) => startDetached(Asset.create(uri), 'Saving to the photo library'));
    }
    return assets?.map(fromMedia) ?? [];
  },

  async openLibrary({quality, mediaType, selectionLimit}) {
    const {assets} = await launchImageLibraryAsync({
      quality,
      mediaTypes: mediaType === 'mixed' ? ['images', 'videos'] : ['images'],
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
};

function fromMedia({uri, fileName, fileSize, mimeType, width, height}: ImagePickerAsset): PickedFile {
  return {uri, fileName: fileName ?? nameOf(uri), fileSize, type: mimeType, width, height};
}
