import {combineLatest, of, switchMap} from 'rxjs';

import {Permissions} from '@/constants/permissions';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePermissionForTeam} from '@/database/queries/role';
import {observeCurrentTeam} from '@/database/queries/team';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';

export type InviteSettings = NonNullable<ReturnType<typeof useInviteSettings>>;

export function useInviteSettings() {
  const {database} = useServer();
  return useObservedAll(() => {
    const team = observeCurrentTeam(database);
    const user = observeCurrentUser(database);
    return {
      team,
      user,
      emailInvitationsEnabled: observeConfigBooleanValue(database, 'EnableEmailInvitations'),
      allowGuestMagicLink: observeConfigBooleanValue(database, 'EnableGuestMagicLink'),
      canInviteGuests: combineLatest([team, user, observeConfigBooleanValue(database, 'EnableGuestAccounts')]).pipe(
        switchMap(([current, me, hasGuests]) =>
          hasGuests && !current?.isGroupConstrained
            ? observePermissionForTeam(database, current, me, Permissions.INVITE_GUEST, false)
            : of(false),
        ),
      ),
    };
  }, [database]);
}
