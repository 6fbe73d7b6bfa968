import {localAction} from '@/actions/frame';
import {deleteCategory, storeCategories} from '@/actions/local/category';
import {fetchCategories} from '@/actions/remote/category';
import {refetchOnceCopied} from '@/actions/until_copied';
import {queryCategoriesById} from '@/database/queries/category';
import type {RawCategory} from '@/types/category';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {safeParseJSONStringArray} from '@/utils/json';

import {parseField} from './parse_field';

export async function handleCategoryCreatedEvent(serverUrl: string, event: WebSocketMessage) {
  const category = parseField<RawCategory>(event, 'category');
  if (category) {
    await storeCategories(serverUrl, [category], {prepareRecordsOnly: false});
  }
  if (event.data.category) {
    await refetchCategories(serverUrl, event);
  }
}

export async function handleCategoryUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const categories = parseField<RawCategory[]>(event, 'updatedCategories');
  if (Array.isArray(categories)) {
    await storeCategories(serverUrl, categories, {prepareRecordsOnly: false});
  } else if (event.data.updatedCategories) {
    await refetchCategories(serverUrl, event);
  }
}

export async function handleCategoryDeletedEvent(serverUrl: string, event: WebSocketMessage<{category_id?: string}>) {
  if (event.data.category_id) {
    await deleteCategory(serverUrl, event.data.category_id);
  }
  await refetchCategories(serverUrl, event);
}

/** Categories that the order does not name, like the managed ones, keep their place. */
export async function handleCategoryOrderUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const name = 'handleCategoryOrderUpdatedEvent';
  const order = safeParseJSONStringArray(event.data.order);
  await localAction(
    name,
    serverUrl,
    async ({database, operator}) => {
      const categories = await queryCategoriesById(database, order).fetch();
      const changes = categories.map((category) =>
        category.prepareUpdate((row) => {
          row.sortOrder = order.indexOf(category.id);
        }),
      );
      await operator.batchRecords(changes, name);
      return {};
    },
    {logText: `Category WS: ${name}`},
  );
  await refetchCategories(serverUrl, event);
}

/**
 * Fetches the team's categories. Their events do not tell which numbers the server gives to the places of the other
 * categories, or where the channels of a deleted one have gone. Later events wait meanwhile: the answer may be older.
 * An event that was late itself may have brought back a category that is gone by now.
 */
async function refetchCategories(serverUrl: string, {broadcast: {team_id}}: WebSocketMessage) {
  if (team_id) {
    const refetch = () => fetchCategories(serverUrl, team_id, {prune: true});
    await refetch();
    startDetached(refetchOnceCopied(serverUrl, team_id, refetch), 'Fetching the categories once more');
  }
}
