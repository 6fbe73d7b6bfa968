/*
 * Creates groups and prepares them for clients. Links to users, teams and channels share one
 * table, so members are told apart by looking the linked ids up among the users.
 */
import type {RawGroup} from '@/types/group';

import {publish} from './events';
import {newId} from './ids';
import type {ChatState} from './state';

/** `linkedIds` are those of its members and of the teams and channels that it is tied to. */
export function createGroup(
  state: ChatState,
  fields: Partial<RawGroup> & {name: string},
  linkedIds: string[],
): RawGroup {
  const now = state.clock.now();
  const group = state.groups.save({
    id: newId(),
    display_name: fields.name,
    description: '',
    source: 'custom',
    remote_id: '',
    create_at: now,
    update_at: now,
    delete_at: 0,
    allow_reference: true,
    ...fields,
  });
  // The links must be there before the event, because presentGroup counts the members from them.
  linkedIds.forEach((id) => state.groupLinks.set(group.id, id, true));
  publish(state, 'received_group', {group: JSON.stringify(presentGroup(state, group))});
  for (const {id} of state.users.pick(linkedIds)) {
    publish(
      state,
      'group_member_add',
      {group_member: JSON.stringify({group_id: group.id, user_id: id})},
      {user_id: id},
    );
  }
  return group;
}

/**
 * The count is never stored: with two users and one channel linked, it comes out as 2.
 */
export function presentGroup(state: ChatState, group: RawGroup): RawGroup {
  return {...group, member_count: state.users.pick(state.groupLinks.keysOf(group.id)).length};
}
