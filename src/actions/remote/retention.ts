import {orThrow, remoteAction} from '@/actions/frame';
import {storeDataRetentionPolicies} from '@/actions/local/retention';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {getCurrentUserId} from '@/database/queries/system';
import type {RetentionPolicyPage} from '@/types/retention';

/** All policies or none: without its own policy a channel would lose its posts to a stricter one. */
export function fetchDataRetentionPolicy(serverUrl: string, groupLabel?: RequestGroupLabel) {
  return remoteAction('fetchDataRetentionPolicy', serverUrl, async ({client, database}) => {
    const userId = await getCurrentUserId(database);
    const [globalPolicy, teamPolicies, channelPolicies] = await Promise.all([
      client.getGlobalDataRetentionPolicy(groupLabel),
      fetchAllGranularDataRetentionPolicies((page) =>
        client.getTeamDataRetentionPolicies(userId, page, PER_PAGE_DEFAULT, groupLabel),
      ),
      fetchAllGranularDataRetentionPolicies((page) =>
        client.getChannelDataRetentionPolicies(userId, page, PER_PAGE_DEFAULT, groupLabel),
      ),
    ]);
    const policies = {globalPolicy, teamPolicies, channelPolicies};
    orThrow(await storeDataRetentionPolicies(serverUrl, policies));
    return policies;
  });
}

async function fetchAllGranularDataRetentionPolicies<Policy>(
  getPage: (page: number) => Promise<RetentionPolicyPage<Policy>>,
): Promise<Policy[]> {
  const all: Policy[] = [];
  for (let page = 0; ; page++) {
    const {policies, total_count} = await getPage(page);
    all.push(...(policies ?? []));
    if (!policies?.length || all.length >= total_count) {
      return all;
    }
  }
}
