import {type ActionResult, orThrow, remoteAction} from '@/actions/frame';
import {fetchMyChannel} from '@/actions/remote/channel';
import {AGENT_ANALYSIS_SUMMARY} from '@/constants/agent';
import {getMyChannel} from '@/database/queries/channel';
import type {ChannelAnalysisOptions} from '@/types/agent';
import {logError} from '@/utils/log';

/**
 * Asks the agent to sum up a channel. The result names the channel in which it answers. For a summary of unread
 * messages, the time of the line of new messages is sent, because on the server they are read as soon as the channel
 * opens.
 */
export function requestChannelSummary(
  serverUrl: string,
  channelId: string,
  agentUsername: string,
  options: ChannelAnalysisOptions,
): Promise<ActionResult<{channelId: string}>> {
  return remoteAction(
    'requestChannelSummary',
    serverUrl,
    async ({client, database}) => {
      const know = async (id: string) => {
        if (!(await getMyChannel(database, id))) {
          orThrow(await fetchMyChannel(serverUrl, id));
        }
      };
      await know(channelId);
      const readUpTo = options.unreads_only && (await getMyChannel(database, channelId))?.viewedAt;
      const asked = readUpTo ? {...options, since: new Date(readUpTo + 1).toISOString()} : options;
      const answer = await client.doChannelAnalysis(channelId, AGENT_ANALYSIS_SUMMARY, agentUsername, asked);
      if (!answer.postid || !answer.channelid) {
        return {error: 'Invalid response from server'};
      }
      await know(answer.channelid);
      return {channelId: answer.channelid};
    },
    {log: logError},
  );
}
