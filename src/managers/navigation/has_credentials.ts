import {useEffect, useState} from 'react';

import {getAllServerCredentials} from '@/database/credentials';
import {logError} from '@/utils/log';

/** Whether any server was signed in when the layout was first drawn. Undefined until that is known. */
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
