import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {collectModels} from '@/database/operator/models';
import type {ServerDataOperator} from '@/database/operator/server';
import {prepareCategoriesAndCategoriesChannels} from '@/database/queries/category';
import {prepareAllMyChannels} from '@/database/queries/channel_storing';
import {prepareMyPreferences} from '@/database/queries/preference';
import {prepareMyTeams} from '@/database/queries/team';
import {prepareUsers} from '@/database/queries/user';
import type {Model} from '@/database/records/model';

import {handleAutotranslationChanges} from './autotranslation';
import type {EntryData} from './data';

/** An empty list prepares nothing: it must not prune what is stored. */
export async function prepareEntryModels(
  operator: ServerDataOperator,
  {teamData, chData, preferences, user, isCRTEnabled}: Partial<EntryData>,
): Promise<Model[]> {
  const hasTeams = teamData?.teams.length && teamData.memberships.length;
  const hasChannels = chData?.channels.length && chData.memberships.length;
  return collectModels(operator.database, [
    ...(hasChannels ? await prepareAllMyChannels(operator, chData.channels, chData.memberships, isCRTEnabled) : []),
    ...(hasTeams ? prepareMyTeams(operator, teamData.teams, teamData.memberships) : []),
    chData?.categories?.length
      ? prepareCategoriesAndCategoriesChannels(operator, chData.categories, {prune: true})
      : [],
    preferences?.length ? prepareMyPreferences(operator, preferences, {sync: true}) : [],
    user && prepareUsers(operator, [user]),
  ]);
}

export function processEntryModels(serverUrl: string, data: Partial<EntryData>): Promise<ActionResult> {
  return localAction('processEntryModels', serverUrl, async ({operator}) => {
    orThrow(await handleAutotranslationChanges(serverUrl, data));
    await operator.batchRecords(await prepareEntryModels(operator, data), 'processEntryModels');
    return {};
  });
}
