import {applicationId} from 'expo-application';
import {openAuthSessionAsync} from 'expo-web-browser';
import {Linking} from 'react-native';

import {SHARE_LINK} from '@/constants/deep_links';
import {device} from '@/platform/device';

import type {Links} from './index';

export const driver: Links = {
  async initial() {
    const url = await Linking.getInitialURL();
    return url && !url.includes(SHARE_LINK) ? url : undefined;
  },
  onIncoming: (listener) => Linking.addEventListener('url', ({url}) => !url.includes(SHARE_LINK) && listener(url)),
  async open(url) {
    await Linking.openURL(url);
    return true;
  },
  // Android 7 closes its page for notices at once: it wants a number that no script can send.
  openAppSettings: (section) =>
    section === 'notifications' && device.apiLevel >= 26 ? openNotificationSettings() : Linking.openSettings(),
  hasAppSettings: true,
  reachesStaffApp: true,
  signInRedirectUrl: (scheme) => `${scheme}callback`,
  async signIn(url, redirectUrl) {
    const result = await openAuthSessionAsync(url, redirectUrl, {createTask: false});
    return result.type === 'success' ? {url: result.url} : {};
  },
  finishSignInWindow: () => false,
};

function openNotificationSettings(): Promise<void> {
  return Linking.sendIntent('android.settings.APP_NOTIFICATION_SETTINGS', [
    {key: 'android.provider.extra.APP_PACKAGE', value: applicationId ?? ''},
  ]);
}
