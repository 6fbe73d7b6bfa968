import {useEffect, useReducer} from 'react';

import {startTimer} from '@/platform/time';
import type {UserCustomStatus, UserProps} from '@/types/user';

import {getActiveCustomStatus} from '../user';

/** The custom status. The view is drawn again when it expires. */
export function useActiveCustomStatus(user?: {props?: UserProps | null}): UserCustomStatus | undefined {
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  const status = getActiveCustomStatus(user);
  const end = status?.duration && status.expires_at;
  useEffect(() => {
    const timer = end ? startTimer(Date.parse(end) - Date.now(), drawAgain) : undefined;
    return () => timer?.cancel();
  }, [end]);
  return status;
}
