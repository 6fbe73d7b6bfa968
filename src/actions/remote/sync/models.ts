import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {prepareCategoriesAndCategoriesChannels} from '@/actions/local/category';
import {prepareAllMyChannels} from '@/actions/local/channel_store';
import {noteCounted} from '@/actions/local/counted_posts';
import {prepareMyTeams} from '@/actions/local/team';
import {prepareUsers} from '@/actions/local/user';
import {collectModels} from '@/database/operator/models';
import type {ServerDataOperator} from '@/database/operator/server';
import type {Model} from '@/database/records/model';

import {handleAutotranslationChanges} from './autotranslation';
import type {SyncData} from './data';

/** Prepares nothing for an empty list, which must not delete what is stored. */
export async function prepareEntryModels(
  operator: ServerDataOperator,
  {teamData, chData, preferences, user, isCRTEnabled}: Partial<SyncData>,
): Promise<Model[]> {
  const hasTeams = teamData?.teams.length && teamData.memberships.length;
  const hasChannels = chData?.channels.length && chData.memberships.length;
  return collectModels(operator.database, [
    ...(hasChannels ? await prepareAllMyChannels(operator, chData.channels, chData.memberships, isCRTEnabled) : []),
    ...(hasTeams ? prepareMyTeams(operator, teamData.teams, teamData.memberships) : []),
    chData?.categories?.length
      ? prepareCategoriesAndCategoriesChannels(operator, chData.categories, {prune: true})
      : [],
    preferences?.length ? operator.handlePreferences({preferences, sync: true, prepareRecordsOnly: true}) : [],
    user && prepareUsers(operator, [user]),
  ]);
}

export function processEntryModels(serverUrl: string, data: Partial<SyncData>): Promise<ActionResult> {
  return localAction('processEntryModels', serverUrl, async ({operator}) => {
    noteCounted(serverUrl, data.chData?.channels ?? []);
    orThrow(await handleAutotranslationChanges(serverUrl, data));
    await operator.batchRecords(await prepareEntryModels(operator, data), 'processEntryModels');
    return {};
  });
}
