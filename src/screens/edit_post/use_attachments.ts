import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {useAddFiles} from '@/components/composer/use_add_files';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import type {FileInfo} from '@/types/file';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {unique} from '@/utils/lists';

export type Attachments = ReturnType<typeof useAttachments>;

const messages = defineMessages({
  cancel: {id: 'edit_post.delete_file.cancel', defaultMessage: 'Cancel'},
  confirm: {id: 'edit_post.delete_file.confirm', defaultMessage: 'Delete'},
  title: {id: 'edit_post.delete_file.title', defaultMessage: 'Delete attachment'},
});

/** The files of a post that is being edited. New ones are uploaded at once, but only saving changes the post. */
export function useAttachments({channelId, rootId}: PostModel, original: readonly FileInfo[]) {
  const intl = useIntl();
  const [files, setFiles] = useState(original);
  const originalIds = idsOf(original);
  const ids = idsOf(files);

  const updateFileCallback = useLatestCallback((changed: FileInfo) =>
    setFiles((all) => all.map((file) => (file.clientId && file.clientId === changed.clientId ? changed : file))),
  );
  const adding = useAddFiles({serverUrl: useServerUrl(), channelId, rootId}, files, {
    add: (added) => setFiles((all) => [...all, ...added]),
    updateFileCallback,
  });

  const onFileRemove = useLatestCallback(async (key: string) => {
    const isMeant = ({id, clientId}: FileInfo) => (id || clientId) === key;
    const drop = () => setFiles((all) => all.filter((file) => !isMeant(file)));
    if (originalIds.includes(key)) {
      const question = intl.formatMessage(
        {id: 'edit_post.delete_file.confirmation', defaultMessage: 'Are you sure you want to remove {filename}?'},
        {filename: files.find(isMeant)?.name ?? ''},
      );
      if (
        await askYesOrNo(intl, {
          title: messages.title,
          question,
          no: messages.cancel,
          yes: messages.confirm,
          isDestructive: true,
        })
      ) {
        drop();
      }
    } else {
      DraftEditPostUploadManager.cancel(key);
      drop();
    }
  });

  return {
    ...adding,
    files,
    updateFileCallback,
    onFileRemove,
    isUploading: files.some(({id, failed}) => !id && !failed),
    isChanged: ids.join() !== originalIds.join(),
    /** Applies the changes made here to the files that the post has by now: another device may have changed some. */
    idsToSave: (idsOnPost: string[]) => {
      const added = ids.filter((id) => !originalIds.includes(id));
      const removed = originalIds.filter((id) => !ids.includes(id));
      return unique([...idsOnPost, ...added]).filter((id) => !removed.includes(id));
    },
  };
}

function idsOf(files: readonly FileInfo[]) {
  return files.flatMap(({id}) => id || []);
}
