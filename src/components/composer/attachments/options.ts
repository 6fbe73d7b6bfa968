import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

import type {DraftPlace} from '@/actions/local/draft_change';
import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import type {IconName} from '@/components/vimbra_icon';
import {pickFor} from '@/managers/interrupted_pick';
import {afterSheet} from '@/managers/navigation/sheet';
import {showAlert} from '@/platform/alerts';
import {device} from '@/platform/device';
import type {FileInfo} from '@/types/file';
import {fileMaxWarning} from '@/utils/file/upload';
import {logError} from '@/utils/log';

import {packAppLogs} from './app_logs';
import {FilePickerUtil} from './file_picker';

const messages = defineMessages({
  title: {id: 'mobile.file_attachment.title', defaultMessage: 'Files and media'},
  library: {id: 'mobile.file_upload.library', defaultMessage: 'Choose from photo library'},
  photo: {id: 'mobile.file_upload.camera_photo', defaultMessage: 'Take a photo'},
  video: {id: 'mobile.file_upload.camera_video', defaultMessage: 'Take a video'},
  file: {id: 'mobile.file_upload.browse', defaultMessage: 'Attach a file'},
  logs: {id: 'mobile.file_upload.attach_logs', defaultMessage: 'Attach app logs'},
  error: {id: 'mobile.link.error.title', defaultMessage: 'Error'},
  noLogs: {id: 'screen.report_problem.logs.no_logs', defaultMessage: 'No log files available'},
  logsFailed: {id: 'mobile.file_upload.attach_logs_failed', defaultMessage: 'Failed to attach app logs'},
});

export type AttachmentOptions = {
  onUploadFiles: (files: FileInfo[]) => void;
  /** The draft that gets the files. Left out while a post is edited. */
  place?: DraftPlace;
  /** How many files the draft holds, and how many it may. */
  fileCount: number;
  maxFileCount: number;
  showAttachLogs?: boolean;
  testID: string;
};

/** Opens the sheet that offers the ways to attach a file. */
export function openAttachmentOptions(intl: IntlShape, serverUrl: string, options: AttachmentOptions): void {
  const {onUploadFiles, place, fileCount, maxFileCount, showAttachLogs, testID} = options;
  const picker = new FilePickerUtil(intl, onUploadFiles);
  const refusal = fileCount >= maxFileCount ? fileMaxWarning(intl, maxFileCount) : undefined;
  const row = (message: MessageDescriptor, leftIcon: IconName, attach: () => unknown) => ({
    text: intl.formatMessage(message),
    leftIcon,
    onPress: () => afterSheet(() => (refusal ? alertError(intl, refusal) : attach())),
  });
  const film = (mediaType: 'photo' | 'video') => () => {
    const attach = () => picker.attachFileFromCamera(mediaType);
    return place ? pickFor(place, attach) : attach();
  };
  const cameraRows = [
    row(messages.photo, 'camera-outline', film('photo')),
    row(messages.video, 'video-outline', film('video')),
  ];
  openMenuSheet({
    title: intl.formatMessage(messages.title),
    rows: [
      row(messages.library, 'image-outline', () => picker.attachFileFromPhotoGallery(maxFileCount - fileCount)),
      // On a desktop, the browser would open its file dialog instead of a camera.
      ...(device.hasMouse() ? [] : cameraRows),
      row(messages.file, 'paperclip', () => picker.attachFileFromFiles({multiple: true})),
      ...(showAttachLogs ? [row(messages.logs, 'file-text-outline', () => attachLogs(intl, serverUrl, options))] : []),
    ],
    testID: `${testID}.options`,
  });
}

async function attachLogs(intl: IntlShape, serverUrl: string, {onUploadFiles}: AttachmentOptions) {
  try {
    const archive = await packAppLogs(serverUrl);
    if (archive) {
      onUploadFiles([archive]);
    } else {
      alertError(intl, intl.formatMessage(messages.noLogs));
    }
  } catch (error) {
    logError('Attaching the logs failed', error);
    alertError(intl, intl.formatMessage(messages.logsFailed));
  }
}

function alertError(intl: IntlShape, text: string) {
  showAlert(intl.formatMessage(messages.error), text);
}
