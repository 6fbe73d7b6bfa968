import {defineMessages, type IntlShape} from 'react-intl';

import {spokenText} from '@/components/markdown/spoken_text';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {isOwnBoRPost, isUnrevealedBoRPost} from '@/utils/burn_on_read';
import {isMessageAttachmentArray} from '@/utils/message_attachment';
import {
  getPostTranslatedMessage,
  getPostTranslation,
  isPostEphemeral,
  isSystemNotice,
  postUserDisplayName,
  propsOf,
} from '@/utils/post';

import type {PostConfig} from '../post_config';
import {systemSentence} from '../system/system_sentence';

type Reader = {intl: IntlShape; config: PostConfig; isAutotranslated?: boolean};

const messages = defineMessages({
  deleted: {id: 'post_body.deleted', defaultMessage: '(message deleted)'},
  someone: {id: 'channel_loader.someone', defaultMessage: 'Someone'},
  system: {id: 'post_info.system', defaultMessage: 'System'},
  unrevealed: {id: 'mobile.burn_on_read.placeholder', defaultMessage: 'View message'},
});

export function isWrittenBySystem(post: PostModel): boolean {
  return isSystemNotice(post) && !(isPostEphemeral(post) && post.userId);
}

/** The name in a post's header, for a screen reader. */
export function spokenAuthor(post: PostModel, author: UserModel | undefined, {intl, config}: Reader): string {
  if (isWrittenBySystem(post)) {
    return intl.formatMessage(messages.system);
  }
  return postUserDisplayName(post, author, config.enablePostUsernameOverride) || intl.formatMessage(messages.someone);
}

/** What a post says, for a screen reader; nothing for one that holds only files. */
export function spokenContent(post: PostModel, author: UserModel | undefined, reader: Reader): string {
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
  const translation = reader.isAutotranslated && post.type === '' ? getPostTranslation(post, intl.locale) : undefined;
  const message = getPostTranslatedMessage(post.message, translation);
  return [message, ...attachedTexts(post)].map(spokenText).filter(Boolean).join(' ');
}

export function spokenReplies(intl: IntlShape, count: number): string {
  return intl.formatMessage(
    {id: 'threads.replies', defaultMessage: '{count} {count, plural, one {reply} other {replies}}'},
    {count},
  );
}

function attachedTexts(post: PostModel): string[] {
  const {attachments} = propsOf(post);
  return isMessageAttachmentArray(attachments)
    ? attachments.flatMap(({pretext = '', title = '', text = ''}) => [pretext, title, text])
    : [];
}
