import {useEffect, useState} from 'react';

import {getAllServerCredentials} from '@/database/credentials';
import {logError} from '@/utils/log';

/** Whether somebody was signed in anywhere when the layout was first drawn; nothing while that is being read. */
export function useHasCredentials(): boolean | undefined {
  const [hasCredentials, setHasCredentials] = useState<boolean>();
  useEffect(() => {
    getAllServerCredentials().then(
      (credentials) => setHasCredentials(credentials.length > 0),
      (error: unknown) => {
        logError('[useHasCredentials]', error);
        setHasCredentials(false);
      },
    );
  }, []);
  return hasCredentials;
}
