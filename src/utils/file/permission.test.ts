import {control as alerts} from '@/platform/alerts/driver.sim';
import {control as device} from '@/platform/device/driver.sim';
import {control as permissions} from '@/platform/permissions/driver.sim';

import {getIntlShape} from '../intl';
import {hasWriteStoragePermission} from './permission';

afterEach(() => [alerts, device, permissions].forEach((control) => control.reset()));

test.each([
  {apiLevel: 30, now: 'blocked', whenAsked: 'blocked', allowed: true, offersSettings: false},
  {apiLevel: 29, now: 'unavailable', whenAsked: 'denied', allowed: true, offersSettings: false},
  {apiLevel: 29, now: 'denied', whenAsked: 'granted', allowed: true, offersSettings: false},
  {apiLevel: 29, now: 'denied', whenAsked: 'denied', allowed: false, offersSettings: false},
  {apiLevel: 29, now: 'denied', whenAsked: 'blocked', allowed: false, offersSettings: true},
] as const)(
  'on API level $apiLevel a permission that is $now, then $whenAsked, allows writing: $allowed',
  async ({apiLevel, now, whenAsked, allowed, offersSettings}) => {
    device.setApiLevel(apiLevel);
    permissions.set('writeStorage', now, whenAsked);
    expect(await hasWriteStoragePermission(getIntlShape('en'))).toBe(allowed);
    expect(Boolean(alerts.current())).toBe(offersSettings);
  },
);
