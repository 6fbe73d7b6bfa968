import {lookForCopies} from '@/actions/remote/copies';
import {WebsocketEvents as Event} from '@/constants/websocket';
import {checkIsAgentsPluginEnabled} from '@/plugins/agents/config';
import {AGENT_EVENT_ROWS} from '@/plugins/agents/events';
import {handleOpenDialogEvent} from '@/plugins/apps/events';
import {CALL_EVENT_ROWS} from '@/plugins/calls/events';
import {TACTORA_EVENT_ROWS} from '@/plugins/tactoras/events';

import {handlePostAcknowledgementAdded, handlePostAcknowledgementRemoved} from './acknowledgement';
import {handleBookmarkAddedOrDeleted, handleBookmarkEdited, handleBookmarkSorted} from './bookmark';
import {handleBoRPostAllRevealed, handleBoRPostBurnedEvent, handleBoRPostRevealedEvent} from './burn_on_read';
import {
  handleCategoryCreatedEvent,
  handleCategoryDeletedEvent,
  handleCategoryOrderUpdatedEvent,
  handleCategoryUpdatedEvent,
} from './category';
import {
  handleChannelConvertedEvent,
  handleChannelCreatedEvent,
  handleChannelDeletedEvent,
  handleChannelUnarchiveEvent,
  handleChannelUpdatedEvent,
  handleDirectAddedEvent,
} from './channel';
import {
  handleChannelMemberUpdatedEvent,
  handleUserAddedToChannelEvent,
  handleUserRemovedFromChannelEvent,
} from './channel_member';
import {handleChannelViewedEvent, handleMultipleChannelsViewedEvent, handlePostUnread} from './channel_unread';
import {handleConfigChangedEvent} from './config';
import {handleAddCustomEmoji} from './custom_emoji';
import {
  handleCustomProfileAttributesFieldDeletedEvent,
  handleCustomProfileAttributesFieldUpdatedEvent,
  handleCustomProfileAttributesValuesUpdatedEvent,
} from './custom_profile';
import {handleFileDownloadRejected} from './file';
import {
  handleGroupMemberAddEvent,
  handleGroupMemberDeleteEvent,
  handleGroupReceivedEvent,
  handleGroupTeamAssociatedEvent,
  handleGroupTeamDissociateEvent,
} from './group';
import {type EventHandler, inChannelOrder, inOrderOfAdministration, repeatable} from './handler';
import {handleManagedChannelCategoriesPropertyValuesUpdated} from './managed_category';
import {handlePluginChanged} from './plugin';
import {handleNewPostEvent, handlePostDeleted, handlePostEdited, outdateStreamedAnswer} from './post';
import {handlePreferenceChangedEvent, handlePreferencesChangedEvent, handlePreferencesDeletedEvent} from './preference';
import {handlePropertyFieldCreatedOrUpdated, handlePropertyFieldDeleted, handlePropertyValuesUpdated} from './property';
import {handleReactionAddedToPostEvent, handleReactionRemovedFromPostEvent} from './reaction';
import {handleRoleUpdatedEvent, handleTeamMemberRoleUpdatedEvent, handleUserRoleUpdatedEvent} from './role';
import {handleCreateOrUpdateScheduledPost, handleDeleteScheduledPost} from './scheduled_post';
import {handleSessionAttributesPropertyFieldEvent} from './session_attributes';
import {handleStatusChangedEvent} from './status';
import {
  handleLeaveTeamEvent,
  handleTeamArchived,
  handleTeamRestored,
  handleUpdateTeamEvent,
  handleUserAddedToTeamEvent,
} from './team';
import {handleThreadFollowChangedEvent, handleThreadReadChangedEvent, handleThreadUpdatedEvent} from './thread';
import {handleShowToast} from './toast';
import {handlePostTranslationUpdatedEvent} from './translation';
import {handleUserTypingEvent} from './typing';
import {fetchPersonAhead, handleUserUpdatedEvent} from './user';

