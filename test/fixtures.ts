// Ordinary records as a server sends them. They fit together: "user" wrote "post" in "channel" of "team".
// A test names only the fields that it is about.

import type {RawChannelBookmark} from '@/types/bookmark';
import type {RawCategory} from '@/types/category';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawCustomEmoji} from '@/types/custom_emoji';
import type {FileInfo} from '@/types/file';
import type {RawGroup} from '@/types/group';
import type {RawPost} from '@/types/post';
import type {RawPreference} from '@/types/preference';
import type {RawPropertyField, RawPropertyValue} from '@/types/property';
import type {RawReaction} from '@/types/reaction';
import type {RawRole} from '@/types/role';
import type {RawScheduledPost} from '@/types/scheduled_post';
import type {RawTeam, RawTeamMembership} from '@/types/team';
import type {RawThread} from '@/types/thread';
import type {RawUser} from '@/types/user';

/**
 * Spread before a test's own fields, so each of the three can still be replaced. A zero in
 * `delete_at` means that the record is not deleted.
 */
const TIMES = {create_at: 1000, update_at: 1000, delete_at: 0};

/**
 * As in the other builders, `fields` is spread last and wins over the defaults. That holds for a
 * field given as undefined too: it replaces the default.
 */
export function aBookmark(fields: Partial<RawChannelBookmark> = {}): RawChannelBookmark {
  return {
    id: 'bookmark',
    channel_id: 'channel',
    owner_id: 'user',
    type: 'link',
    display_name: 'Handbook',
    link_url: 'https://example.com/handbook',
    sort_order: 0,
    ...TIMES,
    ...fields,
  };
}

/**
 * The list of channels is empty, so a test that needs "channel" in the category has to name it.
 * Each call makes a new list, and records do not share it.
 */
export function aCategory(fields: Partial<RawCategory> = {}): RawCategory {
  return {
    id: 'category',
    team_id: 'team',
    type: 'channels',
    display_name: 'Channels',
    sort_order: 0,
    sorting: 'alpha',
    muted: false,
    collapsed: false,
    channel_ids: [],
    ...fields,
  };
}

/** The name is the id, since no two channels of a team have the same name. */
export function aChannel({id = 'channel', ...fields}: Partial<RawChannel> = {}): RawChannel {
  // With the id "town", `name` and `display_name` are "town" as well, unless the test names them
  // too. An id given as undefined falls back to "channel", because it is a default of the
  // parameter.
  return {
    id,
    team_id: 'team',
    type: 'O',
    name: id,
    display_name: id,
    header: '',
    purpose: '',
    creator_id: 'user',
    last_post_at: 0,
    total_msg_count: 0,
    ...TIMES,
    ...fields,
  };
}

/**
 * Joins "user" to "channel". No message is counted here or in aChannel, so nothing is unread until
 * a test raises a count.
 */
export function aChannelMembership(fields: Partial<RawChannelMembership> = {}): RawChannelMembership {
  return {
    channel_id: 'channel',
    user_id: 'user',
    roles: 'channel_user',
    last_viewed_at: 0,
    msg_count: 0,
    mention_count: 0,
    notify_props: {},
    ...fields,
  };
}

/**
 * The name follows the id, so two emojis with different ids do not collide by name.
 */
export function aCustomEmoji({id = 'emoji', ...fields}: Partial<RawCustomEmoji> = {}): RawCustomEmoji {
  return {id, name: id, creator_id: 'user', ...TIMES, ...fields};
}

/**
 * Points to the post that aPost makes. That post does not mention the file itself.
 */
export function aFile(fields: Partial<FileInfo> = {}): FileInfo {
  return {
    id: 'file',
    post_id: 'post',
    user_id: 'user',
    name: 'notes.txt',
    extension: 'txt',
    mime_type: 'text/plain',
    size: 100,
    ...TIMES,
    ...fields,
  };
}

/**
 * The count of members is a plain field: it stays 0 whatever memberships a test makes.
 */
export function aGroup({id = 'group', ...fields}: Partial<RawGroup> = {}): RawGroup {
  return {
    id,
    name: id,
    display_name: id,
    description: '',
    source: 'custom',
    remote_id: '',
    allow_reference: true,
    member_count: 0,
    ...TIMES,
    ...fields,
  };
}

