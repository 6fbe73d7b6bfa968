import {defineMessages, type IntlShape} from 'react-intl';

import {spokenText} from '@/components/markdown/spoken_text';
import {PostTypes} from '@/constants/post';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {callHeadlineOf} from '@/plugins/calls/call_post';
import {isBoRPost, isOwnBoRPost, isUnrevealedBoRPost} from '@/utils/burn_on_read';
import {attachedText} from '@/utils/message_attachment';
import {
  getPostTranslatedMessage,
  getPostTranslation,
  isOnlyVisibleToViewer,
  isPostEphemeral,
  isSystemNotice,
  postUserDisplayName,
  propsOf,
} from '@/utils/post';

import type {PostConfig} from '../post_config';
import {systemSentence} from '../system/system_sentence';
import {priorityOf} from './layout';

type Reader = {intl: IntlShape; config: PostConfig; location: ScreenName; isAutotranslated?: boolean};
/** `files` holds their names. */
type Parts = {author?: UserModel; files?: string};

const messages = defineMessages({
  burning: {id: 'mobile.burn_on_read.read_receipt.title', defaultMessage: 'Burn-on-read message'},
  deleted: {id: 'post_body.deleted', defaultMessage: '(message deleted)'},
  onlyVisibleToYou: {id: 'post_header.visible_message', defaultMessage: '(Only visible to you)'},
  system: {id: 'post_info.system', defaultMessage: 'System'},
  unrevealed: {id: 'mobile.burn_on_read.placeholder', defaultMessage: 'View message'},
});

const priorities = defineMessages({
  important: {id: 'post_priority.picker.label.important', defaultMessage: 'Important'},
  urgent: {id: 'post_priority.picker.label.urgent', defaultMessage: 'Urgent'},
});

export function isWrittenBySystem(post: PostModel): boolean {
  return isSystemNotice(post) && !(isPostEphemeral(post) && post.userId);
}

/** The name in a post's header, for a screen reader. */
export function spokenAuthor(post: PostModel, author: UserModel | undefined, {intl, config}: Reader): string {
  if (isWrittenBySystem(post)) {
    return intl.formatMessage(messages.system);
  }
  return postUserDisplayName(post, author, config.enablePostUsernameOverride, intl.locale);
}

/**
 * The day of a message, for whoever goes from message to message and does not hear the lines that name the days. It is
 * empty for today, which began at `today`.
 */
export function spokenDay({formatDate, formatRelativeTime}: IntlShape, time: number, today: number): string {
  const day = formatDate(time);
  if (day === formatDate(today)) {
    return '';
  }
  if (day === formatDate(today - 1)) {
    return formatRelativeTime(-1, 'day', {numeric: 'auto'});
  }
  const year = formatDate(time, {year: 'numeric'});
  const isThisYear = year === formatDate(today, {year: 'numeric'});
  return formatDate(time, isThisYear ? {month: 'long', day: 'numeric'} : {dateStyle: 'long'});
}

export function namesOf(files: ReadonlyArray<{name: string}>): string {
  return files.map(({name}) => name).join(', ');
}

/** What a post says, for a screen reader. */
export function spokenContent(post: PostModel, parts: Parts, reader: Reader): string {
  const {intl, config, location} = reader;
  const priority = priorityOf(post, {location, isPostPriorityEnabled: config.isPostPriorityEnabled});
  return [
    priority && intl.formatMessage(priorities[priority]),
    isBoRPost(post) && intl.formatMessage(messages.burning),
    bodyOf(post, parts, reader),
    isOnlyVisibleToViewer(post) && intl.formatMessage(messages.onlyVisibleToYou),
  ]
    .filter(Boolean)
    .join(', ');
}

function bodyOf(post: PostModel, {author, files}: Parts, reader: Reader): string {
  const {intl, config} = reader;
  if (post.deleteAt > 0) {
    return intl.formatMessage(messages.deleted);
  }
  if (isUnrevealedBoRPost(post) && !isOwnBoRPost(post, config.viewer.id)) {
    return intl.formatMessage(messages.unrevealed);
  }
  const sentence =
    isSystemNotice(post) && !isPostEphemeral(post)
      ? systemSentence(post, author?.username, config.hideGuestTags)
      : undefined;
  if (sentence) {
    return spokenText(intl.formatMessage(sentence.message, sentence.values));
  }
  if (post.type === PostTypes.CUSTOM_CALLS) {
    return intl.formatMessage(callHeadlineOf(post));
  }
  const translation = reader.isAutotranslated && post.type === '' ? getPostTranslation(post, intl.locale) : undefined;
  const message = getPostTranslatedMessage(post.message, translation);
  const text = [message, attachedText(propsOf(post).attachments)].map(spokenText).filter(Boolean).join(' ');
  return [text, files].filter(Boolean).join(', ');
}

export function spokenReplies(intl: IntlShape, count: number): string {
  return intl.formatMessage(
    {id: 'threads.replies', defaultMessage: '{count} {count, plural, one {reply} other {replies}}'},
    {count},
  );
}
