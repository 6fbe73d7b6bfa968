import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {createChannelBookmark, editChannelBookmark} from '@/actions/remote/bookmark';
import {Button} from '@/components/button';
import {confirmDeletion, deleteOrAlert} from '@/components/channel_bookmarks/deletion';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Screens} from '@/constants/screens';
import {PAGE_COLUMN} from '@/constants/view';
import {useServerUrl} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {showAlert} from '@/platform/alerts';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import type {RawChannelBookmark} from '@/types/bookmark';
import type {FileInfo} from '@/types/file';
import {getErrorMessage} from '@/utils/errors';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {BookmarkDetail} from './detail';
import {type BookmarkDraft, canSave} from './draft';
import {BookmarkFile} from './file';
import {BookmarkLink, LinkField} from './link';

const messages = defineMessages({
  save: {id: 'channel_bookmark.edit.save_button', defaultMessage: 'Save'},
  delete: {id: 'channel_bookmark.delete.confirm_title', defaultMessage: 'Delete bookmark'},
  addFailed: {id: 'channel_bookmark.add.failed_title', defaultMessage: 'Error adding bookmark'},
  editFailed: {id: 'channel_bookmark.edit.failed_title', defaultMessage: 'Error editing bookmark'},
});

export function ChannelBookmarkScreen({
  channelId,
  ownerId,
  type,
  bookmark,
  ...props
}: PropsOf<typeof Screens.CHANNEL_BOOKMARK>) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [edits, setEdits] = useState<Partial<BookmarkDraft>>();
  const draft = (bookmark ?? edits) && {display_name: '', ...bookmark, ...edits};
  const [file, setFile] = useState(props.file);
  const change = (fields: Partial<BookmarkDraft>) => setEdits((now) => ({...now, ...fields}));
  function takeFile(taken: FileInfo, fields: Partial<BookmarkDraft>) {
    setFile(taken);
    change(fields);
  }

  const close = useClose();
  const [save, isSaving] = useOneAtATime(async () => {
    const result = bookmark
      ? await editChannelBookmark(serverUrl, channelId, {...edits, id: bookmark.id})
      : await createChannelBookmark(serverUrl, channelId, {...edits, channel_id: channelId, owner_id: ownerId, type});
    if ('error' in result) {
      const details = intl.formatMessage(
        {id: 'channel_bookmark.add_edit.failed_desc', defaultMessage: 'Details: {error}'},
        {error: getErrorMessage(result.error, intl)},
      );
      showAlert(intl.formatMessage(bookmark ? messages.editFailed : messages.addFailed), details);
      return;
    }
    await close();
  });
  const [remove, isDeleting] = useOneAtATime(async ({id, display_name}: RawChannelBookmark) => {
    if ((await confirmDeletion(intl, display_name)) && (await deleteOrAlert(intl, serverUrl, channelId, id))) {
      await close();
    }
  });
  const isBusy = isSaving || isDeleting;
  useHeaderButton({
    text: intl.formatMessage(messages.save),
    onPress: save,
    disabled: isBusy || !canSave(draft, bookmark),
    isBusy: isSaving,
    testID: 'channel_bookmark.save.button',
  });

  return (
    <KeyboardAwareScrollView
      contentContainerStyle={styles.column}
      keyboardShouldPersistTaps='handled'
      testID='channel_bookmark.screen'
    >
      {type === 'link' && !bookmark && <BookmarkLink disabled={isBusy} onResolve={setEdits} />}
      {type === 'link' && bookmark && (
        <LinkField
          value={draft?.link_url}
          onChangeText={(text) => change({link_url: text.trim()})}
          editable={!isBusy}
        />
      )}
      {type === 'file' && (
        <BookmarkFile
          channelId={channelId}
          file={file}
          disabled={isBusy}
          onPicked={(picked) => takeFile(picked, {display_name: picked.name, file_id: undefined})}
          onUploaded={(uploaded) => takeFile(uploaded, {file_id: uploaded.id})}
          close={close}
        />
      )}
      {draft && <BookmarkDetail draft={draft} file={file} disabled={isBusy} onChange={change} />}
      {bookmark && props.canDeleteBookmarks && (
        <Button
          text={intl.formatMessage(messages.delete)}
          iconName='trash-can-outline'
          size='m'
          emphasis='tertiary'
          isDestructive
          disabled={isBusy}
          onPress={() => remove(bookmark)}
          testID='channel_bookmark.delete.button'
        />
      )}
    </KeyboardAwareScrollView>
  );
}

const styles = StyleSheet.create({
  column: {...PAGE_COLUMN, gap: 24, paddingVertical: 32},
});
