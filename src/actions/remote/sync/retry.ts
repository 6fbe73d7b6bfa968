// For the Retry buttons of a channel list that has nothing to show.

import {type ActionResult, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {type CommonSystemValues, prepareCommonSystemValues} from '@/actions/local/system';
import {fetchMyChannelsForTeam} from '@/actions/remote/channel';
import {fetchMissingDirectChannelsInfo} from '@/actions/remote/channel_name';
import {fetchConfigAndLicense} from '@/actions/remote/config';
import {fetchPostsForChannel} from '@/actions/remote/post';
import {fetchMyPreferences} from '@/actions/remote/preference';
import {fetchRoles} from '@/actions/remote/role';
import {fetchMyTeams} from '@/actions/remote/team';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getIsCRTEnabled, processIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {isDMorGM, selectDefaultChannelForTeam} from '@/utils/channel';
import {startDetached} from '@/utils/detached';

import type {SyncData} from './data';
import {entryInitialTeamId} from './landing';
import {prepareEntryModels} from './models';

/** Loads the teams again, and makes the default one and its default channel current. */
export function retryInitialTeamAndChannel(serverUrl: string): Promise<ActionResult> {
  return remoteAction(
    'retryInitialTeamAndChannel',
    serverUrl,
    async ({database}) => {
      const user = await demandCurrentUser(database);
      const [fetchedSettings, fetchedPreferences, fetchedTeams] = await Promise.all([
        fetchConfigAndLicense(serverUrl),
        fetchMyPreferences(serverUrl),
        fetchMyTeams(serverUrl),
      ]);
      const {config} = orThrow(fetchedSettings);
      const {preferences} = orThrow(fetchedPreferences);
      const teamData = orThrow(fetchedTeams);
      const teamId = entryInitialTeamId('', {teamData, preferences, user}, config);
      if (!teamId) {
        throw new Error('The user has no team');
      }
      const {CollapsedThreads, FeatureFlagCollapsedThreads, Version} = config;
      const isCRTEnabled = processIsCRTEnabled(preferences, CollapsedThreads, FeatureFlagCollapsedThreads, Version);
      const {chData, channelId} = await fetchDefaultChannel(serverUrl, teamId, user.locale, [
        user,
        ...teamData.memberships,
      ]);
      const data = {teamData, chData, preferences, isCRTEnabled};
      return enterPlace('retryInitialTeamAndChannel', serverUrl, data, {
        currentTeamId: teamId,
        currentChannelId: channelId,
      });
    },
    {logoutCheck: 'off'},
  );
}

/** Loads the team's channels again, and makes its default one current. */
export function retryInitialChannel(serverUrl: string, teamId: string): Promise<ActionResult> {
  return remoteAction(
    'retryInitialChannel',
    serverUrl,
    async ({database}) => {
      const user = await demandCurrentUser(database);
      const {chData, channelId} = await fetchDefaultChannel(serverUrl, teamId, user.locale);
      const data = {chData, isCRTEnabled: await getIsCRTEnabled(database)};
      return enterPlace('retryInitialChannel', serverUrl, data, {currentChannelId: channelId});
    },
    {logoutCheck: 'off'},
  );
}

async function demandCurrentUser(database: Database) {
  const user = await getCurrentUser(database);
  if (!user) {
    throw new Error('There is no current user');
  }
  return user;
}

async function fetchDefaultChannel(
  serverUrl: string,
  teamId: string,
  locale: string,
  roleHolders: {roles: string}[] = [],
) {
  const chData = orThrow(await fetchMyChannelsForTeam(serverUrl, teamId));
  const fetched = await fetchRoles(serverUrl, roleHolders, chData.memberships);
  const roles = 'error' in fetched ? [] : fetched.roles;
  const channel = selectDefaultChannelForTeam(chData.channels, chData.memberships, teamId, roles, locale);
  if (!channel) {
    throw new Error('The team has no default channel');
  }
  return {chData, channelId: channel.id};
}

async function enterPlace(
  batch: string,
  serverUrl: string,
  data: Partial<SyncData>,
  place: CommonSystemValues & {currentChannelId: string},
) {
  const {operator} = getServerDatabaseAndOperator(serverUrl);
  await storeChanges(operator, [prepareEntryModels(operator, data), prepareCommonSystemValues(operator, place)], batch);
  const conversations = data.chData?.channels.filter(isDMorGM) ?? [];
  startDetached(fetchMissingDirectChannelsInfo(serverUrl, conversations), 'Naming the conversations');
  startDetached(fetchPostsForChannel(serverUrl, place.currentChannelId), 'Fetching the posts');
  return {};
}
