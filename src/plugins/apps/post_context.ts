import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeChannel} from '@/database/queries/channel';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import type {AppContext} from '@/types/app';

/** What an app is told of the post that its entry belongs to. */
export function usePostContext({id, channelId}: PostModel): AppContext {
  const {database} = useServer();
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const currentTeamId = useObserved(() => observeCurrentTeamId(database), [database]);
  return {channel_id: channelId, team_id: channel?.teamId || currentTeamId, post_id: id};
}

/** The thread for an app's texts. Seen from the channel, a reply to a post could be out of sight. */
export function answerRootOf({id, rootId}: PostModel, location: ScreenName): string {
  return rootId || (location === Screens.THREAD ? id : '');
}
