import {removeChannelFromManagedCategoryIfNeeded} from '@/actions/local/managed_category';
import {addChannelToManagedCategoryIfNeeded, fetchManagedCategoryPropertyIds} from '@/actions/remote/managed_category';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getManagedCategoriesEnabled, getManagedCategoryForChannel} from '@/database/queries/category';
import {getChannelById} from '@/database/queries/channel';
import type {RawPropertyValue} from '@/types/property';
import type {WebSocketMessage} from '@/types/websocket';
import {ensureString} from '@/utils/type_tests';

import {parseField} from './parse_field';

/** Moves a channel to the category that an administrator has just assigned to it. */
export async function handleManagedChannelCategoriesPropertyValuesUpdated(
  serverUrl: string,
  event: WebSocketMessage<{object_type?: string; target_id?: string}>,
) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const {object_type: objectType, target_id: channelId} = event.data;
  if (!channelId || (objectType && objectType !== 'channel') || !(await getManagedCategoriesEnabled(database))) {
    return;
  }
  const name = await categoryNameIn(serverUrl, parseField<RawPropertyValue[]>(event, 'values') ?? []);
  const channel = await getChannelById(database, channelId);
  if (name === undefined || !channel?.teamId) {
    return;
  }
  const current = await getManagedCategoryForChannel(database, channel.teamId, channelId);
  if (current?.displayName === name) {
    return;
  }
  await removeChannelFromManagedCategoryIfNeeded(serverUrl, channel.teamId, channelId);
  if (name) {
    await addChannelToManagedCategoryIfNeeded(serverUrl, channel);
  }
}

/** The empty string when the channel has no category any more; nothing when the values are about something else. */
async function categoryNameIn(serverUrl: string, values: RawPropertyValue[]): Promise<string | undefined> {
  const ids = values.length > 0 ? await fetchManagedCategoryPropertyIds(serverUrl) : undefined;
  const found = ids && values.find(({group_id, field_id}) => group_id === ids.groupId && field_id === ids.fieldId);
  return found && ensureString(found.value);
}
