import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {useServer} from '@/database/server_context';
import {useBackNavigation} from '@/managers/navigation/back';
import {showAlert} from '@/platform/alerts';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {acceptPrompt, declinePrompt, type JoinPrompt, loadPermalink, type Outcome} from './load';

const FAILURES = {
  team: defineMessages({
    title: {id: 'permalink.error.join_team.title', defaultMessage: 'Error joining the team'},
    text: {id: 'permalink.error.join_team.message', defaultMessage: 'There was an error trying to join the team'},
  }),
  channel: defineMessages({
    title: {id: 'permalink.error.join_channel.title', defaultMessage: 'Error joining the channel'},
    text: {id: 'permalink.error.join_channel.message', defaultMessage: 'There was an error trying to join the channel'},
  }),
};

/** The outcome is missing while the server is asked. Leaving the screen, in whatever way, declines a prompt. */
export function usePermalink(postId: string, teamName?: string) {
  const {formatMessage} = useIntl();
  const server = useServer();
  const [outcome, setOutcome] = useState<Outcome>();
  const run = useNewestRun();

  async function decline(declined?: Outcome) {
    if (declined && 'prompt' in declined) {
      await declinePrompt(server.serverUrl, declined.prompt);
    }
  }

  async function load(teamOfLink?: string) {
    const isWanted = run.begin();
    const loaded = await loadPermalink(server, postId, teamOfLink);
    return isWanted() ? setOutcome(loaded) : decline(loaded);
  }

  const [join] = useOneAtATime(async (prompt: JoinPrompt) => {
    setOutcome(undefined);
    const failed = await acceptPrompt(server.serverUrl, prompt);
    if (failed) {
      showAlert(formatMessage(FAILURES[failed].title), formatMessage(FAILURES[failed].text));
      setOutcome({prompt});
    } else {
      await load();
    }
  });

  function start() {
    setOutcome(undefined);
    startDetached(load(teamName), 'Loading a permalink');
  }

  useDidMount(start);
  useBackNavigation(() => startDetached(decline(outcome), 'Leaving the team of a permalink'));
  return {outcome, join, retry: start};
}
