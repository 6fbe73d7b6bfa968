import {useEffect, useRef, useState} from 'react';

import {uploadFile} from '@/actions/remote/file';
import {HTTP_CREATED} from '@/constants/network';
import {useServerUrl} from '@/database/server_context';
import type {FileInfo} from '@/types/file';
import {discardPickedFile} from '@/utils/file/picked';
import {uploadedFileOf} from '@/utils/file/upload';

/** Uploads one picked file at a time. A newer one, or leaving the screen, cancels it. */
export function useBookmarkUpload(channelId: string, onUploaded: (file: FileInfo) => void) {
  const serverUrl = useServerUrl();
  const [picked, setPicked] = useState<FileInfo>();
  const [progress, setProgress] = useState<number>();
  const [hasFailed, setHasFailed] = useState(false);
  const cancel = useRef<() => void>(undefined);
  useEffect(() => () => cancel.current?.(), []);
  useEffect(() => () => picked && discardPickedFile(serverUrl, picked), [serverUrl, picked]);

  function start(file: FileInfo) {
    cancel.current?.();
    setPicked(file);
    setProgress(0);
    setHasFailed(false);

    let isWanted = true;
    function end(uploaded?: FileInfo) {
      if (isWanted) {
        setProgress(undefined);
        setHasFailed(!uploaded);
        if (uploaded) {
          onUploaded(uploaded);
        }
      }
    }
    const upload = uploadFile(serverUrl, file, channelId, {
      onProgress: setProgress,
      onComplete: ({code, data}) => end(code === HTTP_CREATED ? uploadedFileOf(data) : undefined),
      onError: () => end(),
      isBookmark: true,
    });
    if ('error' in upload) {
      end();
      return;
    }
    cancel.current = () => {
      isWanted = false;
      upload.cancel();
    };
  }
  return {start, progress, hasFailed};
}
