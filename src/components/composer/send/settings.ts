import {combineLatest, type ObservedValueOf} from 'rxjs';

import {MAX_MESSAGE_LENGTH_FALLBACK} from '@/constants/draft';
import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';
import {observeChannel, observeChannelInfo} from '@/database/queries/channel';
import {observeConfigBooleanValue, observeConfigIntValue} from '@/database/queries/config';
import {queryAllCustomEmojis} from '@/database/queries/custom_emoji';
import {observeScheduledPostEnabled} from '@/database/queries/scheduled_post';
import {observeCurrentUserId} from '@/database/queries/system';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {select} from '@/utils/select';

import {observeMyPermission} from '../write_access';

export type SendSettings = ObservedValueOf<ReturnType<typeof observeSendSettings>>;

/** What sending needs to know of the channel, the user and the server. */
export function observeSendSettings(database: Database, channelId: string) {
  return combineLatest({
    channel: observeChannel(database, channelId),
    membersCount: select(observeChannelInfo(database, channelId), (info) => info?.memberCount ?? 0),
    currentUserId: observeCurrentUserId(database),
    userIsOutOfOffice: select(observeCurrentUser(database), (user) => user?.status === General.OUT_OF_OFFICE),
    useChannelMentions: observeMyPermission(database, channelId, Permissions.USE_CHANNEL_MENTIONS),
    enableConfirmNotificationsToChannel: observeConfigBooleanValue(database, 'EnableConfirmNotificationsToChannel'),
    maxMessageLength: observeConfigIntValue(database, 'MaxPostSize', MAX_MESSAGE_LENGTH_FALLBACK),
    persistentNotificationInterval: observeConfigIntValue(database, 'PersistentNotificationIntervalMinutes'),
    persistentNotificationMaxRecipients: observeConfigIntValue(database, 'PersistentNotificationMaxRecipients'),
    scheduledPostsEnabled: observeScheduledPostEnabled(database),
    customEmojis: queryAllCustomEmojis(database).observe(),
  });
}
