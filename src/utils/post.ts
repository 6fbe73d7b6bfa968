import {Post, PostTypes} from '@/constants/post';
import type {PostModel} from '@/database/models/post';
import type {PostImage, PostMetadata, PostProps, PostTranslation} from '@/types/post';

import type {AnyUser} from './fields';
import {languageOf} from './locale';
import {attachedText} from './message_attachment';
import {readableName} from './text';
import {ensureString, isRecord, isRecordOf} from './type_tests';
import {displayUsername} from './user';

// Stored posts and those of a server both fit.
type WithProps = {props?: PostProps | null};
type WithMetadata = {metadata?: PostMetadata | null};
type WithType = {type: string};

type Sending = Pick<PostModel, 'id' | 'pendingPostId' | 'updateAt'> & WithProps;
type Groupable = Pick<PostModel, 'createAt' | 'type' | 'userId'> & WithProps & WithMetadata;

/** Deleted posts have null here, and a server may send anything. */
export function propsOf(post: WithProps | undefined): PostProps {
  return isRecord(post?.props) ? post.props : {};
}

export function metadataOf(post: WithMetadata | undefined): PostMetadata {
  return isRecord(post?.metadata) ? post.metadata : {};
}

/** What the server has measured of the post's pictures. Undefined if any of it is invalid. */
export function imagesOf(post: WithMetadata): PostMetadata['images'] {
  const {images} = metadataOf(post);
  return isRecordOf(images, isPostImage) ? images : undefined;
}

function isPostImage(image: unknown): image is PostImage {
  return isRecord(image) && [image.width, image.height, image.frame_count ?? 0].every(Number.isFinite);
}

export function isFromWebhook(post: WithProps): boolean {
  return propsOf(post).from_webhook === 'true';
}

export function isFromBot(post: WithProps): boolean {
  return propsOf(post).from_bot === 'true';
}

export function isFromPlugin(post: WithProps): boolean {
  return propsOf(post).from_plugin === 'true';
}

export function hasAiGeneratedMetadata(post: WithProps): boolean {
  const {ai_generated_by: id, ai_generated_by_username: username} = propsOf(post);
  return Boolean(ensureString(id) && ensureString(username));
}

export function hasInteractivePostContent(post: WithProps, qxBlocksEnabled: boolean): boolean {
  const {qx_blocks, blocks, cards, attachments} = propsOf(post);
  return (
    qxBlocksEnabled && [qx_blocks, blocks, cards, attachments].some((list) => Array.isArray(list) && list.length > 0)
  );
}

export function isSystemMessage(post: WithType): boolean {
  return post.type.startsWith(PostTypes.SYSTEM_MESSAGE_PREFIX);
}

export function fromAutoResponder(post: WithType): boolean {
  return post.type === PostTypes.SYSTEM_AUTO_RESPONDER;
}

/** System messages apart from automatic replies, which a user has written. */
export function isSystemNotice(post: WithType): boolean {
  return isSystemMessage(post) && !fromAutoResponder(post);
}

/** Whether a new post leaves the read state of its channel alone. */
export function shouldIgnorePost(post: WithType): boolean {
  return Post.IGNORE_POST_TYPES.includes(post.type);
}

export function isEdited(post: Pick<PostModel, 'editAt'>): boolean {
  return post.editAt > 0;
}

/** Whether the post exists on this device alone. So does what is left of a deleted one. */
export function isPostEphemeral({type, deleteAt}: Pick<PostModel, 'type' | 'deleteAt'>): boolean {
  return type === PostTypes.EPHEMERAL || type === PostTypes.EPHEMERAL_ADD_TO_CHANNEL || deleteAt > 0;
}

/** Excludes deleted posts, since everybody sees that these were deleted. */
export function isOnlyVisibleToViewer(post: Pick<PostModel, 'type' | 'deleteAt'>): boolean {
  return post.deleteAt === 0 && isPostEphemeral(post);
}

/** Only a copy on this device can fail: anybody can write `failed` into the props of a post. */
export function isPostFailed(post: Sending): boolean {
  const isOverdue = Date.now() > post.updateAt + Post.POST_TIME_TO_FAIL;
  return isPostPendingOrFailed(post) && (Boolean(propsOf(post).failed) || isOverdue);
}

export function isPostPendingOrFailed(post: Sending): boolean {
  return post.pendingPostId === post.id;
}

/** Whether the post can stand under the header of the one before it. */
export function areConsecutivePosts(
  post: Groupable | undefined,
  previous: Groupable | undefined,
  locale: string,
): boolean {
  if (!post || !previous || hasAiGeneratedMetadata(previous)) {
    return false;
  }
  return (
    post.userId === previous.userId &&
    post.createAt - previous.createAt <= Post.POST_COLLAPSE_TIMEOUT &&
    [post, previous].every((each) => !propsOf(each).from_webhook && !isSystemMessage(each)) &&
    getPostTranslation(post, locale)?.state === getPostTranslation(previous, locale)?.state
  );
}

export function getPostTranslation(post: WithMetadata, locale: string): PostTranslation | undefined {
  return metadataOf(post).translations?.[languageOf(locale)];
}

/** What to show: the translation once it is ready, and until then the message itself. */
export function getPostTranslatedMessage(message: string, translation: PostTranslation | undefined): string {
  return (translation?.state === 'ready' ? translation.object?.message : undefined) ?? message;
}

/** What a post says, also if an integration has written all of it into attachments. */
export function postText(post: {message: string} & WithProps): string {
  return post.message || attachedText(propsOf(post).attachments);
}

/**
 * The name and picture that a webhook gives itself. In any other post these props are ignored: people could pose as
 * others with them.
 */
export function webhookPropsOf(post: WithProps): PostProps {
  return isFromWebhook(post) ? propsOf(post) : {};
}

/** Whether a webhook's own picture belongs beside the post, where the server allows that. */
export function hasWebhookIcon(post: WithProps): boolean {
  return isFromWebhook(post) && propsOf(post).use_user_icon !== 'true';
}

/** The name of whoever a post is from: the author's, unless a webhook may give another one. */
export function postUserDisplayName(
  post: WithProps,
  author: AnyUser | undefined,
  enablePostUsernameOverride = false,
  locale?: string,
): string {
  const name = enablePostUsernameOverride ? readableName(ensureString(webhookPropsOf(post).override_username)) : '';
  return name.trim() ? name : displayUsername(author, locale);
}
