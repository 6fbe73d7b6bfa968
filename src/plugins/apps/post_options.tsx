/*
 * Adds the entries of apps to the menu of a post. The hook follows the bindings for that menu on
 * the current server, and the component draws a row for each binding it is handed, with the post
 * as context.
 */
import {AppBindingLocations} from '@/constants/app';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import type {AppBinding} from '@/types/app';

import {BindingRow} from './binding_row';
import {observeBindings} from './bindings';
import {answerRootOf, usePostContext} from './post_context';

/** What apps offer for each message. */
export function usePostMenuBindings(): AppBinding[] {
  const serverUrl = useServerUrl();
  const observe = () => observeBindings(serverUrl, AppBindingLocations.POST_MENU_ITEM);
  // While there is no value yet, callers get an empty list and can draw at once.
  return useObserved(observe, [serverUrl]) ?? [];
}

type Props = {post: PostModel; bindings: AppBinding[]; sourceScreen: ScreenName};

export function AppBindingsPostOptions({post, bindings, sourceScreen}: Props) {
  // `root_id` tells the app the thread, which for a top-level post is the post's own id. `rootId`
  // below only places the answer, and is empty for such a post outside the thread screen.
  const context = {...usePostContext(post), root_id: post.rootId || post.id};
  return bindings.map((binding) => (
    <BindingRow
      key={`${binding.app_id}${binding.location}`}
      binding={binding}
      context={context}
      rootId={answerRootOf(post, sourceScreen)}
      close={dismissBottomSheet}
      testID={`post_options.app_binding.option.${binding.location}`}
    />
  ));
}
