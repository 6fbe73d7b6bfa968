import type {IntlShape, MessageDescriptor} from 'react-intl';
import {firstValueFrom} from 'rxjs';

import type {DraftPlace} from '@/actions/local/draft_change';
import {fetchPostThread} from '@/actions/remote/post';
import {observeMyPermission, observeWriteAccess} from '@/components/composer/write_access';
import {Permissions} from '@/constants/permissions';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import type {Database} from '@/database/records/database';
import {showSnackBar} from '@/managers/snack_bar';
import {showAlert} from '@/platform/alerts';
import {isNotFound} from '@/utils/errors';

const REFUSALS = {
  rootGone: {
    title: {id: 'scheduled_post.root_post_not_exist', defaultMessage: 'Sending post failed'},
    text: {
      id: 'scheduled_post.root_post_not_exist.message',
      defaultMessage: 'Someone delete the message on which you tried to post a comment.',
    },
  },
  archived: {
    title: {id: 'scheduled_post.channel_archived', defaultMessage: 'Sending post failed'},
    text: {id: 'scheduled_post.channel_archived.message', defaultMessage: 'You cannot post to an archived channel.'},
  },
  readOnly: {
    title: {id: 'scheduled_post.channel_read_only', defaultMessage: 'Sending post failed'},
    text: {id: 'scheduled_post.channel_read_only.message', defaultMessage: 'You cannot post to a read-only channel.'},
  },
  deactivated: {
    title: {id: 'scheduled_post.channel_deactivated', defaultMessage: 'Sending post failed'},
    text: {
      id: 'scheduled_post.channel_deactivated.message',
      defaultMessage: 'You cannot post to a deactivated channel.',
    },
  },
  noPermission: {
    title: {id: 'scheduled_post.no_permission', defaultMessage: 'Sending post failed'},
    text: {
      id: 'scheduled_post.no_permission.message',
      defaultMessage: 'You do not have permission to post in this channel.',
    },
  },
};

/** Whether the message can still go where it was written. If not, the user is told why. */
export async function canPostDraftInChannelOrThread(intl: IntlShape, database: Database, place: DraftPlace) {
  if (place.rootId && !(await checkThreadExists(intl, place.serverUrl, database, place.rootId))) {
    return false;
  }
  const obstacle = await findObstacle(database, place);
  if (obstacle) {
    alertFailure(intl, REFUSALS[obstacle]);
  }
  return !obstacle;
}

function alertFailure(intl: IntlShape, {title, text}: Record<'title' | 'text', MessageDescriptor>): void {
  showAlert(intl.formatMessage(title), intl.formatMessage(text), [
    {text: intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'}), style: 'cancel'},
  ]);
}

/**
 * Whether the thread still exists. If not, the user is told so. When it is not stored, the server is asked, because a
 * clean-up may have removed it from this device.
 */
export async function checkThreadExists(intl: IntlShape, serverUrl: string, database: Database, rootId: string) {
  const root = await getPostById(database, rootId);
  const fetched = root ? {} : await fetchPostThread(serverUrl, rootId);
  if ('error' in fetched && !isNotFound(fetched.error)) {
    showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED, error: fetched.error});
    return false;
  }
  const isThere = root ? root.deleteAt === 0 : !('error' in fetched);
  if (!isThere) {
    alertFailure(intl, REFUSALS.rootGone);
  }
  return isThere;
}

async function findObstacle(
  database: Database,
  {serverUrl, channelId}: DraftPlace,
): Promise<keyof typeof REFUSALS | undefined> {
  const access = await firstValueFrom(observeWriteAccess(serverUrl, database, channelId));
  switch (access) {
    case 'open':
      return (await getMyChannel(database, channelId)) ? undefined : 'noPermission';
    case 'unknown':
      return 'archived';
    case 'readOnly':
      return (await firstValueFrom(observeMyPermission(database, channelId, Permissions.CREATE_POST)))
        ? 'readOnly'
        : 'noPermission';
    default:
      return access;
  }
}
