import {localAction, modelsOf} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import type {UserModel} from '@/database/models/user';
import type {PrepareOption} from '@/database/operator/base';
import {getRecentCustomStatuses} from '@/database/queries/system';
import type {UserCustomStatus} from '@/types/user';

import {storeChanges} from './batch';
import {addRecentReaction} from './reaction';

/** Stores the user's custom status, and notes it and its emoji as recently used. Without a status, clears it. */
export function updateLocalCustomStatus(serverUrl: string, user: UserModel, customStatus?: UserCustomStatus) {
  return localAction('updateLocalCustomStatus', serverUrl, async ({operator}) => {
    const status = customStatus && withValidExpiry(customStatus);
    const changes = [
      status && updateRecentCustomStatuses(serverUrl, status, {prepareRecordsOnly: true}).then(modelsOf),
      status?.emoji
        ? addRecentReaction(serverUrl, [status.emoji], {prepareRecordsOnly: true}).then(modelsOf)
        : undefined,
      user.prepareUpdate((row) => {
        row.props = {...row.props, customStatus: status ?? {}};
      }),
    ];
    await storeChanges(operator, changes, 'updateLocalCustomStatus');
    return {};
  });
}

/** Moves the status to the front of the recent ones, or with `remove` takes it out. */
export function updateRecentCustomStatuses(
  serverUrl: string,
  status: UserCustomStatus,
  {prepareRecordsOnly, remove = false}: PrepareOption & {remove?: boolean},
) {
  return localAction('updateRecentCustomStatuses', serverUrl, async ({database, operator}) => {
    const others = (await getRecentCustomStatuses(database)).filter((recent) => !isSameStatus(recent, status));
    const systems = [{id: SYSTEM_IDENTIFIERS.RECENT_CUSTOM_STATUS, value: remove ? others : [status, ...others]}];
    return {models: await operator.handleSystem({systems, prepareRecordsOnly})};
  });
}

/** A status without a duration never ends, whatever time it still carries. */
export function withValidExpiry(status: UserCustomStatus): UserCustomStatus {
  return status.duration ? status : {...status, expires_at: undefined};
}

function isSameStatus(a: UserCustomStatus, b: UserCustomStatus): boolean {
  return a.emoji === b.emoji && a.text === b.text && a.duration === b.duration;
}
