import type {MessageDescriptor} from 'react-intl';

export const SNACK_BAR_TYPE = {
  ACTION_FAILED: 'ACTION_FAILED',
  ADD_CHANNEL_MEMBERS: 'ADD_CHANNEL_MEMBERS',
  AGENT_FETCH_PRIVATE_ERROR: 'AGENT_FETCH_PRIVATE_ERROR',
  AGENT_REGENERATE_ERROR: 'AGENT_REGENERATE_ERROR',
  AGENT_STOP_ERROR: 'AGENT_STOP_ERROR',
  AGENT_TOOL_APPROVAL_ERROR: 'AGENT_TOOL_APPROVAL_ERROR',
  AGENT_TOOL_RESULT_ERROR: 'AGENT_TOOL_RESULT_ERROR',
  BOR_POST_EXPIRED: 'BOR_POST_EXPIRED',
  CODE_COPIED: 'CODE_COPIED',
  DELETE_SCHEDULED_POST_ERROR: 'DELETE_SCHEDULED_POST_ERROR',
  FAVORITE_CHANNEL: 'FAVORITE_CHANNEL',
  FILE_DOWNLOAD_REJECTED: 'FILE_DOWNLOAD_REJECTED',
  FILE_UNREADABLE: 'FILE_UNREADABLE',
  FOLLOW_THREAD: 'FOLLOW_THREAD',
  INFO_COPIED: 'INFO_COPIED',
  KEPT_AS_DRAFT: 'KEPT_AS_DRAFT',
  LINK_COPIED: 'LINK_COPIED',
  LINK_COPY_FAILED: 'LINK_COPY_FAILED',
  MESSAGE_COPIED: 'MESSAGE_COPIED',
  MUTE_CHANNEL: 'MUTE_CHANNEL',
  PLUGIN_TOAST: 'PLUGIN_TOAST',
  REMOVE_CHANNEL_USER: 'REMOVE_CHANNEL_USER',
  RESCHEDULED_POST: 'RESCHEDULED_POST',
  SCHEDULED_POST_CREATION_ERROR: 'SCHEDULED_POST_CREATION_ERROR',
  SHARED: 'SHARED',
  TEXT_COPIED: 'TEXT_COPIED',
  THREAD_DELETED: 'THREAD_DELETED',
  UNFAVORITE_CHANNEL: 'UNFAVORITE_CHANNEL',
  UNFOLLOW_THREAD: 'UNFOLLOW_THREAD',
  UNMUTE_CHANNEL: 'UNMUTE_CHANNEL',
} as const;

export type SnackBarType = keyof typeof SNACK_BAR_TYPE;

export const MESSAGE_TYPE = {
  SUCCESS: 'success',
  ERROR: 'error',
  DEFAULT: 'default',
} as const;

export type SnackBarMessageType = (typeof MESSAGE_TYPE)[keyof typeof MESSAGE_TYPE];

export type SnackBarConfig = {
  message: MessageDescriptor;
  iconName: string;
  /** Whether the bar has an "Undo" button, if its caller gives an action. */
  hasAction: boolean;
  type?: SnackBarMessageType;
};

