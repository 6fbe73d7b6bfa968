import type {IntlShape} from 'react-intl';

import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {afterSheet} from '@/managers/navigation/sheet';
import {showSnackBar} from '@/managers/snack_bar';
import {type CameraMode, type PickedFile, pickers} from '@/platform/pickers';
import type {FileInfo} from '@/types/file';
import {hasCameraPermission} from '@/utils/file/permission';
import {extractFileInfo} from '@/utils/file/upload';
import {logWarning} from '@/utils/log';

/** Asks for the camera's permission, runs a picker and hands on what the user picked. Nothing is copied yet. */
export class FilePickerUtil {
  constructor(
    private readonly intl: IntlShape,
    private readonly uploadFiles: (files: FileInfo[]) => unknown,
  ) {}

  async attachFileFromCamera(mode: CameraMode = 'photo'): Promise<void> {
    if (await hasCameraPermission(this.intl)) {
      await this.attach(pickers.openCamera(mode));
    }
  }

  async attachFileFromPhotoGallery(selectionLimit = 1): Promise<void> {
    await this.attach(pickers.openLibrary(selectionLimit));
  }

  async attachFileFromFiles({type = '*/*', multiple = false} = {}): Promise<void> {
    await this.attach(pickers.pickDocuments({type, multiple}));
  }

  private async attach(picking: Promise<PickedFile[]>) {
    try {
      const files = extractFileInfo(await picking);
      if (files.length > 0) {
        await afterSheet(() => this.uploadFiles(files));
      }
    } catch (error) {
      logWarning('Attach failed', error);
      showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED});
    }
  }
}
