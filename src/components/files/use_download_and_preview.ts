import {useRef, useState} from 'react';
import {useIntl} from 'react-intl';

import {ensureLocalFile} from '@/actions/remote/local_file';
import {useServerUrl} from '@/database/server_context';
import {isCancelled, type Transfer} from '@/platform/http';
import type {FileInfo} from '@/types/file';
import {startDetached} from '@/utils/detached';
import {useIsMounted} from '@/utils/hooks/use_is_mounted';
import {logDebug} from '@/utils/log';

import {alertDownloadFailed} from './alerts';
import {checkMayOpen, type FileRules, openLocalFile} from './open_file';

/** One press downloads a file and opens it; a second press before it has arrived cancels. */
export function useDownloadFileAndPreview(rules: FileRules) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [progress, setProgress] = useState<number>();
  const running = useRef<Transfer<string>>(undefined);

  // A download goes on when its view has gone, but must not open over whatever the user does by then.
  const isShown = useIsMounted();

  async function download(file: FileInfo) {
    setProgress(0);
    running.current = ensureLocalFile(serverUrl, file).progress((fraction) => setProgress(fraction));
    try {
      return await running.current;
    } catch (error) {
      if (!isCancelled(error)) {
        logDebug('error on downloadAndPreviewFile', error);
        alertDownloadFailed(intl, error);
      }
      return undefined;
    } finally {
      running.current = undefined;
      setProgress(undefined);
    }
  }

  async function downloadAndPreviewFile(file: FileInfo) {
    const path = await download(file);
    if (path && isShown.current) {
      await openLocalFile(intl, file, path, rules.enableSecureFilePreview);
    }
  }

  function toggleDownloadAndPreview(file: FileInfo) {
    if (running.current) {
      running.current.cancel();
    } else if (checkMayOpen(intl, file, rules)) {
      startDetached(downloadAndPreviewFile(file), 'Opening a file');
    }
  }

  return {downloading: progress !== undefined, progress: progress ?? 0, toggleDownloadAndPreview};
}
