import type {IntlShape} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {afterSheet} from '@/managers/navigation/sheet';
import {type CameraOptions, type PickedFile, pickers, type PickResult} from '@/platform/pickers';
import type {FileInfo} from '@/types/file';
import {hasCameraPermission, hasPhotoPermission, hasStoragePermission} from '@/utils/file/permission';
import {keepPickedFiles} from '@/utils/file/picked';
import {logWarning} from '@/utils/log';

/** Asks for the permission, runs a picker and hands on lasting copies of what the user picked. */
export class FilePickerUtil {
  constructor(
    private readonly intl: IntlShape,
    private readonly serverUrl: string,
    private readonly uploadFiles: (files: FileInfo[]) => void,
  ) {}

  async attachFileFromCamera(mediaType: CameraOptions['mediaType'] = 'photo'): Promise<void> {
    if (await hasCameraPermission(this.intl)) {
      await this.takeResult(
        await pickers.openCamera({mediaType, quality: 0.8, videoQuality: 'high', saveToPhotos: true}),
      );
    }
  }

  async attachFileFromPhotoGallery(selectionLimit = 1): Promise<void> {
    if (await hasPhotoPermission(this.intl)) {
      await this.takeResult(await pickers.openLibrary({mediaType: 'mixed', quality: 1, selectionLimit}));
    }
  }

  async attachFileFromFiles(type = '*/*', multiple = false): Promise<ActionResult> {
    if (!(await hasStoragePermission(this.intl))) {
      return {error: 'no permission'};
    }
    try {
      await this.prepareFileUpload(await pickers.pickDocuments({type, multiple}));
      return {};
    } catch (error) {
      logWarning('Attach failed', error);
      return {error};
    }
  }

  private async takeResult({assets = [], errorMessage}: PickResult) {
    if (errorMessage) {
      logWarning('Attach failed', errorMessage);
    }
    await this.prepareFileUpload(assets);
  }

  private async prepareFileUpload(picked: PickedFile[]) {
    const files = await keepPickedFiles(this.serverUrl, picked);
    if (files.length > 0) {
      await afterSheet(() => this.uploadFiles(files));
    }
  }
}
