import type {IntlShape} from 'react-intl';

import {removeCurrentUserFromTeam} from '@/actions/remote/team_switch';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {tellingFailure} from '@/managers/snack_bar';
import {showAlert} from '@/platform/alerts';
import {EphemeralStore} from '@/utils/ephemeral_store';

export function useCanJoinOtherTeams(): boolean {
  const serverUrl = useServerUrl();
  return useObserved(() => EphemeralStore.observeCanJoinOtherTeams(serverUrl), [serverUrl]) ?? false;
}

export function openJoinTeamModal(): void {
  navigateToScreen(Screens.JOIN_TEAM);
}

export function confirmLeaveTeam(intl: IntlShape, serverUrl: string, teamId: string, teamName: string): void {
  showAlert(
    intl.formatMessage(
      {id: 'mobile.team_menu.leave_team_confirm_title', defaultMessage: 'Leave {teamName}?'},
      {teamName},
    ),
    intl.formatMessage({
      id: 'mobile.team_menu.leave_team_confirm_body',
      defaultMessage: "You'll need to be invited or join again to come back.",
    }),
    [
      {text: intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'}), style: 'cancel'},
      {
        text: intl.formatMessage({id: 'mobile.team_menu.leave_team_confirm_button', defaultMessage: 'Leave'}),
        style: 'destructive',
        onPress: () => tellingFailure(removeCurrentUserFromTeam(serverUrl, teamId)),
      },
    ],
  );
}
