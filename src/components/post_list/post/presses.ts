import {firstValueFrom} from 'rxjs';

import {removePost} from '@/actions/local/post';
import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import {Events} from '@/constants/events';
import {Permissions} from '@/constants/permissions';
import {type ScreenName, Screens} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {observePermissionForPost} from '@/database/queries/role';
import {getCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {openAfter} from '@/managers/choice';
import {navigateBack, navigateToScreen} from '@/managers/navigation/navigate';
import {openUserProfile} from '@/managers/navigation/openers';
import {showPermalink} from '@/managers/navigation/permalink';
import {events} from '@/platform/events';
import {dropSecondPress} from '@/platform/focus';
import {keyboard} from '@/platform/keyboard';
import type {RawPost} from '@/types/post';
import {isBoRPost} from '@/utils/burn_on_read';
import {
  hasWebhookIcon,
  isPostEphemeral,
  isPostPendingOrFailed,
  isSystemMessage,
  isSystemNotice,
  webhookPropsOf,
} from '@/utils/post';
import {ensureString} from '@/utils/type_tests';

/** A combined post is not stored in the database, so it is handed over as a whole instead of by its id. */
type OptionsTarget = {sourceScreen: ScreenName} & ({postId: string; showAddReaction: boolean} | {post: RawPost});

/** These screens show posts apart from their conversation. */
const COLLECTIONS: ScreenName[] = [Screens.MENTIONS, Screens.PINNED_MESSAGES, Screens.SAVED_MESSAGES, Screens.SEARCH];

export async function pressPost(serverUrl: string, post: PostModel, location: ScreenName): Promise<void> {
  if (isBoRPost(post)) {
    return;
  }
  await keyboard.dismiss();
  const canHaveReplies = !isSystemNotice(post) && !isPostPendingOrFailed(post);

  if (COLLECTIONS.includes(location)) {
    await showPermalink(serverUrl, '', post.id);
  } else if (isPostEphemeral(post)) {
    // The next message moves to the place of this one, where a second press would hit it.
    dropSecondPress();
    await removePost(serverUrl, post);
  } else if (canHaveReplies && (location === Screens.CHANNEL || location === Screens.PERMALINK)) {
    await openThread(serverUrl, post, location);
  }
}

export async function longPressPost(
  database: Database,
  post: PostModel,
  location: ScreenName,
  showAddReaction: boolean,
): Promise<void> {
  dropSecondPress();
  const isOnServer = !isPostPendingOrFailed(post) && !isPostEphemeral(post);
  if (isOnServer && (!isSystemMessage(post) || (await mayDelete(database, post)))) {
    await openPostOptions({sourceScreen: location, postId: post.id, showAddReaction});
  }
}

export async function openThread(serverUrl: string, post: PostModel, location: ScreenName): Promise<void> {
  await blurAndDismissKeyboard();
  const open = () => fetchAndSwitchToThread(serverUrl, post.rootId || post.id);
  await (location === Screens.PERMALINK ? openAfter(navigateBack, open) : open());
}

export async function openPostOptions(target: OptionsTarget): Promise<void> {
  await blurAndDismissKeyboard();
  navigateToScreen(Screens.POST_OPTIONS, target);
}

export function openAuthorProfile(post: PostModel, location: ScreenName): void {
  const {override_icon_url: icon, override_username: name} = webhookPropsOf(post);
  const {userId, channelId} = post;
  openUserProfile({
    location,
    userId,
    channelId,
    userIconOverride: hasWebhookIcon(post) ? ensureString(icon) : undefined,
    usernameOverride: ensureString(name),
  });
}

export async function mayDelete(database: Database, post: Pick<PostModel, 'channelId' | 'userId'>): Promise<boolean> {
  const user = await getCurrentUser(database);
  const permission = post.userId === user?.id ? Permissions.DELETE_POST : Permissions.DELETE_OTHERS_POSTS;
  return firstValueFrom(observePermissionForPost(database, post, user, permission, false));
}

/** Uses an event, because a row that read the composer's state would be drawn again at each change of it. */
function blurAndDismissKeyboard() {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  return keyboard.dismiss();
}
