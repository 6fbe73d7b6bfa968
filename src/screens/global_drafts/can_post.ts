import type {IntlShape, MessageDescriptor} from 'react-intl';
import {firstValueFrom} from 'rxjs';

import type {DraftPlace} from '@/actions/local/draft_change';
import {observeMyPermission, observeWriteAccess} from '@/components/composer/write_access';
import {Permissions} from '@/constants/permissions';
import {getPostById} from '@/database/queries/post';
import type {Database} from '@/database/records/database';
import {showAlert} from '@/platform/alerts';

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
  const obstacle = await findObstacle(database, place);
  if (obstacle) {
    alertFailure(intl, REFUSALS[obstacle]);
  }
  return !obstacle;
}

export function alertFailure(intl: IntlShape, {title, text}: Record<'title' | 'text', MessageDescriptor>): void {
  showAlert(intl.formatMessage(title), intl.formatMessage(text), [
    {text: intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'}), style: 'cancel'},
  ]);
}

async function findObstacle(
  database: Database,
  {serverUrl, channelId, rootId}: DraftPlace,
): Promise<keyof typeof REFUSALS | undefined> {
  const root = rootId ? await getPostById(database, rootId) : undefined;
  if (rootId && (!root || root.deleteAt)) {
    return 'rootGone';
  }
  const access = await firstValueFrom(observeWriteAccess(serverUrl, database, channelId));
  switch (access) {
    case 'open':
      return undefined;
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
