/*
 * Answers the client's general requests: configuration, licence, time zones, roles, retention
 * policies and terms of service. Most handlers read straight from the shared state, and some
 * merely confirm with `OK`. Accepting or declining the terms is the one that changes a user. The
 * two retention routes share `retentionPolicies`, which takes the teams or channels to look up.
 */
import {OK} from '../http/reply';
import {type Context, openRoute, route} from '../http/router';
import {channelsOf, ownUser, teamsOf} from '../state/access';
import {updateUser} from '../state/user';

/**
 * Optional parts drop out quietly: an empty `device_id` spreads to nothing in the ping answer, and
 * role names without a role are skipped rather than refused.
 */
export const generalRoutes = [
  openRoute('GET /system/ping', ({state, query}) => ({
    ...OK,
    ...(query.text('device_id') && {CanReceiveNotifications: state.config.SendPushNotifications}),
  })),
  openRoute('GET /config/client', ({state}) => state.config),
  openRoute('GET /license/client', ({state}) => state.license),
  openRoute('GET /plugins/webapp', ({state}) => state.pluginManifests.all()),
  openRoute('POST /logs', ({body}) => body.textFields('message', 'level')),

  route('GET /system/timezones', () => Intl.supportedValuesOf('timeZone')),
  route('POST /roles/names', ({state, body}) => body.texts().flatMap((name) => state.roles.get(name) ?? [])),
  route('GET /redirect_location', ({state, query}) => ({
    location: state.redirects.get(query.text('url')) ?? query.text('url'),
  })),
  route('POST /client_perf', () => OK),
  route('POST /notifications/test', () => OK),

  route('GET /data_retention/policy', ({state: {config}}) => ({
    message_deletion_enabled: config.DataRetentionEnableMessageDeletion === 'true',
    message_retention_cutoff: Number(config.DataRetentionMessageRetentionCutoff ?? 0),
    file_deletion_enabled: false,
    file_retention_cutoff: 0,
  })),
  route('GET /users/:userId/data_retention/team_policies', (context) =>
    retentionPolicies(context, 'team_id', teamsOf(context.state, ownUser(context).id)),
  ),
  route('GET /users/:userId/data_retention/channel_policies', (context) =>
    retentionPolicies(context, 'channel_id', channelsOf(context.state, ownUser(context).id)),
  ),

  route('GET /terms_of_service', ({state}) => state.termsOfService.require(state.config.CustomTermsOfServiceId ?? '')),
  route('POST /users/me/terms_of_service', ({state, me, body}) => {
    const terms = state.termsOfService.require(body.field('termsOfServiceId').text());
    const isAccepted = body.field('accepted').flag();
    // Declining clears an earlier acceptance too: the id becomes empty and the time 0. The terms
    // must exist in both cases, as they are looked up first.
    updateUser(state, me, {
      terms_of_service_id: isAccepted ? terms.id : '',
      terms_of_service_create_at: isAccepted ? state.clock.now() : 0,
    });
    return OK;
  }),
];

/**
 * `key` names the id field of each entry, `team_id` or `channel_id`.
 */
function retentionPolicies({state, query}: Context, key: string, subjects: {id: string}[]) {
  const policies = subjects.flatMap(({id}) => {
    const policy = state.retentionPolicies.get(id);
    return policy ? [{[key]: id, ...policy}] : [];
  });
  // The total counts the policies before paging, without subjects that have none: 5 teams with 3
  // policies give 3 on any page.
  return {policies: query.page(policies), total_count: policies.length};
}