/** A kind without an entry shows the caller's own message in the caller's style. */
export const SNACK_BAR_CONFIG: Partial<Record<SnackBarType, SnackBarConfig>> = {
  ACTION_FAILED: {
    message: {id: 'snack.bar.tactora.error', defaultMessage: 'Unable to perform action. Please try again later.'},
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  ADD_CHANNEL_MEMBERS: {
    message: {
      id: 'snack.bar.channel.members.added',
      defaultMessage: '{numMembers, number} {numMembers, plural, one {member} other {members}} added',
    },
    iconName: 'check',
    hasAction: false,
  },
  AGENT_FETCH_PRIVATE_ERROR: {
    message: {id: 'snack.bar.agent.fetch.private.error', defaultMessage: 'Failed to fetch private data'},
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  AGENT_REGENERATE_ERROR: {
    message: {id: 'snack.bar.agent.regenerate.error', defaultMessage: 'Failed to regenerate response'},
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  AGENT_STOP_ERROR: {
    message: {id: 'snack.bar.agent.stop.error', defaultMessage: 'Failed to stop generation'},
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  AGENT_TOOL_APPROVAL_ERROR: {
    message: {id: 'snack.bar.agent.tool.approval.error', defaultMessage: 'Failed to submit tool approval'},
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  AGENT_TOOL_RESULT_ERROR: {
    message: {id: 'snack.bar.agent.tool.result.error', defaultMessage: 'Failed to submit tool result'},
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  BOR_POST_EXPIRED: {
    message: {
      id: 'snack.bar.bor_post_expired.error',
      defaultMessage: 'This burn-on-read post has expired and can no longer be revealed.',
    },
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  CODE_COPIED: {
    message: {id: 'snack.bar.code.copied', defaultMessage: 'Code copied to clipboard'},
    iconName: 'content-copy',
    hasAction: false,
  },
  FAVORITE_CHANNEL: {
    message: {id: 'snack.bar.favorited.channel', defaultMessage: 'This channel was favorited'},
    iconName: 'star',
    hasAction: true,
  },
  FILE_DOWNLOAD_REJECTED: {
    message: {id: 'snack.bar.file.download.rejected', defaultMessage: 'File access blocked by plugin'},
    iconName: 'alert-circle-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  FILE_UNREADABLE: {
    message: {
      id: 'snack.bar.file.unreadable',
      defaultMessage: "Not everything was attached: a file can't be read. If it is kept online, check your connection.",
    },
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  FOLLOW_THREAD: {
    message: {id: 'snack.bar.following.thread', defaultMessage: 'Thread followed'},
    iconName: 'check',
    hasAction: true,
  },
  INFO_COPIED: {
    message: {id: 'snack.bar.info.copied', defaultMessage: 'Info copied to clipboard'},
    iconName: 'content-copy',
    hasAction: false,
  },
  KEPT_AS_DRAFT: {
    message: {
      id: 'snack.bar.kept_as_draft',
      defaultMessage: 'Your message could not be sent here. It is kept in your drafts.',
    },
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  LINK_COPIED: {
    message: {id: 'snack.bar.link.copied', defaultMessage: 'Link copied to clipboard'},
    iconName: 'link-variant',
    hasAction: false,
    type: MESSAGE_TYPE.SUCCESS,
  },
  LINK_COPY_FAILED: {
    message: {id: 'gallery.copy_link.failed', defaultMessage: 'Failed to copy link to clipboard'},
    iconName: 'link-variant',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  MESSAGE_COPIED: {
    message: {id: 'snack.bar.message.copied', defaultMessage: 'Text copied to clipboard'},
    iconName: 'content-copy',
    hasAction: false,
  },
  MUTE_CHANNEL: {
    message: {id: 'snack.bar.mute.channel', defaultMessage: 'This channel was muted'},
    iconName: 'bell-off-outline',
    hasAction: true,
  },
  PLUGIN_TOAST: {
    message: {id: 'snack.bar.plugin.toast', defaultMessage: 'Notification'},
    iconName: 'information-outline',
    hasAction: false,
    type: MESSAGE_TYPE.DEFAULT,
  },
  REMOVE_CHANNEL_USER: {
    message: {id: 'snack.bar.remove.user', defaultMessage: '1 member was removed from the channel'},
    iconName: 'check',
    hasAction: true,
  },
  SHARED: {
    message: {id: 'snack.bar.shared', defaultMessage: 'Posted in {channel}'},
    iconName: 'check',
    hasAction: false,
  },
  TEXT_COPIED: {
    message: {id: 'snack.bar.text.copied', defaultMessage: 'Copied to clipboard'},
    iconName: 'content-copy',
    hasAction: false,
    type: MESSAGE_TYPE.SUCCESS,
  },
  THREAD_DELETED: {
    message: {
      id: 'snack.bar.thread_deleted',
      defaultMessage: 'The message that you replied to was deleted. Your reply is kept in your drafts.',
    },
    iconName: 'alert-outline',
    hasAction: false,
    type: MESSAGE_TYPE.ERROR,
  },
  UNFAVORITE_CHANNEL: {
    message: {id: 'snack.bar.unfavorite.channel', defaultMessage: 'This channel was unfavorited'},
    iconName: 'star-outline',
    hasAction: true,
  },
  UNFOLLOW_THREAD: {
    message: {id: 'snack.bar.unfollow.thread', defaultMessage: 'Thread unfollowed'},
    iconName: 'check',
    hasAction: true,
  },
  UNMUTE_CHANNEL: {
    message: {id: 'snack.bar.unmute.channel', defaultMessage: 'This channel was unmuted'},
    iconName: 'bell-outline',
    hasAction: true,
  },
};
