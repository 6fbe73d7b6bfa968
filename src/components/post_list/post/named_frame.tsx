import {type ComponentProps, createContext} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {of} from 'rxjs';

import {getFormattedTime} from '@/components/dates/formatted_time';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {observeFilesForPost} from '@/database/queries/file';
import {observeThreadById} from '@/database/queries/thread';
import {useServer} from '@/database/server_context';
import type {FileInfo} from '@/types/file';
import {fileModelsToFileInfo} from '@/utils/file/cache';
import {isEdited, isPostFailed} from '@/utils/post';

import {usePostConfig, useToday} from '../post_config';
import {Footer, hasFooter} from './footer';
import {PostFrame} from './frame';
import {namesOf, spokenAuthor, spokenContent, spokenDay, spokenReplies} from './spoken_post';

type Props = Omit<ComponentProps<typeof PostFrame>, 'label'> & {
  post: PostModel;
  author?: UserModel;
  location: ScreenName;
  isFirstNew?: boolean;
  isAutotranslated?: boolean;
  /** Whether replies and unread marks of the post's thread are shown under it. */
  showsThread: boolean;
};

const messages = defineMessages({
  edited: {id: 'post_message_view.edited', defaultMessage: 'Edited'},
  failed: {id: 'mobile.post.failed_label', defaultMessage: 'Message not sent'},
  newMessages: {id: 'posts_view.newMsg', defaultMessage: 'New Messages'},
  pinned: {id: 'mobile.post_pre_header.pinned', defaultMessage: 'Pinned'},
});

/** The post's files, if it has any: observed once for the label and for what the row shows. */
export const PostFiles = createContext<FileInfo[] | undefined>(undefined);

/** A `PostFrame` with a label for screen readers. The label names author and time even if the row itself does not. */
export function NamedFrame({
  post,
  author,
  location,
  isFirstNew,
  isAutotranslated,
  showsThread,
  children,
  ...frame
}: Props) {
  const intl = useIntl();
  const {database} = useServer();
  const config = usePostConfig();
  const today = useToday();
  // Observed here, so that a new reply does not draw the whole post again.
  const thread = useObserved(
    () => (showsThread ? observeThreadById(database, post.id) : of(undefined)),
    [database, post.id, showsThread],
    (stored) => (stored && hasFooter(stored) ? stored : undefined),
  );
  const files = useObserved(
    () => observeFilesForPost(database, post.id),
    [database, post],
    (stored) => (stored.length > 0 ? fileModelsToFileInfo(stored, post.userId) : undefined),
  );

  const reader = {intl, config, location, isAutotranslated};
  const label = [
    isFirstNew && intl.formatMessage(messages.newMessages),
    spokenAuthor(post, author, reader),
    spokenDay(intl, post.createAt, today),
    getFormattedTime(config.isMilitaryTime, config.viewer.timezone, post.createAt, intl.locale),
    spokenContent(post, {author, files: files && namesOf(files)}, reader),
    post.deleteAt === 0 && isEdited(post) && intl.formatMessage(messages.edited),
    isPostFailed(post) && intl.formatMessage(messages.failed),
    post.isPinned && intl.formatMessage(messages.pinned),
    thread?.replyCount && spokenReplies(intl, thread.replyCount),
  ];
  return (
    <PostFrame {...frame} label={label.filter(Boolean).join(', ')}>
      <PostFiles value={files}>{children}</PostFiles>
      {thread && <Footer thread={thread} channelId={post.channelId} location={location} />}
    </PostFrame>
  );
}
