import {AppBindingLocations} from '@/constants/apps';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeChannel} from '@/database/queries/channel';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer, useServerUrl} from '@/database/server_context';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import type {AppBinding} from '@/types/app';

import {BindingRow} from './binding_row';
import {observeBindings} from './manager';

/** What apps offer for each message. */
export function usePostMenuBindings(): AppBinding[] {
  const serverUrl = useServerUrl();
  const observe = () => observeBindings(serverUrl, AppBindingLocations.POST_MENU_ITEM);
  return useObserved(observe, [serverUrl]) ?? [];
}

export function AppBindingsPostOptions({post, bindings}: {post: PostModel; bindings: AppBinding[]}) {
  const {database} = useServer();
  const {id, channelId, rootId} = post;
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const currentTeamId = useObserved(() => observeCurrentTeamId(database), [database]);
  const context = {
    channel_id: channelId,
    team_id: channel?.teamId || currentTeamId,
    post_id: id,
    root_id: rootId || id,
  };
  return bindings.map((binding) => (
    <BindingRow
      key={`${binding.app_id}${binding.location}`}
      binding={binding}
      context={context}
      close={dismissBottomSheet}
      testID={`post_options.app_binding.option.${binding.location}`}
    />
  ));
}
