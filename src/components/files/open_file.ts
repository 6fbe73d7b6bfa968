import type {IntlShape} from 'react-intl';

import {previewPdf} from '@/managers/navigation/openers';
import {documents} from '@/platform/documents';
import type {FileInfo} from '@/types/file';
import {deleteFile} from '@/utils/file/cache';
import {isPdf} from '@/utils/file/kinds';
import {lookupMimeType, withoutParameters} from '@/utils/file/mime';
import {logDebug} from '@/utils/log';
import {readableName} from '@/utils/text';
import {safeDecodeURIComponent} from '@/utils/url/parse';

import {alertDownloadDocumentDisabled, alertFailedToOpenDocument, alertOnlyPDFSupported} from './alerts';

/** What a server allows to be done with its files. */
export type FileRules = {canDownloadFiles: boolean; enableSecureFilePreview: boolean};

/** If the file may not be opened, tells the user why. */
export function checkMayOpen(intl: IntlShape, file: FileInfo, rules: FileRules): boolean {
  if (!rules.canDownloadFiles) {
    alertDownloadDocumentDisabled(intl);
    return false;
  }
  if (rules.enableSecureFilePreview && !isPdf(file)) {
    alertOnlyPDFSupported(intl);
    return false;
  }
  return true;
}

/** Shows a file that passed `checkMayOpen`. Under secure preview it never reaches another app. */
export async function openLocalFile(intl: IntlShape, file: FileInfo, path: string, isSecure: boolean): Promise<void> {
  if (isSecure || (isPdf(file) && !documents.opensPdfs)) {
    previewPdf(file, path);
    return;
  }
  try {
    const mimeType = withoutParameters(file.mime_type) || lookupMimeType(file.name);
    await documents.openDocument({path, mimeType, title: readableName(safeDecodeURIComponent(file.name))});
  } catch (error) {
    logDebug('error on openLocalFile', error);
    alertFailedToOpenDocument(file, intl);
    // A download can be repeated; the copy of a picked file may be the only one.
    if (path !== file.localPath) {
      deleteFile(path);
    }
  }
}
