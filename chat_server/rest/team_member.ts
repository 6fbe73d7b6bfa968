/*
 * Lists the members of teams, adds and removes them, and mails invitations. The member lists of a
 * team come from membersOf, which checks access and drops ended memberships. Adding by user id
 * goes through admit, and both the batch route and the invitations wrap each entry in gracefully,
 * so one answer can mix successes and refusals.
 */
import type {RawTeam, RawTeamMembership} from '@/types/team';

import {ApiError, found} from '../http/errors';
import {created, OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {demand, ownUser, permittedTeam} from '../state/access';
import {isLive} from '../state/collections';
import {sendMail} from '../state/session';
import {addToTeam, removeFromTeam} from '../state/team';

export const teamMemberRoutes = [
  route('GET /users/:userId/teams/members', (context) => {
    const {state} = context;
    const user = ownUser(context);
    return state.teams
      .all()
      .filter(isLive)
      .flatMap((team) => state.teamMembers.get(team.id, user.id) ?? []);
  }),
  route('GET /teams/:teamId/members', (context) => context.query.page(membersOf(context))),
  route('GET /teams/:teamId/members/:userId', (context) =>
    found(
      membersOf(context).find((member) => member.user_id === context.params.userId),
      'team_member',
    ),
  ),
  route('POST /teams/:teamId/members/ids', (context) => {
    const ids = new Set(context.body.texts());
    return membersOf(context).filter((member) => ids.has(member.user_id));
  }),
  route('GET /teams/:teamId/stats', (context) => {
    // The total includes deactivated accounts that are still members; the active count leaves them
    // out. Five members with one deactivated give 5 and 4.
    const users = context.state.users.pick(membersOf(context).map((member) => member.user_id));
    return {
      team_id: context.params.teamId,
      total_member_count: users.length,
      active_member_count: users.filter(isLive).length,
    };
  }),

  route('POST /teams/:teamId/members', (context) => created(admit(context, context.body.field('user_id').text()))),
  route('POST /teams/:teamId/members/batch', (context) => {
    // The permission is checked once up front so that its lack fails the whole request. Inside
    // gracefully it would only show up as an error on each entry.
    permittedTeam(context, context.params.teamId, 'add_user_to_team');
    const userIds = context.body.list().map((entry) => entry.field('user_id').text());
    return created(userIds.map((user_id) => ({user_id, ...gracefully(() => ({member: admit(context, user_id)}))})));
  }),
  route('POST /teams/members/invite', ({state, me, query}) =>
    created(
      addToTeam(
        state,
        state.teams.requireWhere((team) => team.invite_id === query.text('invite_id')),
        me,
      ),
    ),
  ),
  route('DELETE /teams/:teamId/members/:userId', (context) => {
    const {state, me, params} = context;
    // Leaving a team oneself takes no more than the right to view it; removing someone else needs
    // its own permission.
    const team = permittedTeam(context, params.teamId, params.userId === me.id ? 'view_team' : 'remove_user_from_team');
    removeFromTeam(state, team, state.users.require(params.userId));
    return OK;
  }),

  route('POST /teams/:teamId/invite/email', (context) =>
    invite(context, permittedTeam(context, context.params.teamId, 'invite_user'), context.body.texts()),
  ),
  route('POST /teams/:teamId/invite-guests/email', (context) =>
    invite(
      context,
      permittedTeam(context, context.params.teamId, 'invite_guest'),
      context.body.field('emails').texts(),
    ),
  ),
];

function membersOf(context: Context<'teamId'>): RawTeamMembership[] {
  return context.state.teamMembers.valuesOf(permittedTeam(context, context.params.teamId).id).filter(isLive);
}

function admit(context: Context<'teamId'>, userId: string): RawTeamMembership {
  const {state, me, params} = context;
  const team = state.teams.require(params.teamId);
  const user = state.users.require(userId);
  const joining = team.allow_open_invite ? 'join_public_teams' : 'join_private_teams';
  // Users are compared as objects, which works as long as me and the looked-up user are the same
  // object in state. People who add themselves need the right to join this kind of team, others
  // the right to add members.
  demand(context, user === me ? joining : 'add_user_to_team', team);
  if (team.group_constrained) {
    throw new ApiError(400, 'api.team.add_members.user_denied', 'This team is managed by groups.');
  }
  checkAddress(team, user.email);
  return addToTeam(state, team, user);
}

function invite({state}: Context, team: RawTeam, emails: string[]) {
  // An address that passes gets the mail and an entry with error null; one that fails gets its
  // error, and the next address is still tried.
  return emails.map((email) => ({
    email,
    ...gracefully(() => {
      checkAddress(team, email);
      sendMail(state, {to: email, subject: `You are invited to ${team.display_name}`});
      return {};
    }),
  }));
}

function checkAddress({allowed_domains}: RawTeam, email: string): void {
  // The pattern wants exactly one @ with text on both sides and no spaces, and captures what
  // follows the @. With allowed_domains 'a.test, b.test' the list splits into two names, and the
  // domain must equal one of them: 'b.test' passes, 'x.b.test' does not. An empty setting admits
  // any domain.
  const domain = /^[^@\s]+@([^@\s]+)$/.exec(email)?.[1];
  if (!domain || (allowed_domains && !allowed_domains.split(/[\s,]+/).includes(domain))) {
    throw new ApiError(400, 'api.team.invite_members.invalid_email.app_error', `${email} cannot join this team.`);
  }
}

/** One entry's refusal is part of the answer and does not stop the others. */
function gracefully(attempt: () => object): object {
  // Whatever attempt throws ends up in error, not just an ApiError. On success error is null, so
  // clients can test the same field in both cases.
  try {
    return {...attempt(), error: null};
  } catch (error) {
    return {error};
  }
}
