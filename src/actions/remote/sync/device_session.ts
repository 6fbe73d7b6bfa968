import {type ActionResult, remoteAction} from '@/actions/frame';
import {prepareCommonSystemValues} from '@/actions/local/system';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {
  PUSH_PROXY_RESPONSE_NOT_AVAILABLE,
  PUSH_PROXY_RESPONSE_UNKNOWN,
  PUSH_PROXY_STATUS_NOT_AVAILABLE,
  PUSH_PROXY_STATUS_UNKNOWN,
  PUSH_PROXY_STATUS_VERIFIED,
} from '@/constants/push_proxy';
import {getConfigValue} from '@/database/queries/config';
import {getDeviceToken, getVoIPDeviceToken} from '@/database/queries/global';
import {getPushVerificationStatus} from '@/database/queries/system';
import {notifications} from '@/platform/notifications';
import {appInfo} from '@/platform/runtime';
import {oneByOne} from '@/utils/in_order';
import {perServer} from '@/utils/per_server';
import {isMinimumServerVersion} from '@/utils/server_version';
import {isRecord} from '@/utils/type_tests';

/** What each server was told last about this device. */
const told = perServer(() => ({inTurn: oneByOne(), props: ''}));

/** Asks the server whether it can reach this device with notifications, until it has once given a clear answer. */
export function verifyPushProxy(serverUrl: string): Promise<ActionResult> {
  return remoteAction(
    'verifyPushProxy',
    serverUrl,
    async ({client, database, operator}) => {
      const [deviceToken, status] = await Promise.all([getDeviceToken(), getPushVerificationStatus(database)]);
      if (!deviceToken || (status && status !== PUSH_PROXY_STATUS_UNKNOWN)) {
        return {};
      }
      const {ok, data} = await client.ping(deviceToken);
      const answer = String(isRecord(data) ? data.CanReceiveNotifications : undefined);
      if (ok && answer !== PUSH_PROXY_RESPONSE_UNKNOWN) {
        const currentPushVerificationStatus =
          answer === PUSH_PROXY_RESPONSE_NOT_AVAILABLE ? PUSH_PROXY_STATUS_NOT_AVAILABLE : PUSH_PROXY_STATUS_VERIFIED;
        const models = await prepareCommonSystemValues(operator, {currentPushVerificationStatus});
        await operator.batchRecords(models, 'verifyPushProxy');
      }
      return {};
    },
    {logoutCheck: 'off'},
  );
}

/**
 * Tells the server this device's push tokens, its permission to notify and the app's version, unless it knows them. If
 * the session has ended, this is often the first request to be refused, which cancels all others.
 */
export function setExtraSessionProps(serverUrl: string, groupLabel?: RequestGroupLabel): Promise<ActionResult> {
  return remoteAction('setExtraSessionProps', serverUrl, async ({client, database}) => {
    const last = told.get(serverUrl);
    return last.inTurn(async () => {
      const [version, deviceToken, voipToken, permission] = await Promise.all([
        getConfigValue(database, 'Version'),
        getDeviceToken(),
        getVoIPDeviceToken(),
        notifications.checkPermission(),
      ]);
      const isPermitted = permission === 'granted';
      const props = JSON.stringify([deviceToken, voipToken, isPermitted]);
      if (props !== last.props && (deviceToken || isMinimumServerVersion(version, 10, 1))) {
        await client.setExtraSessionProps(deviceToken, !isPermitted, appInfo.version, voipToken, groupLabel);
        last.props = props;
      }
      return {};
    });
  });
}
