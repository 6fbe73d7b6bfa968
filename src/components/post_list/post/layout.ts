import {PostPriorityType} from '@/constants/post';
import {type ScreenName, Screens} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {isBoRPost} from '@/utils/burn_on_read';
import {areConsecutivePosts, hasAiGeneratedMetadata, metadataOf} from '@/utils/post';

type Neighbour = Pick<PostModel, 'id' | 'rootId' | 'createAt' | 'type' | 'userId' | 'props' | 'metadata'>;

type Surroundings = {
  previousPost?: Neighbour;
  location: ScreenName;
  locale: string;
  isFromBot: boolean;
  hasReplies: boolean;
  isPostPriorityEnabled: boolean;
};

const LABELLED = [PostPriorityType.IMPORTANT, PostPriorityType.URGENT];

/** The priority that a post's header shows. */
export function priorityOf(
  post: Pick<PostModel, 'rootId' | 'metadata'>,
  {location, isPostPriorityEnabled}: Pick<Surroundings, 'location' | 'isPostPriorityEnabled'>,
) {
  const isShown = isPostPriorityEnabled && !(post.rootId !== '' && location === Screens.THREAD);
  return LABELLED.find((known) => isShown && known === metadataOf(post).priority?.priority);
}

/** Decides how a post is drawn, given the post before it. */
export function layoutOf(post: Neighbour, {previousPost, locale, isFromBot, hasReplies, ...shown}: Surroundings) {
  const isReply = post.rootId !== '';
  const continuesThread = isReply
    ? [previousPost?.id, previousPost?.rootId].includes(post.rootId)
    : !previousPost?.rootId;
  const priority = priorityOf(post, shown);
  // Right below a burn-on-read post and its countdown, this post would seem to burn too.
  const isNearBurning = [post, previousPost].some((each) => each && isBoRPost(each));
  const isConsecutive =
    !isFromBot && !isNearBurning && !hasAiGeneratedMetadata(post) && areConsecutivePosts(post, previousPost, locale);

  return {
    priority,
    isFirstReply: isReply && !continuesThread,
    /** Whether the post is drawn without avatar and header. A root with replies keeps its header, which counts them. */
    isGrouped: isConsecutive && continuesThread && hasReplies === isReply && !priority,
  };
}
