import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeTeamIdOfChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import type {AppContext} from '@/types/app';

/** What an app is told about the post whose entry was pressed. */
export function usePostContext({id, channelId}: PostModel): AppContext {
  const {database} = useServer();
  const teamId = useObserved(() => observeTeamIdOfChannel(database, channelId), [database, channelId]);
  return {channel_id: channelId, team_id: teamId, post_id: id};
}

/** The thread in which an app answers. In a channel, a reply to a top-level post could be out of sight. */
export function answerRootOf({id, rootId}: PostModel, location: ScreenName): string {
  return rootId || (location === Screens.THREAD ? id : '');
}
