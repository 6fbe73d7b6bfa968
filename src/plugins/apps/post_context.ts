import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeTeamIdOfChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import type {AppContext} from '@/types/app';

/** What an app is told of the post that its entry belongs to. */
export function usePostContext({id, channelId}: PostModel): AppContext {
  const {database} = useServer();
  const teamId = useObserved(() => observeTeamIdOfChannel(database, channelId), [database, channelId]);
  return {channel_id: channelId, team_id: teamId, post_id: id};
}

/** The thread for an app's texts. Seen from the channel, a reply to a post could be out of sight. */
export function answerRootOf({id, rootId}: PostModel, location: ScreenName): string {
  return rootId || (location === Screens.THREAD ? id : '');
}
