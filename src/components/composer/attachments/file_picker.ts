import type {IntlShape} from 'react-intl';

import type {DraftPlace} from '@/actions/local/draft_change';
import {keepFilesForDraft} from '@/actions/local/picked_files';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {holdMessageWhile} from '@/managers/draft_uploads';
import {afterSheet} from '@/managers/navigation/sheet';
import {showSnackBar} from '@/managers/snack_bar';
import {type CameraMode, type PickedFile, pickers} from '@/platform/pickers';
import type {FileInfo} from '@/types/file';
import {deleteFile} from '@/utils/file/cache';
import {hasCameraPermission} from '@/utils/file/permission';
import {logWarning} from '@/utils/log';

/** Asks for the camera's permission, runs a picker and hands on lasting copies of what the user picked. */
export class FilePickerUtil {
  constructor(
    private readonly intl: IntlShape,
    private readonly serverUrl: string,
    private readonly uploadFiles: (files: FileInfo[]) => unknown,
    private readonly place?: DraftPlace,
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
      const picked = await picking;
      await (this.place ? holdMessageWhile(this.place, () => this.take(picked)) : this.take(picked));
    } catch (error) {
      logWarning('Attach failed', error);
      showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED});
    }
  }

  private async take(picked: PickedFile[]) {
    const files = await keepFilesForDraft(this.serverUrl, picked);
    // Delete the copies that a picker made for the app. The user's own documents have no path, so they stay.
    picked.forEach(({uri}) => deleteFile(uri));
    if (files.length > 0) {
      await afterSheet(() => this.uploadFiles(files));
    }
  }
}
