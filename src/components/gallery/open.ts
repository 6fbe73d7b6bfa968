import {firstValueFrom} from 'rxjs';

import {ensureLocalFile} from '@/actions/remote/local_file';
import {pictureHeaders} from '@/components/cached_image/picture_headers';
import {alertDownloadFailed} from '@/components/files/alerts';
import {checkMayOpen, type FileRules, openLocalFile} from '@/components/files/open_file';
import {MESSAGE_TYPE, SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {observeCanDownloadFiles, observeEnableSecureFilePreview} from '@/database/queries/features';
import {getActiveServerUrl} from '@/database/queries/servers';
import {getCurrentUser} from '@/database/queries/user';
import {showSnackBar} from '@/managers/snack_bar';
import {documents} from '@/platform/documents';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {getIntlShape} from '@/utils/intl';
import {logDebug} from '@/utils/log';

import {type GalleryItem, galleryItemToFileInfo, isServerFile} from './items';

/** Shows the item at that index in the device's own viewer. `hideActions` marks the user's own unsent files. */
export function openGalleryAtIndex(
  _galleryIdentifier: string,
  initialIndex: number,
  items: readonly GalleryItem[],
  hideActions = false,
): void {
  const item = items[initialIndex];
  if (EphemeralStore.isFileRejected(item.id)) {
    const customMessage = EphemeralStore.getRejectionReason(item.id) || undefined;
    showSnackBar({barType: SNACK_BAR_TYPE.FILE_DOWNLOAD_REJECTED, type: MESSAGE_TYPE.ERROR, customMessage});
    return;
  }
  startDetached(keyboard.dismiss(), 'Closing the keyboard');
  startDetached(openInDeviceViewer(item, hideActions), 'Opening a file');
}

async function openInDeviceViewer(item: GalleryItem, isUnsent: boolean) {
  const serverUrl = await getActiveServerUrl();
  if (!isServerFile(item)) {
    await documents.openPicture({uri: item.uri, headers: pictureHeaders(serverUrl, item.uri), title: item.name});
    return;
  }
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const intl = getIntlShape((await getCurrentUser(database))?.locale);
  const file = {...galleryItemToFileInfo(item), localPath: item.uri};
  const rules: FileRules = {
    canDownloadFiles: isUnsent || (await firstValueFrom(observeCanDownloadFiles(database))),
    enableSecureFilePreview: !isUnsent && (await firstValueFrom(observeEnableSecureFilePreview(database))),
  };
  if (!checkMayOpen(intl, file, rules)) {
    return;
  }
  try {
    await openLocalFile(intl, file, await ensureLocalFile(serverUrl, file), rules.enableSecureFilePreview);
  } catch (error) {
    logDebug('error on openGalleryAtIndex', error);
    alertDownloadFailed(intl);
  }
}
