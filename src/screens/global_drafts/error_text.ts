import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

const ERRORS: Record<string, MessageDescriptor> = defineMessages({
  unknown: {id: 'scheduled_post.error_code.unknown_error', defaultMessage: 'Unknown Error'},
  channel_archived: {id: 'scheduled_post.error_code.channel_archived', defaultMessage: 'Channel Archived'},
  channel_not_found: {id: 'scheduled_post.error_code.channel_removed', defaultMessage: 'Channel Removed'},
  invalid_post: {id: 'scheduled_post.error_code.invalid_post', defaultMessage: 'Invalid Post'},
  no_channel_member: {id: 'scheduled_post.error_code.no_channel_member', defaultMessage: 'Not In Channel'},
  no_channel_permission: {id: 'scheduled_post.error_code.no_channel_permission', defaultMessage: 'Missing Permission'},
  post_send_success_delete_failed: {
    id: 'scheduled_post.error_code.post_send_success_delete_failed',
    defaultMessage: 'Please delete as this was posted',
  },
  thread_deleted: {id: 'scheduled_post.error_code.thread_deleted', defaultMessage: 'Thread Deleted'},
  unable_to_send: {id: 'scheduled_post.error_code.unable_to_send', defaultMessage: 'Unable to Send'},
  user_deleted: {id: 'scheduled_post.error_code.user_deleted', defaultMessage: 'User Deleted'},
  user_missing: {id: 'scheduled_post.error_code.user_missing', defaultMessage: 'User Deleted'},
});

/** Why a scheduled post did not go out. */
export function getErrorStringFromCode(intl: IntlShape, errorCode: string): string {
  return intl.formatMessage(Object.hasOwn(ERRORS, errorCode) ? ERRORS[errorCode] : ERRORS.unknown).toUpperCase();
}
