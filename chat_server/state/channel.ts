/*
 * Creates, finds, changes and archives channels, and tells clients through events and system
 * posts. New channels are filled with defaults and stored by saveChannel, and then get their
 * members. Direct and group conversations take their name from the ids of their members, which is
 * how an existing one is found again. Updating, archiving and restoring alter the given channel
 * object in place and stamp it with the state's clock.
 */
import {createHash} from 'node:crypto';

import type {RawChannel} from '@/types/channel';
import type {RawUser} from '@/types/user';

import {toJson} from '../http/json';
import {type Audience, publish} from './events';
import {newId} from './ids';
import {saveMember} from './member';
import {createSystemPost} from './post';
import type {ChatState} from './state';

/** A post tells the members of these changes. Beside each stands the word that the post's type and props use. */
const TOLD_CHANGES = [
  ['display_name', 'displayname'],
  ['header', 'header'],
  ['purpose', 'purpose'],
] as const;

export function saveChannel(state: ChatState, fields: Partial<RawChannel>): RawChannel {
  // The defaults build on each other: a missing name becomes the id, and a missing display name
  // becomes the name. Given fields are spread last and override them all.
  const {id = newId(), name = id} = fields;
  const now = state.clock.now();
  return state.channels.save({
    id,
    team_id: '',
    type: 'O',
    name,
    display_name: name,
    header: '',
    purpose: '',
    creator_id: '',
    create_at: now,
    update_at: now,
    delete_at: 0,
    last_post_at: 0,
    last_root_post_at: 0,
    total_msg_count: 0,
    total_msg_count_root: 0,
    group_constrained: false,
    shared: false,
    ...fields,
  });
}

export function createChannel(state: ChatState, creator: RawUser, fields: Partial<RawChannel>): RawChannel {
  // The creator's id comes after the fields, so it wins over a creator_id among them.
  const channel = saveChannel(state, {...fields, creator_id: creator.id});
  saveMember(state, channel, creator, {isAdmin: true});
  publish(state, 'channel_created', {channel_id: channel.id, team_id: channel.team_id}, {user_id: creator.id});
  createSystemPost(state, creator, channel.id, {
    type: 'system_join_channel',
    message: `${creator.username} joined the channel.`,
  });
  return channel;
}

export function openDirectChannel(state: ChatState, creator: RawUser, teammate: RawUser): RawChannel {
  const name = directNameOf(creator.id, teammate.id);
  return openConversation(state, [creator, teammate], {type: 'D', name, display_name: ''}, (audience) =>
    publish(state, 'direct_added', {creator_id: creator.id, teammate_id: teammate.id}, audience),
  );
}

export function findDirectChannel(state: ChatState, userId: string, otherUserId: string): RawChannel | undefined {
  const name = directNameOf(userId, otherUserId);
  // The type is compared too, so a channel of another kind with the same name is not taken for the
  // conversation.
  return state.channels.all().find((channel) => channel.type === 'D' && channel.name === name);
}

function directNameOf(...userIds: [string, string]): string {
  // Sorting makes the name the same whoever opens the conversation: u2 with u1 and u1 with u2 both
  // give u1__u2.
  return userIds.sort().join('__');
}

export function openGroupChannel(state: ChatState, users: RawUser[]): RawChannel {
  // Sorted before hashing, so the same people in another order give the same name and find the
  // same group.
  const ids = users.map((user) => user.id).sort();
  const name = createHash('sha1').update(ids.join()).digest('hex');
  const usernames = users.map((user) => user.username).sort();
  return openConversation(state, users, {type: 'G', name, display_name: usernames.join(', ')}, (audience) =>
    publish(state, 'group_added', {teammate_ids: toJson(ids)}, audience),
  );
}

export function updateChannel(
  state: ChatState,
  channel: RawChannel,
  changes: Partial<RawChannel>,
  actor: RawUser,
): RawChannel {
  // The copy has to be made before Object.assign changes the channel itself, or no difference
  // would be left to find below.
  const before = {...channel};
  Object.assign(channel, changes, {update_at: state.clock.now()});
  publish(state, 'channel_updated', {channel: toJson(channel)}, {channel_id: channel.id});
  // Posts only about fields whose value really differs, one post for each. For display_name the
  // type is system_displayname_change, while the message says 'display name'.
  for (const [field, word] of TOLD_CHANGES.filter(([name]) => before[name] !== channel[name])) {
    createSystemPost(state, actor, channel.id, {
      type: `system_${word}_change`,
      message: `${actor.username} updated the channel ${field.replace('_', ' ')} to: ${channel[field]}`,
      props: {[`old_${word}`]: before[field], [`new_${word}`]: channel[field]},
    });
  }
  return channel;
}

export function archiveChannel(state: ChatState, channel: RawChannel, actor: RawUser): void {
  // The post is written while the channel is still live. Restoring goes the other way round and
  // posts only once delete_at is back to 0.
  createSystemPost(state, actor, channel.id, {
    type: 'system_channel_deleted',
    message: `${actor.username} archived the channel.`,
  });
  const now = state.clock.now();
  // One time serves for both fields and for the event, since a second reading of the clock would
  // differ.
  Object.assign(channel, {delete_at: now, update_at: now});
  publish(state, 'channel_deleted', {channel_id: channel.id, delete_at: now}, whoKnows(channel));
}

export function restoreChannel(state: ChatState, channel: RawChannel, actor: RawUser): void {
  Object.assign(channel, {delete_at: 0, update_at: state.clock.now()});
  publish(state, 'channel_restored', {channel_id: channel.id}, whoKnows(channel));
  createSystemPost(state, actor, channel.id, {
    type: 'system_channel_restored',
    message: `${actor.username} unarchived the channel.`,
  });
}

/** The same people always get the same conversation. */
function openConversation(
  state: ChatState,
  users: RawUser[],
  fields: Partial<RawChannel>,
  announce: (audience: Audience) => void,
): RawChannel {
  // A known conversation is returned as it is: members are not saved again and nothing is
  // announced.
  const known = state.channels.all().find(({type, name}) => type === fields.type && name === fields.name);
  if (known) {
    return known;
  }
  const channel = saveChannel(state, {...fields, creator_id: users[0].id});
  // Members are saved before the announcement, which is addressed to the channel they now belong
  // to.
  users.forEach((user) => saveMember(state, channel, user));
  announce({channel_id: channel.id});
  return channel;
}

function whoKnows(channel: RawChannel): Audience {
  // News of an open channel goes to the whole team, including people who are not members. For
  // other types only the channel itself is told.
  return channel.type === 'O' ? {team_id: channel.team_id} : {channel_id: channel.id};
}
