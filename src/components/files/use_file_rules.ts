import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCanDownloadFiles, observeEnableSecureFilePreview} from '@/database/queries/features';
import {useServer} from '@/database/server_context';

import type {MenuRules} from './offers';

/** What the current server allows to be done with its files, once that is known. */
export function useFileRules(): MenuRules | undefined {
  const {database} = useServer();
  return useObservedAll(
    () => ({
      canDownloadFiles: observeCanDownloadFiles(database),
      enableSecureFilePreview: observeEnableSecureFilePreview(database),
      publicLinkEnabled: observeConfigBooleanValue(database, 'EnablePublicLink'),
    }),
    [database],
  );
}
