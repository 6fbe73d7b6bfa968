import {defineMessages, useIntl} from 'react-intl';

import type {AnyPost} from '@/actions/local/post';
import {burnPostNow} from '@/actions/remote/burn_on_read';
import {markPostAsUnread} from '@/actions/remote/channel_unread';
import {deletePost, pins, togglePinPost} from '@/actions/remote/post_change';
import {markThreadAsUnread} from '@/actions/remote/thread';
import {BaseOption} from '@/components/menu/base_option';
import {type ScreenName, Screens} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {getTeamIdOfChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {queryFilesForPost} from '@/database/queries/file';
import {useServer, useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {openAfter} from '@/managers/choice';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {afterSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {tellingFailure} from '@/managers/snack_bar';
import {catchTyping} from '@/platform/composer_input';
import {isBoRPost} from '@/utils/burn_on_read';
import {filesLocalPathValidation} from '@/utils/file/cache';

const messages = defineMessages({
  burnQuestion: {
    id: 'mobile.burn_on_read.delete_now.sender.body',
    defaultMessage:
      "This message will be permanently deleted for all recipients right away. This action can't be undone. Are you sure you want to delete this message?",
  },
  burnTitle: {id: 'mobile.burn_on_read.delete_now.title', defaultMessage: 'Delete Message Now?'},
  delete: {id: 'post_info.del', defaultMessage: 'Delete'},
  deleteQuestion: {id: 'mobile.post.delete_question', defaultMessage: 'Are you sure you want to delete this post?'},
  deleteTitle: {id: 'mobile.post.delete_title', defaultMessage: 'Delete Post'},
  edit: {id: 'post_info.edit', defaultMessage: 'Edit'},
  markAsUnread: {id: 'mobile.post_info.mark_unread', defaultMessage: 'Mark as Unread'},
  pin: {id: 'mobile.post_info.pin', defaultMessage: 'Pin to Channel'},
  unpin: {id: 'mobile.post_info.unpin', defaultMessage: 'Unpin from Channel'},
});

export function MarkAsUnreadOption({post, sourceScreen}: {post: PostModel; sourceScreen: ScreenName}) {
  const {serverUrl, database} = useServer();
  async function mark() {
    return sourceScreen === Screens.THREAD && (await getIsCRTEnabled(database))
      ? markThreadAsUnread(
          serverUrl,
          await getTeamIdOfChannel(database, post.channelId),
          post.rootId || post.id,
          post.id,
        )
      : markPostAsUnread(serverUrl, post.id);
  }
  return (
    <BaseOption
      message={messages.markAsUnread}
      iconName='mark-as-unread'
      onPress={mark}
      testID='post_options.mark_as_unread.option'
    />
  );
}

export function PinChannelOption({postId, isPostPinned}: {postId: string; isPostPinned: boolean}) {
  const serverUrl = useServerUrl();
  const isPinned = pins.useLatest(serverUrl, postId, isPostPinned);
  const action = isPinned ? 'unpin' : 'pin';
  return (
    <BaseOption
      message={messages[action]}
      iconName='pin-outline'
      onPress={() => togglePinPost(serverUrl, postId)}
      testID={`post_options.${action}_post.option`}
    />
  );
}

export function EditOption({post, canDelete}: {post: PostModel; canDelete: boolean}) {
  const {database} = useServer();
  async function edit() {
    const files = filesLocalPathValidation(await queryFilesForPost(database, post.id).fetch(), post.userId);
    catchTyping(Screens.EDIT_POST);
    navigateToScreen(Screens.EDIT_POST, {postId: post.id, canDelete, files});
    return {};
  }
  return (
    <BaseOption
      message={messages.edit}
      iconName='pencil-outline'
      keepsSheet
      onPress={() => openAfter(dismissBottomSheet, edit)}
      testID='post_options.edit_post.option'
    />
  );
}

export function DeletePostOption({post}: {post: AnyPost}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const {title, question, remove} = isBoRPost(post)
    ? {title: messages.burnTitle, question: messages.burnQuestion, remove: burnPostNow}
    : {title: messages.deleteTitle, question: messages.deleteQuestion, remove: deletePost};
  async function ask() {
    if (await askYesOrNo(intl, {title, question, yes: messages.delete, isDestructive: true})) {
      await afterSheet(() => tellingFailure(remove(serverUrl, post)));
    }
  }
  return (
    <BaseOption
      message={messages.delete}
      iconName='trash-can-outline'
      isDestructive
      keepsSheet
      onPress={ask}
      testID='post_options.delete_post.option'
    />
  );
}
