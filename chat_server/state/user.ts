/*
 * Creates, changes and finds users, and decides what others may see of them. Credentials are split
 * off at creation and stored in their own map, so the user record can be sent to clients without
 * them. Changes are made on the stored object and then published in a version for each viewer.
 */
import {Ringtone} from '@/constants/call';
import type {RawUser} from '@/types/user';

import {publish} from './events';
import {newId} from './ids';
import type {ChatState, Credentials} from './state';

/** Everybody's password, unless another is given. */
export const PASSWORD = 'practice';

export type NewUser = Partial<RawUser & Credentials>;

export function createUser(
  state: ChatState,
  {password = PASSWORD, mfaCode, signsInByLink, ...fields}: NewUser,
): RawUser {
  const {id = newId(), username = `user-${id}`} = fields;
  const now = state.clock.now();
  state.credentials.set(id, {password, mfaCode, signsInByLink});
  // Given fields come last and win over the defaults. The merge is shallow, so given notify_props
  // replace the whole set.
  return state.users.save({
    id,
    username,
    first_name: '',
    last_name: '',
    nickname: '',
    email: `${username}@vesk.example`,
    position: '',
    roles: 'system_user',
    locale: 'en',
    auth_service: '',
    create_at: now,
    update_at: now,
    delete_at: 0,
    props: {},
    notify_props: {
      channel: 'true',
      comments: 'never',
      desktop: 'mention',
      desktop_sound: 'true',
      email: 'true',
      email_threads: 'all',
      first_name: 'false',
      mention_keys: '',
      calls_desktop_sound: 'true',
      calls_notification_sound: Ringtone.Calm,
      push: 'mention',
      push_status: 'online',
      push_threads: 'all',
    },
    timezone: {useAutomaticTimezone: 'true', automaticTimezone: '', manualTimezone: ''},
    ...fields,
  });
}

export function updateUser(state: ChatState, user: RawUser, changes: Partial<RawUser>): RawUser {
  Object.assign(user, changes, {update_at: state.clock.now()});
  publish(state, 'user_updated', (viewerId) => ({user: presentUser(user, viewerId)}));
  return user;
}

/** Leaves out the notification settings of other users. */
export function presentUser(user: RawUser, viewerId: string): RawUser {
  // Others get a copy, which leaves the stored settings intact; the user gets the stored object
  // itself.
  return user.id === viewerId ? user : {...user, notify_props: undefined};
}

export function findUserByName(state: ChatState, username: string): RawUser | undefined {
  const wanted = username.toLowerCase().replace(/^@/, '');
  return state.users.all().find((user) => user.username === wanted);
}

export function timezoneOf({timezone}: RawUser): string {
  // String makes the boolean true and the text "true" count alike.
  const isAutomatic = String(timezone?.useAutomaticTimezone) === 'true';
  return (isAutomatic ? timezone?.automaticTimezone : timezone?.manualTimezone) ?? '';
}
