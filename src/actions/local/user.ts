import {localAction} from '@/actions/frame';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {ServerDataOperator} from '@/database/operator/server';
import {getCurrentUserId} from '@/database/queries/system';
import {getCurrentUser, getUserById, queryUsersById} from '@/database/queries/user';
import type {RawUser} from '@/types/user';
import {DEFAULT_LOCALE} from '@/utils/locale';

import {storeChanges} from './batch';

/** Changes the given fields of the current user. */
export function updateLocalUser(serverUrl: string, changes: Partial<RawUser>) {
  return localAction('updateLocalUser', serverUrl, async ({database}) => {
    const user = await getCurrentUser(database);
    await user?.update((row) => {
      row.authService = changes.auth_service ?? row.authService;
      row.email = changes.email ?? row.email;
      row.firstName = changes.first_name ?? row.firstName;
      row.lastName = changes.last_name ?? row.lastName;
      row.lastPictureUpdate = changes.last_picture_update ?? row.lastPictureUpdate;
      row.locale = changes.locale ?? row.locale;
      row.nickname = changes.nickname ?? row.nickname;
      row.notifyProps = changes.notify_props ?? row.notifyProps;
      row.position = changes.position ?? row.position;
      row.props = changes.props ?? row.props;
      row.roles = changes.roles ?? row.roles;
      row.status = changes.status ?? row.status;
      row.timezone = changes.timezone ?? row.timezone;
      row.username = changes.username ?? row.username;
    });
    return {user};
  });
}

/** A user who is stored already is left unchanged. */
export function storeProfile(serverUrl: string, profile: RawUser) {
  return localAction('storeProfile', serverUrl, async ({database, operator}) => {
    const stored = await getUserById(database, profile.id);
    const [user] = stored ? [stored] : await operator.handleUsers({users: [profile], prepareRecordsOnly: false});
    return {user};
  });
}

/** By id. Whoever is not stored is given as a user without a name. */
export async function getExistingUserProfilesByIdWithFallback(
  serverUrl: string,
  userIds: readonly string[],
): Promise<Map<string, RawUser>> {
  const result = await localAction('getExistingUserProfilesByIdWithFallback', serverUrl, async ({database}) => ({
    users: await queryUsersById(database, userIds).fetch(),
  }));
  const stored = new Map('error' in result ? [] : result.users.map((user) => [user.id, user.toAPI()]));
  return new Map(userIds.map((id) => [id, stored.get(id) ?? placeholderUser(id)]));
}

export async function getCurrentUserLocale(serverUrl: string): Promise<string> {
  try {
    const user = await getCurrentUser(getServerDatabaseAndOperator(serverUrl).database);
    return user?.locale || DEFAULT_LOCALE;
  } catch {
    return DEFAULT_LOCALE;
  }
}

function placeholderUser(id: string): RawUser {
  return {
    id,
    username: '',
    email: '',
    first_name: '',
    last_name: '',
    nickname: '',
    position: '',
    auth_service: '',
    locale: DEFAULT_LOCALE,
    roles: 'system_user',
    create_at: 0,
    update_at: 0,
    delete_at: 0,
    notify_props: {
      calls_desktop_sound: 'true',
      calls_mobile_notification_sound: '',
      calls_mobile_sound: 'true',
      calls_notification_sound: '',
      channel: 'false',
      comments: 'root',
      desktop: 'default',
      desktop_sound: 'false',
      email: 'false',
      first_name: 'false',
      highlight_keys: '',
      mention_keys: '',
      push: 'default',
      push_status: 'away',
    },
  };
}

export async function prepareUsers(operator: ServerDataOperator, users: readonly RawUser[]) {
  return users.length === 0 ? [] : operator.handleUsers({users, prepareRecordsOnly: true});
}

/** Leaves out the current user, whose entry in a list lacks the private settings that the stored one has. */
export async function prepareOthers(operator: ServerDataOperator, listed: readonly RawUser[]) {
  const myId = await getCurrentUserId(operator.database);
  const others = listed.filter(({id}) => id !== myId);
  return prepareUsers(operator, others);
}

export async function storeUsers(operator: ServerDataOperator, users: readonly RawUser[]): Promise<void> {
  await storeChanges(operator, [prepareUsers(operator, users)], 'storeUsers');
}
