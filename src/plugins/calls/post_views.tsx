import type {PostModel} from '@/database/models/post';

// Not built yet.
export function CallsCustomMessage(_props: {post: PostModel}) {
  return null;
}

// Not built yet.
export function isCallsCustomMessage(_post: {type: string}): boolean {
  return false;
}
