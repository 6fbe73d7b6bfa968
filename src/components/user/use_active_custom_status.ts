import {useNow} from '@/components/dates/use_now';
import type {UserCustomStatus, UserProps} from '@/types/user';
import {getUserCustomStatus, isCustomStatusActive} from '@/utils/user';

/** The custom status, until it ends. */
export function useActiveCustomStatus(user?: {props?: UserProps | null}): UserCustomStatus | undefined {
  const status = getUserCustomStatus(user);
  const isActive = useNow((now) => isCustomStatusActive(status, now));
  return isActive ? status : undefined;
}
