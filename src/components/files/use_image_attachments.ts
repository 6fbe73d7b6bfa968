import {useReducer} from 'react';

import {Events} from '@/constants/events';
import {useServerUrl} from '@/database/server_context';
import type {FileInfo} from '@/types/file';
import {isImage, isVideo} from '@/utils/file/kinds';
import {useAppEvent} from '@/utils/hooks/use_app_event';

import {isRejected} from './display_uri';

/** Separates the pictures and videos that can be shown from the other files, and again whenever one is rejected. */
export function useImageAttachments<T extends FileInfo>(files: readonly T[]): {images: T[]; nonImages: T[]} {
  const serverUrl = useServerUrl();
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useAppEvent(Events.FILE_REJECTED, (rejected) => {
    if (rejected.serverUrl === serverUrl && files.some(({id}) => id === rejected.fileId)) {
      redraw();
    }
  });
  const isPicture = (file: FileInfo) => (isImage(file) || isVideo(file)) && !isRejected(serverUrl, file);
  return {
    images: files.filter((file) => isPicture(file) && (file.id || file.localPath)),
    nonImages: files.filter((file) => !isPicture(file)),
  };
}
