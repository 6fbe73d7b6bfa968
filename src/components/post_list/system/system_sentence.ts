import {defineMessages, type MessageDescriptor} from 'react-intl';

import {PostTypes} from '@/constants/post';
import type {PostModel} from '@/database/models/post';
import {propsOf} from '@/utils/post';
import {ensureString} from '@/utils/type_tests';

import {postTypeMessages} from './activity_messages';

type Sentence = {message: MessageDescriptor; values: Record<string, string>; skipMarkdown?: boolean};

type Facts = {
  /** The author as a mention ("@max"); empty if unknown. */
  username: string;
  prop: (name: string) => string;
  hideGuestTags: boolean;
};

const messages = defineMessages({
  headerRemoved: {
    id: 'mobile.system_message.update_channel_header_message_and_forget.removed',
    defaultMessage: '{username} removed the channel header (was: {oldHeader})',
  },
  headerSet: {
    id: 'mobile.system_message.update_channel_header_message_and_forget.updated_to',
    defaultMessage: '{username} updated the channel header to: {newHeader}',
  },
  headerChanged: {
    id: 'mobile.system_message.update_channel_header_message_and_forget.updated_from',
    defaultMessage: '{username} updated the channel header from: {oldHeader} to: {newHeader}',
  },
  displayNameChanged: {
    id: 'mobile.system_message.update_channel_displayname_message_and_forget.updated_from',
    defaultMessage: '{username} updated the channel display name from: {oldDisplayName} to: {newDisplayName}',
  },
  purposeChanged: {
    id: 'mobile.system_message.update_channel_purpose_message.updated_from',
    defaultMessage: '{username} updated the channel purpose from: {oldPurpose} to: {newPurpose}',
  },
  purposeSet: {
    id: 'mobile.system_message.update_channel_purpose_message.updated_to',
    defaultMessage: '{username} updated the channel purpose to: {newPurpose}',
  },
  purposeRemoved: {
    id: 'mobile.system_message.update_channel_purpose_message.removed',
    defaultMessage: '{username} removed the channel purpose (was: {oldPurpose})',
  },
  archived: {id: 'mobile.system_message.channel_archived_message', defaultMessage: '{username} archived the channel'},
  unarchived: {
    id: 'mobile.system_message.channel_unarchived_message',
    defaultMessage: '{username} unarchived the channel',
  },
  shared: {
    id: 'shared_channel.system_message.now_shared',
    defaultMessage: 'This channel is now shared with {workspaceName}.',
  },
  unsharedFromUnknown: {
    id: 'shared_channel.system_message.no_longer_shared_unknown',
    defaultMessage: 'This channel is no longer shared with another workspace.',
  },
  unshared: {
    id: 'shared_channel.system_message.no_longer_shared',
    defaultMessage: 'This channel is no longer shared with {workspaceName}.',
  },
  guestJoined: {
    id: 'api.channel.guest_join_channel.post_and_forget',
    defaultMessage: '{username} joined the channel as a guest.',
  },
  guestAdded: {
    id: 'api.channel.add_guest.added',
    defaultMessage: '{addedUsername} added to the channel as a guest by {username}.',
  },
});

const WORDINGS = new Map<string, (facts: Facts) => Sentence | undefined>([
  [PostTypes.ADD_GUEST_TO_CHANNEL, guestAdded],
  [PostTypes.CHANNEL_DELETED, ({username}) => ({message: messages.archived, values: {username}})],
  [
    PostTypes.CHANNEL_UNARCHIVED,
    ({username}) => (username ? {message: messages.unarchived, values: {username}} : undefined),
  ],
  [PostTypes.DISPLAYNAME_CHANGE, displayNameChanged],
  [PostTypes.GUEST_JOIN_CHANNEL, guestJoined],
  [PostTypes.HEADER_CHANGE, headerChanged],
  [PostTypes.PURPOSE_CHANGE, purposeChanged],
  [PostTypes.SHARED_CHANNEL_STATE, sharingChanged],
]);

/** Whether the app words this kind of system post itself. The others show the text that the server has stored. */
export function hasOwnWording(post: Pick<PostModel, 'type'>): boolean {
  return WORDINGS.has(post.type);
}

/** The sentence for a system post, or `undefined` if the post lacks something that its sentence needs. */
export function systemSentence(
  post: Pick<PostModel, 'type' | 'props'>,
  authorName = '',
  hideGuestTags = false,
): Sentence | undefined {
  const prop = (name: string) => ensureString(propsOf(post)[name]);
  return WORDINGS.get(post.type)?.({username: renderUsername(authorName), prop, hideGuestTags});
}

function renderUsername(name = ''): string {
  return name === '' || name.startsWith('@') ? name : `@${name}`;
}

function headerChanged({username, prop}: Facts) {
  const [oldHeader, newHeader] = [prop('old_header'), prop('new_header')];
  if (!username || !(oldHeader || newHeader)) {
    return undefined;
  }
  const written = oldHeader ? messages.headerChanged : messages.headerSet;
  return {message: newHeader ? written : messages.headerRemoved, values: {username, oldHeader, newHeader}};
}

function purposeChanged({username, prop}: Facts) {
  const [oldPurpose, newPurpose] = [prop('old_purpose'), prop('new_purpose')];
  if (!username || !(oldPurpose || newPurpose)) {
    return undefined;
  }
  const written = oldPurpose ? messages.purposeChanged : messages.purposeSet;
  const values = {username, oldPurpose, newPurpose};
  return {message: newPurpose ? written : messages.purposeRemoved, values, skipMarkdown: true};
}

function displayNameChanged({username, prop}: Facts) {
  const values = {username, oldDisplayName: prop('old_displayname'), newDisplayName: prop('new_displayname')};
  return username ? {message: messages.displayNameChanged, values} : undefined;
}

function sharingChanged({prop}: Facts) {
  const [state, workspaceName] = [prop('shared_channel_state'), prop('workspace_name')];
  if (state !== 'shared' && state !== 'unshared') {
    return undefined;
  }
  const ended = workspaceName ? messages.unshared : messages.unsharedFromUnknown;
  return {message: state === 'shared' ? messages.shared : ended, values: {workspaceName}, skipMarkdown: true};
}

function guestJoined({prop, hideGuestTags}: Facts) {
  const guest = renderUsername(prop('username'));
  const message = hideGuestTags ? postTypeMessages[PostTypes.JOIN_CHANNEL].one : messages.guestJoined;
  return guest ? {message, values: {firstUser: guest, username: guest}} : undefined;
}

function guestAdded({prop, hideGuestTags}: Facts) {
  const [actor, guest] = [renderUsername(prop('username')), renderUsername(prop('addedUsername'))];
  const message = hideGuestTags ? postTypeMessages[PostTypes.ADD_TO_CHANNEL].one : messages.guestAdded;
  return actor && guest
    ? {message, values: {firstUser: guest, addedUsername: guest, actor, username: actor}}
    : undefined;
}
