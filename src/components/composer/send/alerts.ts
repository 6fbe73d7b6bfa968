import {defineMessages, type IntlShape} from 'react-intl';

import {askYesOrNo} from '@/managers/alerts';
import {showAlert} from '@/platform/alerts';

const filesFailed = defineMessages({
  title: {id: 'mobile.post_textbox.uploadFailedTitle', defaultMessage: 'Attachment failure'},
  question: {
    id: 'mobile.post_textbox.uploadFailedDesc',
    defaultMessage: 'Some attachments failed to upload to the server. Are you sure you want to post the message?',
  },
  no: {id: 'mobile.channel_info.alertNo', defaultMessage: 'No'},
  yes: {id: 'mobile.channel_info.alertYes', defaultMessage: 'Yes'},
});

const draftDeletion = defineMessages({
  title: {id: 'draft.options.delete.title', defaultMessage: 'Delete draft'},
  question: {
    id: 'draft.options.delete.confirmation',
    defaultMessage: 'Are you sure you want to delete this draft?',
  },
  no: {id: 'draft.options.delete.cancel', defaultMessage: 'Cancel'},
  yes: {id: 'draft.options.delete.confirm', defaultMessage: 'Delete'},
});

const messages = defineMessages({
  channelTitle: {
    id: 'mobile.post_textbox.entire_channel.title',
    defaultMessage: 'Confirm sending notifications to entire channel',
  },
  channelCancel: {id: 'mobile.post_textbox.entire_channel.cancel', defaultMessage: 'Cancel'},
  channelConfirm: {id: 'mobile.post_textbox.entire_channel.confirm', defaultMessage: 'Confirm'},
  commandFailed: {id: 'mobile.commands.error_title', defaultMessage: 'Error Executing Command'},
  tooLongTitle: {id: 'mobile.message_length.title', defaultMessage: 'Message Length'},
  pasteFailedTitle: {id: 'mobile.files_paste.error_title', defaultMessage: 'Paste failed'},
  pasteFailed: {
    id: 'mobile.files_paste.error_description',
    defaultMessage: 'An error occurred while pasting the file(s). Please try again.',
  },
  dismiss: {id: 'mobile.files_paste.error_dismiss', defaultMessage: 'Dismiss'},
  sendNowCancel: {id: 'send_message.confirm.cancel', defaultMessage: 'Cancel'},
  sendNow: {id: 'send_message.confirm.send', defaultMessage: 'Send'},
});

const CHANNEL_WIDE_QUESTIONS = {
  all: {
    plain: {
      id: 'mobile.post_textbox.entire_channel.message',
      defaultMessage:
        'By using @all or @channel you are about to send notifications to {totalMembers, number} {totalMembers, plural, one {person} other {people}}. Are you sure you want to do this?',
    },
    withTimezones: {
      id: 'mobile.post_textbox.entire_channel.message.with_timezones',
      defaultMessage:
        'By using @all or @channel you are about to send notifications to {totalMembers, number} {totalMembers, plural, one {person} other {people}} in {timezones, number} {timezones, plural, one {timezone} other {timezones}}. Are you sure you want to do this?',
    },
  },
  here: {
    plain: {
      id: 'mobile.post_textbox.entire_channel_here.message',
      defaultMessage:
        'By using @here you are about to send notifications to up to {totalMembers, number} {totalMembers, plural, one {person} other {people}}. Are you sure you want to do this?',
    },
    withTimezones: {
      id: 'mobile.post_textbox.entire_channel_here.message.with_timezones',
      defaultMessage:
        'By using @here you are about to send notifications up to {totalMembers, number} {totalMembers, plural, one {person} other {people}} in {timezones, number} {timezones, plural, one {timezone} other {timezones}}. Are you sure you want to do this?',
    },
  },
};

export function alertAttachmentFail(intl: IntlShape): Promise<boolean> {
  return askYesOrNo(intl, filesFailed);
}

export function alertChannelWideMention(
  intl: IntlShape,
  membersCount: number,
  timezones: number,
  reach: 'here' | 'all',
): Promise<boolean> {
  const {plain, withTimezones} = CHANNEL_WIDE_QUESTIONS[reach];
  const question = intl.formatMessage(timezones ? withTimezones : plain, {totalMembers: membersCount - 1, timezones});
  return askYesOrNo(intl, {
    title: messages.channelTitle,
    question,
    no: messages.channelCancel,
    yes: messages.channelConfirm,
  });
}

/** Asks before a draft or a scheduled post is sent from its list. */
export function sendMessageWithAlert(intl: IntlShape, title: string, channelName: string): Promise<boolean> {
  const question = intl.formatMessage(
    {
      id: 'send_message.confirm.description',
      defaultMessage: 'Are you sure you want to send this message to {channelName} now?',
    },
    {channelName},
  );
  return askYesOrNo(intl, {title, question, no: messages.sendNowCancel, yes: messages.sendNow});
}

export function deleteDraftConfirmation(intl: IntlShape): Promise<boolean> {
  return askYesOrNo(intl, draftDeletion);
}

export function alertSlashCommandFailed(intl: IntlShape, reason: string): void {
  showAlert(intl.formatMessage(messages.commandFailed), reason);
}

export function alertMessageTooLong(intl: IntlShape, count: number, max: number): void {
  showAlert(
    intl.formatMessage(messages.tooLongTitle),
    intl.formatMessage(
      {
        id: 'mobile.message_length.message',
        defaultMessage: 'Your current message is too long. Current character count: {count}/{max}',
      },
      {count, max},
    ),
  );
}

export function showPasteFilesErrorDialog(intl: IntlShape): void {
  showAlert(intl.formatMessage(messages.pasteFailedTitle), intl.formatMessage(messages.pasteFailed), [
    {text: intl.formatMessage(messages.dismiss)},
  ]);
}
