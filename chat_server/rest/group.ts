/*
 * Lists user groups, overall or linked to a user, team or channel, and counts their members in a
 * channel. All routes start from `groupsOf`, which applies the shared query filter and presents
 * the groups. `groupLinks` pairs a group's id with the id of a user, team or channel, so
 * `linkedTo` serves all three.
 */
import type {ChannelMemberCountByGroup} from '@/types/channel';
import type {RawGroup} from '@/types/group';

import {type Context, route} from '../http/router';
import {ownUser, permittedTeam, readableChannel, usersIn} from '../state/access';
import {isLive} from '../state/collections';
import {presentGroup} from '../state/group';
import {timezoneOf} from '../state/user';
import {matchesTerm} from '../state/words';

export const groupRoutes = [
  route('GET /groups', (context) => {
    const {query} = context;
    // Filtering comes before paging, so that pages are filled with matches only.
    return query.page(
      groupsOf(context).filter(
        (group) =>
          group.update_at >= query.number('since') && matchesTerm(query.text('q'), group.name, group.display_name),
      ),
    );
  }),
  route('GET /users/:userId/groups', (context) => linkedTo(context, ownUser(context)).groups),
  route('GET /teams/:teamId/groups', (context) => linkedTo(context, permittedTeam(context, context.params.teamId))),
  route('GET /channels/:channelId/groups', (context) =>
    linkedTo(context, readableChannel(context, context.params.channelId)),
  ),
  route('GET /channels/:channelId/member_counts_by_group', (context): ChannelMemberCountByGroup[] => {
    const {state, params, query} = context;
    const members = usersIn(state, readableChannel(context, params.channelId).id);
    // Groups without a member in the channel are left out. Three members in two time zones give
    // counts of 3 and 2, or 3 and 0 unless time zones are asked for.
    return groupsOf(context)
      .map((group) => ({group, users: members.filter((user) => state.groupLinks.has(group.id, user.id))}))
      .filter(({users}) => users.length > 0)
      .map(({group, users}) => ({
        group_id: group.id,
        channel_member_count: users.length,
        channel_member_timezones_count: query.flag('include_timezones') ? new Set(users.map(timezoneOf)).size : 0,
      }));
  }),
];

function groupsOf({state, query}: Context): RawGroup[] {
  return state.groups
    .all()
    .filter((group) => isLive(group) && (group.allow_reference || !query.flag('filter_allow_reference')))
    .map((group) => presentGroup(state, group));
}

function linkedTo(context: Context, {id}: {id: string}) {
  const groups = groupsOf(context).filter((group) => context.state.groupLinks.has(group.id, id));
  return {groups, total_group_count: groups.length};
}
