import type {IntlShape} from 'react-intl';

import {removeCurrentUserFromTeam} from '@/actions/remote/team_switch';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {tellingFailure} from '@/managers/snack_bar';
import {EphemeralStore} from '@/utils/ephemeral_store';

export function useCanJoinOtherTeams(): boolean {
  const serverUrl = useServerUrl();
  return useObserved(() => EphemeralStore.observeCanJoinOtherTeams(serverUrl), [serverUrl]) ?? false;
}

export function openJoinTeamModal(): void {
  navigateToScreen(Screens.JOIN_TEAM);
}

export async function confirmLeaveTeam(intl: IntlShape, serverUrl: string, teamId: string, teamName: string) {
  const question = intl.formatMessage(
    {id: 'mobile.team_menu.leave_team_confirm_title', defaultMessage: 'Leave {teamName}?'},
    {teamName},
  );
  const explanation = intl.formatMessage({
    id: 'mobile.team_menu.leave_team_confirm_body',
    defaultMessage: "You'll need to be invited or join again to come back.",
  });
  const isSure = await askYesOrNo(intl, {
    title: {id: 'mobile.team_menu.leave_team', defaultMessage: 'Leave team'},
    question: `${question}\n\n${explanation}`,
    yes: {id: 'mobile.team_menu.leave_team_confirm_button', defaultMessage: 'Leave'},
    isDestructive: true,
  });
  if (isSure) {
    await tellingFailure(removeCurrentUserFromTeam(serverUrl, teamId));
  }
}
