import type {IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';
import {device} from '@/platform/device';
import {links} from '@/platform/links';
import {permissions} from '@/platform/permissions';
import {appInfo} from '@/platform/runtime';

import {startDetached} from '../detached';
import {ANDROID_33} from '../device';

const messages = {
  title: {
    id: 'mobile.storage_permission_denied_title',
    defaultMessage: '{applicationName} would like to access your files',
  },
  text: {
    id: 'mobile.write_storage_permission_denied_description',
    defaultMessage:
      'Save files to your device. Open Settings to grant {applicationName} write access to files on this device.',
  },
  dismiss: {id: 'mobile.permission_denied_dismiss', defaultMessage: "Don't Allow"},
  settings: {id: 'mobile.permission_denied_retry', defaultMessage: 'Settings'},
};

/** Whether a file may be saved to the device. Asks where it may, and else shows the way to the settings. */
export async function hasWriteStoragePermission(intl: IntlShape): Promise<boolean> {
  if (device.apiLevel >= ANDROID_33) {
    return true;
  }
  const known = await permissions.check('writeStorage');
  // Android tells that a permission is blocked only in its answer to a request.
  const permission = known === 'denied' ? await permissions.request('writeStorage') : known;
  if (permission === 'blocked') {
    offerSettings(intl);
  }
  return permission !== 'blocked' && permission !== 'denied';
}

function offerSettings(intl: IntlShape) {
  const values = {applicationName: appInfo.displayName};
  showAlert(intl.formatMessage(messages.title, values), intl.formatMessage(messages.text, values), [
    {text: intl.formatMessage(messages.dismiss), style: 'cancel'},
    {
      text: intl.formatMessage(messages.settings),
      onPress: () => startDetached(links.openAppSettings(), 'openAppSettings'),
    },
  ]);
}
