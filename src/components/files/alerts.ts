import {defineMessage, type IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';
import type {FileInfo} from '@/types/file';
import {isStorageFull} from '@/utils/database_errors';
import {STORAGE_FULL} from '@/utils/errors';

export function alertFailedToOpenDocument(file: FileInfo, intl: IntlShape): void {
  tell(
    intl,
    intl.formatMessage({id: 'mobile.document_preview.failed_title', defaultMessage: 'Open Document failed'}),
    intl.formatMessage(
      {
        id: 'mobile.document_preview.failed_description',
        defaultMessage:
          'An error occurred while opening the document. Please make sure you have a {fileType} viewer installed and try again.',
      },
      {fileType: file.extension.toUpperCase()},
    ),
  );
}

export function alertDownloadDocumentDisabled(intl: IntlShape): void {
  tell(
    intl,
    intl.formatMessage({id: 'mobile.downloader.disabled_title', defaultMessage: 'Download disabled'}),
    intl.formatMessage({
      id: 'mobile.downloader.disabled_description',
      defaultMessage: 'File downloads are disabled on this server. Please contact your System Admin for more details.',
    }),
  );
}

export function alertOnlyPDFSupported(intl: IntlShape): void {
  tell(
    intl,
    intl.formatMessage({id: 'mobile.document_preview.only_pdf_title', defaultMessage: 'Preview not supported'}),
    intl.formatMessage({
      id: 'mobile.document_preview.only_pdf_description',
      defaultMessage: 'Only PDF files can be previewed. Downloads are not allowed on this server.',
    }),
  );
}

export function alertDownloadFailed(intl: IntlShape, error: unknown): void {
  const message = defineMessage({
    id: 'mobile.downloader.failed_description',
    defaultMessage:
      'An error occurred while downloading the file. Please check your internet connection and try again.',
  });
  tell(
    intl,
    intl.formatMessage({id: 'mobile.downloader.failed_title', defaultMessage: 'Download failed'}),
    intl.formatMessage(isStorageFull(error) ? STORAGE_FULL : message),
  );
}

function tell(intl: IntlShape, title: string, text: string) {
  showAlert(title, text, [{text: intl.formatMessage({id: 'mobile.server_upgrade.button', defaultMessage: 'OK'})}]);
}
