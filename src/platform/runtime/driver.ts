import {reloadAppAsync} from 'expo';
import {applicationId, applicationName, nativeApplicationVersion, nativeBuildVersion} from 'expo-application';
import {loadAsync} from 'expo-font';
import {hide, preventAutoHideAsync, setOptions} from 'expo-splash-screen';
import {BackHandler} from 'react-native';

import {deviceBridge} from '@/platform/device_bridge';
import {startDetached} from '@/utils/detached';

import type {RuntimeDriver} from '.';
import {CONFIGURED_APP} from './configured_app';

const SCRIPT_BUNDLE_VERSION = '26101001';

export const driver: RuntimeDriver = {
  appInfo: {
    version: nativeApplicationVersion ?? undefined,
    build: nativeBuildVersion ?? undefined,
    scriptBundle: SCRIPT_BUNDLE_VERSION,
    applicationId: applicationId ?? CONFIGURED_APP.applicationId,
    displayName: applicationName ?? CONFIGURED_APP.displayName,
  },
  setGlobalErrorHandler: (handle) => ErrorUtils.setGlobalHandler((error, isFatal = false) => handle(error, isFatal)),
  reloadApp(reason) {
    deviceBridge?.forgetLink();
    startDetached(reloadAppAsync(reason), 'Reloading the app');
  },
  exitApp: () => BackHandler.exitApp(),
  holdSplash() {
    setOptions({fade: true});
    startDetached(preventAutoHideAsync(), 'Holding the splash screen');
  },
  hideSplash: hide,
  keepAppForOffline: async () => {},
  loadFonts: (files) => loadAsync(files),
  // Where a phone's own font is older, Android's text views fetch a newer one.
  newestEmoji: () => Infinity,
  hasSecureContext: () => true,
  // A phone runs the app once.
  claimApp: async () => true,
  onClaimLost: () => ({remove() {}}),
};
