import {useState} from 'react';
import {useIntl} from 'react-intl';

import {addCurrentUserToTeam} from '@/actions/remote/team_member';
import {useServerUrl} from '@/database/server_context';
import {openAnswer} from '@/managers/choice';
import {alertTeamAddError} from '@/managers/navigation/membership_alerts';
import {logDebug} from '@/utils/log';

/** `joining` stays set after a success, because the screen then closes. */
export function useJoinTeam(onJoined?: (teamId: string) => void) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [joining, setJoining] = useState(false);

  async function join(teamId: string) {
    setJoining(true);
    const result = await openAnswer(
      () => addCurrentUserToTeam(serverUrl, teamId),
      async () => {
        onJoined?.(teamId);
        return {};
      },
    );
    if ('error' in result) {
      alertTeamAddError(result.error, intl);
      logDebug('error joining a team:', result.error);
      setJoining(false);
    }
  }

  return {joining, join};
}
