import {type ActionResult, type FetchOptions, localAction, orThrow, remoteAction, requestAction} from '@/actions/frame';
import {deletePostsForChannelsWithAutotranslation} from '@/actions/local/channel_change';
import {setCurrentUserId} from '@/actions/local/system';
import {updateLocalUser} from '@/actions/local/user';
import {requestBadgeRefresh} from '@/actions/remote/push_badge';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {getCurrentUser, getUserById} from '@/database/queries/user';
import {deviceTimeZone} from '@/platform/locale';
import type {RawUser} from '@/types/user';
import {startDetached} from '@/utils/detached';
import {logDebug} from '@/utils/log';
import {pushBadgePropsChanged, USER_PUSH_BADGE_PROPS} from '@/utils/push_badge';
import {getUserTimezoneProps} from '@/utils/timezone';

import {fetchRolesIfNeeded} from './role';

/** The current user, with the status when that could be fetched too. */
export function fetchMe(serverUrl: string, {fetchOnly, groupLabel}: FetchOptions = {}) {
  return remoteAction(
    'fetchMe',
    serverUrl,
    async ({client, database, operator}) => {
      const [me, presence] = await Promise.all([
        client.getMe(groupLabel),
        client.getStatus('me', groupLabel).catch(() => undefined),
      ]);
      // A proxy or a portal in the way may answer anything.
      if (me?.email === undefined) {
        throw new Error('User not found');
      }
      const user: RawUser = {...me, status: presence?.status};
      if (!fetchOnly) {
        const formerLocale = (await getUserById(database, user.id))?.locale;
        if (formerLocale !== undefined && formerLocale !== user.locale) {
          orThrow(await deletePostsForChannelsWithAutotranslation(serverUrl));
        }
        await operator.handleUsers({users: [user], prepareRecordsOnly: false});
      }
      return {user};
    },
    {logoutCheck: 'awaited'},
  );
}

/** For a database that lacks the current user, or even that user's id. */
export async function refetchCurrentUser(
  serverUrl: string,
  currentUserId?: string,
): Promise<ActionResult<{currentUserId: string}>> {
  logDebug('re-fetching self');
  const fetched = await fetchMe(serverUrl);
  if (currentUserId) {
    return {currentUserId};
  }
  if ('error' in fetched) {
    return fetched;
  }
  logDebug('missing currentUserId');
  return localAction('refetchCurrentUser', serverUrl, ({operator}) => setCurrentUserId(operator, fetched.user.id), {
    log: false,
  });
}

export function updateMe(serverUrl: string, patch: Partial<RawUser>, groupLabel?: RequestGroupLabel) {
  return remoteAction('updateMe', serverUrl, async ({client, database, operator}): Promise<{data?: RawUser}> => {
    const formerNotifyProps = (await getCurrentUser(database))?.notifyProps;
    const data = await client.patchMe(patch, groupLabel);
    if (!data?.id) {
      return {};
    }
    await operator.handleUsers({users: [data], prepareRecordsOnly: false});
    if (patch.notify_props && pushBadgePropsChanged(USER_PUSH_BADGE_PROPS, formerNotifyProps, data.notify_props)) {
      startDetached(requestBadgeRefresh(serverUrl), 'requestBadgeRefresh');
    }
    await fetchRolesIfNeeded(serverUrl, data.roles.split(' '));
    return {data};
  });
}

export function setDefaultProfileImage(serverUrl: string, userId: string) {
  return requestAction(
    'setDefaultProfileImage',
    serverUrl,
    async (client) => {
      await client.setDefaultProfileImage(userId);
      await updateLocalUser(serverUrl, {last_picture_update: Date.now()});
      return {};
    },
    {logoutCheck: 'off'},
  );
}

/** Leaves the stored user alone: the caller sets the time of the new picture. */
export function uploadUserProfileImage(serverUrl: string, localPath: string) {
  return remoteAction(
    'uploadUserProfileImage',
    serverUrl,
    async ({client, database}) => {
      const user = await getCurrentUser(database);
      if (!user) {
        return {};
      }
      const path = `${client.getUserRoute(user.id)}/image`;
      const answer = await client.apiClient.upload(path, localPath, {
        method: 'POST',
        multipart: {fileKey: 'image'},
        headers: client.getRequestHeaders('POST'),
        skipBytes: 0,
      });
      if (answer.code < 200 || answer.code > 299) {
        throw client.refusal(path, answer);
      }
      return {};
    },
    {logoutCheck: 'off'},
  );
}

/** Tells the server the device's time zone, if the user follows it. After a failed request the next run tries again. */
export function autoUpdateTimezone(serverUrl: string, groupLabel?: RequestGroupLabel) {
  return localAction(
    'autoUpdateTimezone',
    serverUrl,
    async ({database}) => {
      const user = await getCurrentUser(database);
      const {useAutomaticTimezone, automaticTimezone, manualTimezone} = getUserTimezoneProps(user);
      const deviceZone = deviceTimeZone();
      if (user && useAutomaticTimezone && automaticTimezone !== deviceZone) {
        const timezone = {useAutomaticTimezone: 'true', automaticTimezone: deviceZone, manualTimezone};
        await updateMe(serverUrl, {timezone}, groupLabel);
      }
      return {};
    },
    {log: false},
  );
}

/** Empty when the server cannot be asked. */
export async function getAllSupportedTimezones(serverUrl: string): Promise<string[]> {
  const result = await requestAction(
    'getAllSupportedTimezones',
    serverUrl,
    async (client) => ({zones: await client.getTimezones()}),
    {logoutCheck: 'off'},
  );
  return 'error' in result ? [] : result.zones;
}
