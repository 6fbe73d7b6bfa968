import {useEffect, useRef, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {ensureLocalFile} from '@/actions/remote/local_file';
import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {copyLinkAndClose} from '@/components/bottom_sheet/copy';
import {alertDownloadFailed} from '@/components/files/alerts';
import {publicLink} from '@/components/files/copy_public_link';
import {BaseOption} from '@/components/menu/base_option';
import {Screens} from '@/constants/screens';
import type {ChannelBookmarkModel} from '@/database/models/channel_bookmark';
import {useServerUrl} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {bottomSheet} from '@/managers/navigation/sheet';
import {documents} from '@/platform/documents';
import {isCancelled, type Transfer} from '@/platform/http';
import type {FileInfo} from '@/types/file';
import {isCopyProtected} from '@/utils/copy_protection';
import {logDebug} from '@/utils/log';

import {confirmDeletion, deleteOrAlert} from './deletion';
import {type BookmarkOption, bookmarkOptions, type BookmarkRights} from './rights';

type Props = {bookmark: ChannelBookmarkModel; file?: FileInfo};

const TEST_ID = 'channel_bookmark.options';

const messages = defineMessages({
  copy: {id: 'channel_bookmark.copy_option', defaultMessage: 'Copy Link'},
  delete: {id: 'channel_bookmark.delete_option', defaultMessage: 'Delete'},
  edit: {id: 'channel_bookmark.edit_option', defaultMessage: 'Edit'},
  editTitle: {id: 'screens.channel_bookmark_edit', defaultMessage: 'Edit bookmark'},
  preparing: {id: 'gallery.preparing', defaultMessage: 'Preparing...'},
  share: {id: 'channel_bookmark.share_option', defaultMessage: 'Share'},
});

export function openBookmarkOptions({bookmark, file}: Props, rights: BookmarkRights): void {
  const subject = {isLink: bookmark.type === 'link', hasFile: Boolean(file), isCopyProtected: isCopyProtected()};
  const options = bookmarkOptions(subject, rights);
  if (options.length > 0) {
    bottomSheet(() => <ChannelBookmarkOptions bookmark={bookmark} file={file} options={options} />);
  }
}

function ChannelBookmarkOptions({bookmark, file, options}: Props & {options: BookmarkOption[]}) {
  return (
    <BottomSheetContent title={bookmark.displayName} testID={TEST_ID}>
      {options.includes('edit') && <Edit bookmark={bookmark} file={file} canDelete={options.includes('delete')} />}
      {options.includes('copy') && <CopyLink bookmark={bookmark} />}
      {options.includes('share') && (file ? <ShareFile file={file} /> : <ShareLink bookmark={bookmark} />)}
      {options.includes('delete') && <Delete bookmark={bookmark} />}
    </BottomSheetContent>
  );
}

function Edit({bookmark, file, canDelete}: Props & {canDelete: boolean}) {
  const title = useIntl().formatMessage(messages.editTitle);
  const {channelId, ownerId, type} = bookmark;
  const open = () =>
    navigateToScreen(Screens.CHANNEL_BOOKMARK, {
      bookmark: bookmark.toApi(),
      canDeleteBookmarks: canDelete,
      channelId,
      file,
      ownerId,
      title,
      type,
    });
  return <BaseOption message={messages.edit} iconName='pencil-outline' onPress={open} testID={`${TEST_ID}.edit`} />;
}

function CopyLink({bookmark}: Props) {
  const serverUrl = useServerUrl();
  const close = useClose();
  const copy = () => copyLinkAndClose(bookmark.linkUrl || publicLink(serverUrl, bookmark.fileId ?? ''), close);
  return (
    <BaseOption message={messages.copy} iconName='content-copy' keepsSheet onPress={copy} testID={`${TEST_ID}.copy`} />
  );
}

const SHARE_ROW = {iconName: 'share-variant-outline', testID: `${TEST_ID}.share`} as const;

function ShareLink({bookmark: {displayName, linkUrl}}: Props) {
  const share = () => documents.shareText({title: displayName, message: displayName, url: linkUrl ?? undefined});
  return <BaseOption {...SHARE_ROW} message={messages.share} onPress={share} />;
}

/** The sheet stays while the file is fetched, and closing it cancels that. */
function ShareFile({file}: {file: FileInfo}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const close = useClose();
  const [isPreparing, setIsPreparing] = useState(false);
  const running = useRef<Transfer<string>>(undefined);
  useEffect(() => () => running.current?.cancel(), []);

  async function share() {
    setIsPreparing(true);
    running.current = ensureLocalFile(serverUrl, file);
    try {
      await documents.shareFile(await running.current);
      await close();
    } catch (error) {
      if (!isCancelled(error)) {
        logDebug('error on sharing a bookmark', error);
        alertDownloadFailed(intl, error);
        setIsPreparing(false);
      }
    }
  }
  return (
    <BaseOption {...SHARE_ROW} message={isPreparing ? messages.preparing : messages.share} keepsSheet onPress={share} />
  );
}

function Delete({bookmark: {id, channelId, displayName}}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const close = useClose();
  async function askAndDelete() {
    if ((await confirmDeletion(intl, displayName)) && (await deleteOrAlert(intl, serverUrl, channelId, id))) {
      await close();
    }
  }
  return (
    <BaseOption
      message={messages.delete}
      iconName='trash-can-outline'
      isDestructive
      keepsSheet
      onPress={askAndDelete}
      testID={`${TEST_ID}.delete`}
    />
  );
}
