import {defineMessages, type IntlShape, type MessageDescriptor} from 'react-intl';

import {ServerErrors} from '@/constants/server_errors';
import {type AlertButton, showAlert} from '@/platform/alerts';
import {isServerError} from '@/utils/errors';

const messages = defineMessages({
  teamRemovedTitle: {id: 'alert.removed_from_team.title', defaultMessage: 'Removed from team'},
  teamRemoved: {
    id: 'alert.removed_from_team.description',
    defaultMessage: 'You have been removed from team {displayName}.',
  },
  channelRemovedTitle: {id: 'alert.removed_from_channel.title', defaultMessage: 'Removed from channel'},
  channelRemoved: {
    id: 'alert.removed_from_channel.description',
    defaultMessage: 'You have been removed from channel {displayName}.',
  },
  channelLeftTitle: {id: 'mobile.calls_user_left_channel_error_title', defaultMessage: 'You left the channel'},
  archivedTitle: {id: 'alert.channel_deleted.title', defaultMessage: 'Archived channel'},
  archived: {id: 'alert.channel_deleted.description', defaultMessage: 'The channel {displayName} has been archived.'},
  ok: {id: 'mobile.oauth.something_wrong.okButton', defaultMessage: 'OK'},
  joinFailedTitle: {id: 'join_team.error.title', defaultMessage: 'Error joining a team'},
  joinFailed: {id: 'join_team.error.message', defaultMessage: 'There has been an error joining the team'},
  joinNeedsGroup: {
    id: 'join_team.error.group_error',
    defaultMessage: 'You need to be a member of a linked group to join this team.',
  },
});

export const alertTeamRemove = lossAlert(messages.teamRemovedTitle, messages.teamRemoved);

export const alertChannelRemove = lossAlert(messages.channelRemovedTitle, messages.channelRemoved);

export const alertChannelLeft = lossAlert(messages.channelLeftTitle);

export const alertChannelArchived = lossAlert(messages.archivedTitle, messages.archived);

export function alertTeamAddError(error: unknown, intl: IntlShape): void {
  showAlert(intl.formatMessage(messages.joinFailedTitle), whyJoiningFailed(error, intl));
}

/** Without a text, the alert shows only the name beneath its title. */
function lossAlert(title: MessageDescriptor, text?: MessageDescriptor) {
  return (displayName: string | undefined, intl: IntlShape): void => {
    const ok: AlertButton = {text: intl.formatMessage(messages.ok), style: 'cancel'};
    const description = text ? intl.formatMessage(text, {displayName}) : displayName;
    showAlert(intl.formatMessage(title), description, [ok], {opens: 'atOnce'});
  };
}

function whyJoiningFailed(error: unknown, intl: IntlShape) {
  const refusal = isServerError(error) ? error : undefined;
  if (refusal?.server_error_id === ServerErrors.TEAM_MEMBERSHIP_DENIAL_ERROR_ID) {
    return intl.formatMessage(messages.joinNeedsGroup);
  }
  return refusal?.message || intl.formatMessage(messages.joinFailed);
}
