import type {IntlShape, MessageDescriptor} from 'react-intl';

import {type AlertButton, showAlert} from '@/platform/alerts';
import {device} from '@/platform/device';
import {links} from '@/platform/links';
import {type PermissionKind, permissions} from '@/platform/permissions';
import {appInfo} from '@/platform/runtime';

import {startDetached} from '../detached';

// The system's pickers need no permission at any level, and from Android 11 on neither does saving.
const LAST_LEVEL_TO_ASK = 29;

type Refusal = {title: MessageDescriptor; text: MessageDescriptor; isSettingsFirst?: boolean};

const STORAGE_TITLE = {
  id: 'mobile.storage_permission_denied_title',
  defaultMessage: '{applicationName} would like to access your files',
};

const REFUSALS = {
  camera: {
    title: {
      id: 'mobile.camera_photo_permission_denied_title',
      defaultMessage: '{applicationName} would like to access your camera',
    },
    text: {
      id: 'mobile.camera_photo_permission_denied_description',
      defaultMessage:
        'Take photos and upload them to your server or save them to your device. Open Settings to grant {applicationName} read and write access to your camera.',
    },
    isSettingsFirst: true,
  },
  saving: {
    title: STORAGE_TITLE,
    text: {
      id: 'mobile.write_storage_permission_denied_description',
      defaultMessage:
        'Save files to your device. Open Settings to grant {applicationName} write access to files on this device.',
    },
  },
  uploading: {
    title: STORAGE_TITLE,
    text: {
      id: 'mobile.storage_permission_denied_description',
      defaultMessage:
        'Upload files to your server. Open Settings to grant {applicationName} Read and Write access to files on this device.',
    },
  },
} satisfies Record<string, Refusal>;

// Each of these asks the user if possible, and otherwise offers to open the settings.

/** Whether a file may be saved to the device. */
export async function hasWriteStoragePermission(intl: IntlShape): Promise<boolean> {
  return device.apiLevel > LAST_LEVEL_TO_ASK || isAllowed(intl, 'writeStorage', REFUSALS.saving);
}

/** Whether a photo may be taken and saved. */
export async function hasCameraPermission(intl: IntlShape): Promise<boolean> {
  return (
    (await isAllowed(intl, 'camera', REFUSALS.camera)) &&
    (device.apiLevel > LAST_LEVEL_TO_ASK || isAllowed(intl, 'writeStorage', REFUSALS.uploading))
  );
}

async function isAllowed(intl: IntlShape, kind: PermissionKind, refusal: Refusal) {
  const known = await permissions.check(kind);
  // Android tells that a permission is blocked only in its answer to a request.
  const permission = known === 'denied' ? await permissions.request(kind) : known;
  if (permission === 'blocked') {
    offerSettings(intl, refusal);
  }
  return permission !== 'blocked' && permission !== 'denied';
}

function offerSettings(intl: IntlShape, {title, text, isSettingsFirst}: Refusal) {
  const values = {applicationName: appInfo.displayName};
  const dismiss: AlertButton = {
    text: intl.formatMessage({id: 'mobile.permission_denied_dismiss', defaultMessage: "Don't Allow"}),
    style: 'cancel',
  };
  const settings: AlertButton = {
    text: intl.formatMessage({id: 'mobile.permission_denied_retry', defaultMessage: 'Settings'}),
    onPress: () => startDetached(links.openAppSettings(), 'openAppSettings'),
  };
  showAlert(
    intl.formatMessage(title, values),
    intl.formatMessage(text, values),
    isSettingsFirst ? [settings, dismiss] : [dismiss, settings],
  );
}
