import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {deletePostsForChannel, deletePostsForChannelsWithAutotranslation} from '@/actions/local/channel_change';
import {queryChannelsById, queryMyChannelsByChannelIds} from '@/database/queries/channel';
import {getConfigBooleanValue} from '@/database/queries/config';
import {getCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {unique} from '@/utils/lists';

import type {ChannelData, SyncData} from './data';

/**
 * Deletes stored posts whose translations no longer fit the fetched settings. Call this before those are stored, and
 * store nothing if it fails: afterwards, no difference would show that the posts are outdated.
 */
export function handleAutotranslationChanges(
  serverUrl: string,
  {user, chData}: Partial<SyncData>,
): Promise<ActionResult> {
  return localAction('handleAutotranslationChanges', serverUrl, async ({database, operator}) => {
    if (!(await getConfigBooleanValue(database, 'EnableAutoTranslation'))) {
      return {};
    }
    const storedUser = await getCurrentUser(database);
    if (user && storedUser && user.locale !== storedUser.locale) {
      return deletePostsForChannelsWithAutotranslation(serverUrl);
    }
    const channelIds = chData ? await getChangedChannelIds(database, chData) : [];
    const deletions = channelIds.map(
      async (id) => orThrow(await deletePostsForChannel(serverUrl, id, {prepareRecordsOnly: true})).models,
    );
    await storeChanges(operator, deletions, 'handleAutotranslationChanges');
    return {};
  });
}

async function getChangedChannelIds(database: Database, {channels, memberships}: ChannelData) {
  const untranslatedIds = channels.filter((channel) => !channel.autotranslation).map(({id}) => id);
  const turnedOffIds = await queryChannelsById(database, untranslatedIds).where({autotranslation: true}).fetchIds();

  const optOuts = new Map(memberships.map((member) => [member.channel_id, Boolean(member.autotranslation_disabled)]));
  const myChannels = await queryMyChannelsByChannelIds(database, [...optOuts.keys()]).fetch();
  const toggled = myChannels.filter((mine) => Boolean(mine.autotranslationDisabled) !== optOuts.get(mine.id));

  return unique([...turnedOffIds, ...toggled.map(({id}) => id)]);
}