/** The post has not been changed since it was written. */
export function aPost({create_at = 1000, ...fields}: Partial<RawPost> = {}): RawPost {
  // `update_at` follows `create_at`: a post created at 5000 is also updated at 5000. A test that
  // wants an edited post passes `update_at` or `edit_at`, which come later and win.
  return {
    id: 'post',
    channel_id: 'channel',
    root_id: '',
    user_id: 'user',
    type: '',
    message: 'hello',
    is_pinned: false,
    props: {},
    create_at,
    update_at: create_at,
    edit_at: 0,
    delete_at: 0,
    ...fields,
  };
}

/**
 * The value is the text "true", not a boolean. A second preference of the same user needs another
 * category or name to be told apart.
 */
export function aPreference(fields: Partial<RawPreference> = {}): RawPreference {
  return {user_id: 'user', category: 'display_settings', name: 'use_military_time', value: 'true', ...fields};
}

export function aPropertyField({id = 'field', ...fields}: Partial<RawPropertyField> = {}): RawPropertyField {
  // The field describes channels and is defined for the whole system, so it has no target id. The
  // value below belongs to one channel instead.
  const target = {object_type: 'channel', target_type: 'system', target_id: ''};
  return {id, group_id: 'properties', name: id, type: 'text', ...target, ...TIMES, ...fields};
}

export function aPropertyValue(fields: Partial<RawPropertyValue> = {}): RawPropertyValue {
  // Together with `field_id`, this makes the value the one that "channel" has for the field of
  // aPropertyField.
  const target = {target_type: 'channel', target_id: 'channel'};
  return {id: 'value', group_id: 'properties', field_id: 'field', value: '', ...target, ...TIMES, ...fields};
}

/**
 * A reaction has no id. Post, user and emoji tell it apart, so a second one by the same user on
 * the same post needs another emoji.
 */
export function aReaction(fields: Partial<RawReaction> = {}): RawReaction {
  return {post_id: 'post', user_id: 'user', emoji_name: 'smile', create_at: 1000, ...fields};
}

/**
 * Here the id follows the name, because users and memberships refer to roles by name. The default
 * is the role that aUser has; "channel_user" and "team_user" are those of the memberships.
 */
export function aRole({name = 'system_user', ...fields}: Partial<RawRole> = {}): RawRole {
  return {id: name, name, permissions: [], ...fields};
}

/**
 * Due at 2000, after it was written at 1000. A test that compares it with the real clock has to
 * set a later time.
 */
export function aScheduledPost(fields: Partial<RawScheduledPost> = {}): RawScheduledPost {
  return {
    id: 'scheduled',
    channel_id: 'channel',
    root_id: '',
    user_id: 'user',
    message: 'for later',
    create_at: 1000,
    update_at: 1000,
    scheduled_at: 2000,
    ...fields,
  };
}

export function aTeam({id = 'team', ...fields}: Partial<RawTeam> = {}): RawTeam {
  return {
    id,
    name: id,
    display_name: id,
    description: '',
    type: 'O',
    allow_open_invite: true,
    allowed_domains: '',
    invite_id: '',
    ...TIMES,
    ...fields,
  };
}

/**
 * A `delete_at` of 0 means that the user is still in the team.
 */
export function aTeamMembership(fields: Partial<RawTeamMembership> = {}): RawTeamMembership {
  return {team_id: 'team', user_id: 'user', roles: 'team_user', delete_at: 0, ...fields};
}

/** The user follows the thread and has read it. It has one reply. */
export function aThread({id = 'post', ...fields}: Partial<RawThread> = {}): RawThread {
  // Viewed at 2000, the moment of the last reply, so nothing is unread. The thread shares its id
  // with its root post: the id "a" gives a post "a" too, unless the test passes a post of its own.
  return {
    id,
    reply_count: 1,
    last_reply_at: 2000,
    last_viewed_at: 2000,
    is_following: true,
    unread_replies: 0,
    unread_mentions: 0,
    participants: [],
    post: aPost({id}),
    ...fields,
  };
}

/** The username comes from the id. It is also the name that is shown, since there is no other. */
export function aUser({id = 'user', ...fields}: Partial<RawUser> = {}): RawUser {
  // The email is built from the id as well, so users with different ids differ in it too. The
  // names are empty and have to be given where a test shows a full name.
  return {
    id,
    username: id,
    first_name: '',
    last_name: '',
    nickname: '',
    email: `${id}@example.com`,
    roles: 'system_user',
    locale: 'en',
    auth_service: '',
    ...TIMES,
    ...fields,
  };
}