/** What is started for each event, in this order. An event with an empty list is known, and needs nothing done. */
export const EVENT_HANDLERS = new Map<string, readonly EventHandler[]>([
  [Event.ADDED_TO_TEAM, [inOrderOfAdministration(handleUserAddedToTeamEvent)]],
  [Event.APPS_FRAMEWORK_REFRESH_BINDINGS, []],
  [Event.BOR_POST_BURNED, [inChannelOrder(handleBoRPostBurnedEvent)]],
  [Event.BOR_POST_REVEALED, [inChannelOrder(handleBoRPostRevealedEvent)]],
  [Event.BURN_ON_READ_ALL_REVEALED, [handleBoRPostAllRevealed]],
  [Event.CATEGORY_CREATED, [inChannelOrder(repeatable(handleCategoryCreatedEvent))]],
  [Event.CATEGORY_DELETED, [inChannelOrder(repeatable(handleCategoryDeletedEvent))]],
  [Event.CATEGORY_ORDER_UPDATED, [inChannelOrder(repeatable(handleCategoryOrderUpdatedEvent))]],
  [Event.CATEGORY_UPDATED, [inChannelOrder(repeatable(handleCategoryUpdatedEvent))]],
  [Event.CHANNEL_BOOKMARK_CREATED, [inChannelOrder(handleBookmarkAddedOrDeleted)]],
  [Event.CHANNEL_BOOKMARK_DELETED, [inChannelOrder(handleBookmarkAddedOrDeleted)]],
  [Event.CHANNEL_BOOKMARK_SORTED, [inChannelOrder(handleBookmarkSorted)]],
  [Event.CHANNEL_BOOKMARK_UPDATED, [inChannelOrder(handleBookmarkEdited)]],
  [Event.CHANNEL_CONVERTED, [inChannelOrder(handleChannelConvertedEvent)]],
  [Event.CHANNEL_CREATED, [inChannelOrder(handleChannelCreatedEvent)]],
  [Event.CHANNEL_DELETED, [inChannelOrder(handleChannelDeletedEvent)]],
  [Event.CHANNEL_MEMBER_UPDATED, [inChannelOrder(repeatable(handleChannelMemberUpdatedEvent))]],
  [Event.CHANNEL_SCHEME_UPDATED, []],
  [Event.CHANNEL_UNARCHIVED, [inChannelOrder(handleChannelUnarchiveEvent)]],
  [Event.CHANNEL_UPDATED, [inChannelOrder(handleChannelUpdatedEvent)]],
  [Event.CHANNEL_VIEWED, [inChannelOrder(handleChannelViewedEvent)]],
  [Event.CONFIG_CHANGED, [inOrderOfAdministration(handleConfigChangedEvent)]],
  [Event.CUSTOM_PROFILE_ATTRIBUTES_FIELD_CREATED, [handleCustomProfileAttributesFieldUpdatedEvent]],
  [Event.CUSTOM_PROFILE_ATTRIBUTES_FIELD_DELETED, [handleCustomProfileAttributesFieldDeletedEvent]],
  [Event.CUSTOM_PROFILE_ATTRIBUTES_FIELD_UPDATED, [handleCustomProfileAttributesFieldUpdatedEvent]],
  [Event.CUSTOM_PROFILE_ATTRIBUTES_VALUES_UPDATED, [handleCustomProfileAttributesValuesUpdatedEvent]],
  [Event.DELETE_TEAM, [inOrderOfAdministration(handleTeamArchived)]],
  [Event.DIRECT_ADDED, [inChannelOrder(handleDirectAddedEvent)]],
  [Event.EMOJI_ADDED, [handleAddCustomEmoji]],
  [Event.EPHEMERAL_MESSAGE, [inChannelOrder(handleNewPostEvent)]],
  [Event.FILE_DOWNLOAD_REJECTED, [handleFileDownloadRejected]],
  [Event.GROUP_ADDED, [inChannelOrder(handleDirectAddedEvent)]],
  [Event.GROUP_ASSOCIATED_TO_CHANNEL, []],
  [Event.GROUP_ASSOCIATED_TO_TEAM, [inChannelOrder(handleGroupTeamAssociatedEvent)]],
  [Event.GROUP_DISSOCIATED_TO_CHANNEL, []],
  [Event.GROUP_DISSOCIATED_TO_TEAM, [inChannelOrder(handleGroupTeamDissociateEvent)]],
  [Event.GROUP_MEMBER_ADD, [inChannelOrder(handleGroupMemberAddEvent)]],
  [Event.GROUP_MEMBER_DELETE, [inChannelOrder(handleGroupMemberDeleteEvent)]],
  [Event.GROUP_RECEIVED, [inChannelOrder(handleGroupReceivedEvent)]],
  [Event.HELLO, []],
  [Event.LEAVE_TEAM, [inOrderOfAdministration(handleLeaveTeamEvent)]],
  [Event.MEMBERROLE_UPDATED, [inOrderOfAdministration(handleTeamMemberRoleUpdatedEvent)]],
  [Event.MULTIPLE_CHANNELS_VIEWED, [inChannelOrder(handleMultipleChannelsViewedEvent)]],
  [Event.OPEN_DIALOG, [handleOpenDialogEvent]],
  [Event.PLUGIN_DISABLED, [(serverUrl) => checkIsAgentsPluginEnabled(serverUrl), handlePluginChanged]],
  [Event.PLUGIN_ENABLED, [(serverUrl) => checkIsAgentsPluginEnabled(serverUrl), handlePluginChanged]],
  [Event.PLUGIN_STATUSES_CHANGED, [(serverUrl) => checkIsAgentsPluginEnabled(serverUrl)]],
  [Event.POSTED, [lookForCopies, fetchPersonAhead, inChannelOrder(handleNewPostEvent)]],
  [Event.POST_ACKNOWLEDGEMENT_ADDED, [inChannelOrder(handlePostAcknowledgementAdded)]],
  [Event.POST_ACKNOWLEDGEMENT_REMOVED, [inChannelOrder(handlePostAcknowledgementRemoved)]],
  [Event.POST_DELETED, [inChannelOrder(handlePostDeleted)]],
  [Event.POST_EDITED, [outdateStreamedAnswer, inChannelOrder(handlePostEdited)]],
  [Event.POST_TRANSLATION_UPDATED, [inChannelOrder(handlePostTranslationUpdatedEvent)]],
  [Event.POST_UNREAD, [inChannelOrder(handlePostUnread)]],
  [Event.PREFERENCES_CHANGED, [inChannelOrder(handlePreferencesChangedEvent)]],
  [Event.PREFERENCES_DELETED, [inChannelOrder(handlePreferencesDeletedEvent)]],
  [Event.PREFERENCE_CHANGED, [inChannelOrder(handlePreferenceChangedEvent)]],
  [
    Event.PROPERTY_FIELD_CREATED,
    [inChannelOrder(handlePropertyFieldCreatedOrUpdated), handleSessionAttributesPropertyFieldEvent],
  ],
  [Event.PROPERTY_FIELD_DELETED, [inChannelOrder(handlePropertyFieldDeleted)]],
  [
    Event.PROPERTY_FIELD_UPDATED,
    [inChannelOrder(handlePropertyFieldCreatedOrUpdated), handleSessionAttributesPropertyFieldEvent],
  ],
  [
    Event.PROPERTY_VALUES_UPDATED,
    [handleManagedChannelCategoriesPropertyValuesUpdated, inChannelOrder(handlePropertyValuesUpdated)],
  ],
  [Event.REACTION_ADDED, [inChannelOrder(handleReactionAddedToPostEvent)]],
  [Event.REACTION_REMOVED, [inChannelOrder(handleReactionRemovedFromPostEvent)]],
  [Event.RESTORE_TEAM, [inOrderOfAdministration(handleTeamRestored)]],
  [Event.ROLE_UPDATED, [inOrderOfAdministration(handleRoleUpdatedEvent)]],
  [Event.SCHEDULED_POST_CREATED, [inChannelOrder(handleCreateOrUpdateScheduledPost)]],
  [Event.SCHEDULED_POST_DELETED, [inChannelOrder(handleDeleteScheduledPost)]],
  [Event.SCHEDULED_POST_UPDATED, [inChannelOrder(handleCreateOrUpdateScheduledPost)]],
  [Event.SHOW_TOAST, [handleShowToast]],
  [Event.STATUS_CHANGED, [handleStatusChangedEvent]],
  [Event.THREAD_FOLLOW_CHANGED, [inChannelOrder(handleThreadFollowChangedEvent)]],
  [Event.THREAD_READ_CHANGED, [inChannelOrder(handleThreadReadChangedEvent)]],
  [Event.THREAD_UPDATED, [inChannelOrder(handleThreadUpdatedEvent)]],
  [Event.TYPING, [handleUserTypingEvent]],
  [Event.UPDATE_TEAM, [inOrderOfAdministration(handleUpdateTeamEvent)]],
  [Event.USER_ADDED, [fetchPersonAhead, inChannelOrder(handleUserAddedToChannelEvent)]],
  [Event.USER_REMOVED, [inChannelOrder(handleUserRemovedFromChannelEvent)]],
  [Event.USER_ROLE_UPDATED, [inOrderOfAdministration(handleUserRoleUpdatedEvent)]],
  [Event.USER_UPDATED, [handleUserUpdatedEvent]],
  ...AGENT_EVENT_ROWS,
  ...CALL_EVENT_ROWS,
  ...TACTORA_EVENT_ROWS,
]);

export function handlersOf(eventName: string): readonly EventHandler[] {
  return EVENT_HANDLERS.get(eventName) ?? [];
}
