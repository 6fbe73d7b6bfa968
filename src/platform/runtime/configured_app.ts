import type {AppInfo} from '.';
import {expo} from '../../../app.json';

export const CONFIGURED_APP: AppInfo = {
  version: expo.version,
  build: String(expo.android.versionCode),
  applicationId: expo.android.package,
  displayName: expo.name,
};
