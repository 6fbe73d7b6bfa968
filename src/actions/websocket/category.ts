import {localAction} from '@/actions/frame';
import {deleteCategory, storeCategories} from '@/actions/local/category';
import {fetchCategories} from '@/actions/remote/category';
import {queryCategoriesById} from '@/database/queries/category';
import type {RawCategory} from '@/types/category';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {safeParseJSONStringArray} from '@/utils/json';
import {logError} from '@/utils/log';

import {parseField} from './parse_field';

export async function handleCategoryCreatedEvent(serverUrl: string, event: WebSocketMessage) {
  const category = parseField<RawCategory>(event, 'category');
  if (category) {
    await storeCategories(serverUrl, [category], {prepareRecordsOnly: false});
  } else if (event.data.category) {
    logError('Category WS: handleCategoryCreatedEvent');
    refetchCategories(serverUrl, event);
  }
}

export async function handleCategoryUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const categories = parseField<RawCategory[]>(event, 'updatedCategories');
  if (Array.isArray(categories)) {
    await storeCategories(serverUrl, categories, {prepareRecordsOnly: false});
  } else if (event.data.updatedCategories) {
    logError('Category WS: handleCategoryUpdatedEvent');
    refetchCategories(serverUrl, event, {prune: true});
  }
}

/** The event does not tell which categories the channels have moved to, so all are fetched. */
export async function handleCategoryDeletedEvent(serverUrl: string, event: WebSocketMessage<{category_id?: string}>) {
  if (event.data.category_id) {
    await deleteCategory(serverUrl, event.data.category_id);
  }
  refetchCategories(serverUrl, event);
}

/** Categories that the order does not name, like the managed ones, keep their place. */
export async function handleCategoryOrderUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const name = 'handleCategoryOrderUpdatedEvent';
  const order = safeParseJSONStringArray(event.data.order);
  const result = await localAction(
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
  if ('error' in result) {
    refetchCategories(serverUrl, event);
  }
}

function refetchCategories(serverUrl: string, {broadcast}: WebSocketMessage, {prune = false} = {}) {
  if (broadcast.team_id) {
    startDetached(fetchCategories(serverUrl, broadcast.team_id, {prune}), 'fetchCategories');
  }
}
