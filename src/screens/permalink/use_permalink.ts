import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {useNextTry} from '@/components/post_list/use_next_try';
import type {PostModel} from '@/database/models/post';
import {useServer} from '@/database/server_context';
import {useBackNavigation} from '@/managers/navigation/back';
import {showAlert} from '@/platform/alerts';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useNewestRun} from '@/utils/hooks/use_newest_run';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {withTimeLimit} from '@/utils/promises';

import {acceptPrompt, declinePrompt, type JoinPrompt, loadPermalink, loadStored, type Outcome} from './load';

const PATIENCE_MS = 500;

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

/**
 * The outcome is missing while the server is asked. Once it is slow or out of reach, `stored` is what the device has.
 * Leaving the screen, in whatever way, declines a prompt.
 */
export function usePermalink(postId: string, teamName?: string) {
  const {formatMessage} = useIntl();
  const server = useServer();
  const [outcome, setOutcome] = useState<Outcome>();
  const [stored, setStored] = useState<PostModel[]>();
  const [isAsking, setIsAsking] = useState(false);
  const run = useNewestRun();
  const hasFailed = outcome !== undefined && 'unanswered' in outcome;

  async function decline(declined?: Outcome) {
    if (declined && 'prompt' in declined) {
      await declinePrompt(server.serverUrl, declined.prompt);
    }
  }

  async function load(teamOfLink?: string) {
    const isWanted = run.begin();
    setIsAsking(true);
    const loading = loadPermalink(server, postId, teamOfLink);
    const early = await withTimeLimit(loading, PATIENCE_MS).catch(() => undefined);
    if (isWanted() && (!early || 'unanswered' in early)) {
      setStored(await loadStored(server, postId));
    }
    const loaded = early ?? (await loading);
    if (!isWanted()) {
      return decline(loaded);
    }
    setIsAsking(false);
    setOutcome(loaded);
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
  useNextTry({hasFailed, isTrying: isAsking}, () => startDetached(load(teamName), 'Loading a permalink again'));
  useBackNavigation(() => startDetached(decline(outcome), 'Leaving the team of a permalink'));
  return {outcome, stored: !outcome || hasFailed ? stored : undefined, join, retry: start};
}
