import {useNow} from '@/components/dates/use_now';
import type {UserCustomStatus, UserProps} from '@/types/user';
import {getActiveCustomStatus, getUserCustomStatus} from '@/utils/user';

/** The custom status, until it ends. */
export function useActiveCustomStatus(user?: {props?: UserProps | null}): UserCustomStatus | undefined {
  const isActive = useNow((now) => Boolean(getActiveCustomStatus(user, now)));
  return isActive ? getUserCustomStatus(user) : undefined;
}
