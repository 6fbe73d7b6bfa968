import {Post} from '@/constants/post';

import {ensureNumber} from './type_tests';

/** A stored post or a server's. */
type BurnablePost = {
  type?: string | null;
  /** `expire_at`: when it ends for everybody. */
  props?: Record<string, unknown> | null;
  /** `expire_at`: when it ends for this user. The server sets it when the user reveals the post. */
  metadata?: {expire_at?: number} | null;
};

export function isBoRPost(post: BurnablePost): boolean {
  return post.type === Post.POST_TYPES.BURN_ON_READ;
}

export function isUnrevealedBoRPost(post: BurnablePost): boolean {
  return isBoRPost(post) && !post.metadata?.expire_at;
}

export function isOwnBoRPost(post: BurnablePost & {userId: string}, userId?: string): boolean {
  return isBoRPost(post) && post.userId === userId;
}

/** `now` is the server's time. */
export function isExpiredBoRPost(post: BurnablePost, now: number): boolean {
  return isBoRPost(post) && [post.props?.expire_at, post.metadata?.expire_at].some((time) => hasPassed(time, now));
}

function hasPassed(time: unknown, now: number): boolean {
  const at = typeof time === 'string' ? Number(time) : ensureNumber(time);
  return at > 0 && at < now;
}
