/*
 * Lists, shows, creates, changes, deletes and restores teams. What a user may see depends on
 * whether a team is open to all: isListed picks the permission, and visible falls back to the
 * access check for a single team. Deleting only sets delete_at, which is why a restore can bring
 * the team back by setting it to 0.
 */
import type {RawTeam} from '@/types/team';

import {ApiError, found} from '../http/errors';
import {created, download, OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {can, demand, ownUser, permittedTeam, teamsOf} from '../state/access';
import {isLive} from '../state/collections';
import {publish} from '../state/events';
import {createTeam, saveTeamMember, updateTeam} from '../state/team';

export const teamRoutes = [
  route('GET /teams', (context) => {
    const {state, query} = context;
    // Filtering comes before paging, so total_count covers just the live teams that this user may
    // list.
    const teams = state.teams.all().filter((team) => isLive(team) && isListed(context, team));
    return query.flag('include_total_count')
      ? {teams: query.page(teams), total_count: teams.length}
      : query.page(teams);
  }),
  route('GET /teams/:teamId', (context) => visible(context, context.state.teams.require(context.params.teamId))),
  route('GET /teams/name/:name', (context) =>
    visible(
      context,
      context.state.teams.requireWhere((team) => team.name === context.params.name),
    ),
  ),
  route('GET /users/:userId/teams', (context) => teamsOf(context.state, ownUser(context).id)),
  route('GET /teams/:teamId/image', ({state, params}) => {
    const {bytes, mimeType} = found(state.pictures.get(state.teams.require(params.teamId).id), 'team_icon');
    return download(bytes, mimeType);
  }),

  route('POST /teams', (context) => {
    const {state, me, body} = context;
    demand(context, 'create_team');
    const name = body.field('name').text();
    // Deleted teams are searched too, so their names stay taken and a restored team cannot clash
    // with a newer one.
    if (state.teams.all().some((team) => team.name === name)) {
      throw new ApiError(400, 'app.team.save.existing.app_error', 'A team with this URL already exists.');
    }
    const type = body.field('type').oneOf(['O', 'I'], 'O');
    // The fields after the spread win over those of the request. A team of type 'I' is therefore
    // created closed even if the body sets allow_open_invite to true.
    const team = createTeam(state, {...readTeam(context), name, type, allow_open_invite: type === 'O'});
    saveTeamMember(state, team, me, {isAdmin: true});
    publish(state, 'added_to_team', {team_id: team.id, user_id: me.id}, {user_id: me.id});
    return created(team);
  }),
  route('PUT /teams/:teamId', changeTeam),
  route('PUT /teams/:teamId/patch', changeTeam),
  route('DELETE /teams/:teamId', (context) => {
    const {state, params} = context;
    updateTeam(state, permittedTeam(context, params.teamId, 'manage_team'), {delete_at: state.clock.now()});
    return OK;
  }),
  route('POST /teams/:teamId/restore', (context) =>
    updateTeam(context.state, permittedTeam(context, context.params.teamId, 'manage_team'), {delete_at: 0}),
  ),
];

function isListed(context: Context, team: RawTeam): boolean {
  return can(context, team.allow_open_invite ? 'list_public_teams' : 'list_private_teams');
}

/**
 * A team the user may not list is still shown if permittedTeam grants access to it; otherwise that
 * call refuses the request.
 */
function visible(context: Context, team: RawTeam): RawTeam {
  return isListed(context, team) ? team : permittedTeam(context, team.id);
}

function changeTeam(context: Context<'teamId'>): RawTeam {
  return updateTeam(context.state, permittedTeam(context, context.params.teamId, 'manage_team'), readTeam(context));
}

function readTeam({body}: Context): Partial<RawTeam> {
  // The flag is added only if the request gives it. An omitted flag leaves the setting alone,
  // while an explicit false closes the team. Name and type are not read here, so changeTeam cannot
  // alter them.
  const isOpen = body.field('allow_open_invite');
  return {
    ...body.textFields('display_name', 'description', 'allowed_domains'),
    ...(isOpen.isGiven && {allow_open_invite: isOpen.flag()}),
  };
}
