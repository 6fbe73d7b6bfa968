import {type ActionResult, remoteAction, requestAction} from '@/actions/frame';
import {storeCategories} from '@/actions/local/category';
import {withManagedChannel} from '@/actions/local/managed_category';
import {MANAGED_CHANNEL_CATEGORIES_FIELD, MANAGED_CHANNEL_CATEGORIES_GROUP} from '@/constants/category';
import {getManagedCategoriesEnabled} from '@/database/queries/category';
import {isDMorGM} from '@/utils/channel';
import {EphemeralStore, type ManagedCategoryPropertyIds} from '@/utils/ephemeral_store';
import {type AnyChannel, channelFields} from '@/utils/fields';
import {ensureString} from '@/utils/type_tests';

/** The ids that mark a property value as the name of a managed category. They are fetched once. */
export async function fetchManagedCategoryPropertyIds(
  serverUrl: string,
): Promise<ManagedCategoryPropertyIds | undefined> {
  if (!EphemeralStore.getManagedCategoryPropertyIds(serverUrl)) {
    await requestAction(
      'fetchManagedCategoryPropertyIds',
      serverUrl,
      async (client) => {
        const fields = await client.getPropertyFields(MANAGED_CHANNEL_CATEGORIES_GROUP, 'channel', 'system');
        const field = fields.find(({name}) => name === MANAGED_CHANNEL_CATEGORIES_FIELD);
        if (field) {
          EphemeralStore.setManagedCategoryPropertyIds(serverUrl, {groupId: field.group_id, fieldId: field.id});
        }
        return {};
      },
      {logText: '[fetchManagedCategoryPropertyIds]', logoutCheck: 'off'},
    );
  }
  return EphemeralStore.getManagedCategoryPropertyIds(serverUrl);
}

/** Files a stored channel under the category that an administrator has assigned to it, if any. */
export function addChannelToManagedCategoryIfNeeded(serverUrl: string, channel: AnyChannel): Promise<ActionResult> {
  return remoteAction(
    'addChannelToManagedCategoryIfNeeded',
    serverUrl,
    async ({client, database}) => {
      const {id, teamId} = channelFields(channel);
      if (!teamId || isDMorGM(channel) || !(await getManagedCategoriesEnabled(database))) {
        return {};
      }
      const values = await client.getPropertyValues(MANAGED_CHANNEL_CATEGORIES_GROUP, 'channel', id);
      const name = ensureString(values.at(0)?.value);
      return name
        ? storeCategories(serverUrl, await withManagedChannel(database, teamId, name, id), {prepareRecordsOnly: false})
        : {};
    },
    {logText: '[addChannelToManagedCategoryIfNeeded]'},
  );
}
