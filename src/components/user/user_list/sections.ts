import type {IntlShape} from 'react-intl';

import type {RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';

export type Profile = RawUser & {scheme_admin?: boolean};
export type Membership = Pick<RawChannelMembership, 'user_id' | 'scheme_admin'>;

/** `id` is the title of the section. */
export type UserListSection = {id: string; first: boolean; data: Profile[]};

/** Groups the profiles by role if memberships are given, else by initial. Their order is kept. */
export function createProfilesSections(
  intl: IntlShape,
  profiles: readonly RawUser[],
  members: readonly Membership[] = [],
): UserListSection[] {
  const listed = createProfiles(profiles, members);
  const groups = members.length > 0 ? byRole(intl, listed, members) : byInitial(listed);
  return [...groups].filter(([, data]) => data.length > 0).map(([id, data], index) => ({id, first: index === 0, data}));
}

/** Removes duplicates. A profile keeps the place of its first record, with the values of its last. */
export function createProfiles(profiles: readonly RawUser[], members: readonly Membership[] = []): Profile[] {
  const adminIds = new Set(members.filter((member) => member.scheme_admin).map((member) => member.user_id));
  const byId = new Map(profiles.map((user) => [user.id, adminIds.has(user.id) ? {...user, scheme_admin: true} : user]));
  return [...byId.values()];
}

function byRole(intl: IntlShape, profiles: Profile[], members: readonly Membership[]) {
  const memberIds = new Set(members.map((member) => member.user_id));
  return new Map([
    [
      intl.formatMessage({id: 'mobile.manage_members.section_title_admins', defaultMessage: 'CHANNEL ADMINS'}),
      profiles.filter((user) => user.scheme_admin),
    ],
    [
      intl.formatMessage({id: 'mobile.manage_members.section_title_members', defaultMessage: 'MEMBERS'}),
      profiles.filter((user) => !user.scheme_admin && memberIds.has(user.id)),
    ],
  ]);
}

function byInitial(profiles: Profile[]) {
  const groups = new Map<string, Profile[]>();
  for (const user of profiles) {
    const initial = user.username.charAt(0).toUpperCase();
    const group = groups.get(initial) ?? [];
    group.push(user);
    groups.set(initial, group);
  }
  return groups;
}
