import type {IntlShape} from 'react-intl';

import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {afterSheet} from '@/managers/navigation/sheet';
import {showSnackBar} from '@/managers/snack_bar';
import {type CameraOptions, type PickedFile, pickers} from '@/platform/pickers';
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
      await this.attach(pickers.openCamera({mediaType, quality: 0.8, saveToPhotos: true}));
    }
  }

  async attachFileFromPhotoGallery(selectionLimit = 1): Promise<void> {
    if (await hasPhotoPermission(this.intl)) {
      await this.attach(pickers.openLibrary({mediaType: 'mixed', quality: 1, selectionLimit}));
    }
  }

  async attachFileFromFiles({type = '*/*', multiple = false} = {}): Promise<void> {
    if (await hasStoragePermission(this.intl)) {
      await this.attach(pickers.pickDocuments({type, multiple}));
    }
  }

  private async attach(picking: Promise<PickedFile[]>) {
    try {
      const files = await keepPickedFiles(this.serverUrl, await picking);
      if (files.length > 0) {
        await afterSheet(() => this.uploadFiles(files));
      }
    } catch (error) {
      logWarning('Attach failed', error);
      showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED});
    }
  }
}
