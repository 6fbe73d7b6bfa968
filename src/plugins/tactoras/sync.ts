import type {ActionResult} from '@/actions/frame';
import type {RawTactoraRun} from '@/types/tactora';

/** Brings in what has changed in the channel's runs. From then on they follow the server's events. */
// Not built yet.
export async function fetchTactoraRunsForChannel(
  _serverUrl: string,
  _channelId: string,
): Promise<ActionResult<{runs: RawTactoraRun[]}>> {
  return {runs: []};
}
