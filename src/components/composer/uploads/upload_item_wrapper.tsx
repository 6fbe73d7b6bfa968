import {useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {RemoveButton} from '@/components/button/remove_button';
import {UploadItemShared} from '@/components/files/upload_item';
import {useGalleryItem} from '@/components/gallery/group';
import {useServerUrl} from '@/database/server_context';
import {DraftEditPostUploadManager, removeAttachment} from '@/managers/draft_uploads';
import {tellingFailure} from '@/managers/snack_bar';
import type {FileInfo} from '@/types/file';

/** The files of a post that is being edited, which are in no draft. */
export type EditedFiles = {
  /** Gets the file's id, or its `clientId` while it has none. */
  onFileRemove: (id: string) => void;
  updateFileCallback: (file: FileInfo) => void;
};

type Props = {
  channelId: string;
  rootId: string;
  file: FileInfo;
  edited?: EditedFiles;
  galleryIdentifier: string;
  index: number;
  openGallery: (file: FileInfo) => void;
};

export function UploadItemWrapper({channelId, rootId, file, edited, galleryIdentifier, index, openGallery}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const gallery = useGalleryItem(galleryIdentifier, index, () => openGallery(file));
  const progress = useUploadProgress(file);

  const retry = () => DraftEditPostUploadManager.retry(serverUrl, file, channelId, rootId, edited?.updateFileCallback);
  const remove = () =>
    edited
      ? edited.onFileRemove(file.id ?? file.clientId ?? '')
      : tellingFailure(removeAttachment(serverUrl, channelId, rootId, file));
  return (
    <View>
      <UploadItemShared
        file={file}
        loading={!file.id}
        progress={progress}
        onPress={gallery.onGestureEvent}
        onRetry={retry}
        galleryStyles={gallery.styles}
        forwardRef={gallery.ref}
        testID={file.id}
      />
      <RemoveButton
        onPress={remove}
        accessibilityLabel={intl.formatMessage(
          {id: 'upload_item.remove', defaultMessage: 'Remove {name}'},
          {name: file.name},
        )}
        testID={`remove-button-${file.id ?? file.clientId}`}
      />
    </View>
  );
}

/** The progress of an upload. It goes back to 0 for a retry. */
function useUploadProgress({clientId = '', failed}: FileInfo) {
  const [progress, setProgress] = useState(0);
  useEffect(() => {
    const release = DraftEditPostUploadManager.registerProgressHandler(clientId, (fraction) => setProgress(fraction));
    return () => {
      release?.();
      setProgress(0);
    };
  }, [clientId, failed]);
  return progress;
}
